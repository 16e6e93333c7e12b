// 小红书社区: a note with its pictures, its video and its text, all in one folder.
#include "item/item_download.h"
#include "item/page_parts.h"
#include "toolkit/escapes.h"
#include "toolkit/json.h"

namespace vantorel {
namespace {

constexpr TextView kPictureList = "images\":[{";
constexpr size_t kShortestVideoAddress = 11;

Text NoteTitle(TextView page) {
  return FirstNotEmpty({Remove(Remove(TitleOf(page), "_小红书"), "小红书"),
                        GetTextBetween(page, "\"headline\": \"", "\"")});
}

Text VideoAddress(TextView page) {
  const Text address = GetTextBetween(page, "\"video\":\"", "\"");
  return address.size() < kShortestVideoAddress ? Text() : UnescapeIfUnicode(address);
}

// Read as the string that it is, so that a quote in the note doesn't end it.
Text NoteText(TextView page) {
  constexpr TextView kKey = "\"desc\":";
  const size_t at = Find(page, Text(kKey) + "\"", 0, Letters::kAnyCase);
  if (at == kNotFound) return {};
  return Replace(Remove(Json::Parse(page, at + kKey.size()).text(), "\r"), "\n", "\r\n");
}

}  // namespace

void DownloadXiaohongshuNoteImages(ItemDownload& item) {
  Page read = ReadUntil(kPictureList, item.link(), {.via = Via::kWebRequest});
  const Text video = VideoAddress(read.text), text = NoteText(read.text);
  if (!video.empty() || !text.empty()) {  // a note may do without pictures
    if (read.trouble == Trouble::kNotRecognised) read.trouble = Trouble::kNone;
    if (!read.failed()) item.Recognise();
  }
  const Text page = item.UsePage(std::move(read));
  ItemName name = NumberedById(NoteTitle(page), Piece(item.link(), "/goods/", "?"));
  name.layout = Layout::kOneFolder;
  item.Name(name);

  item.progress().Status("正在下载小红书社区图片，请稍等……");
  const Text list = GetTextBetween(page, kPictureList, "}]");
  item.SaveMain(WholeAddresses(Each(Pieces(list, "\"original\":\"", "\""), UnescapeIfUnicode)));
  if (!item.IsRecognised()) return;
  const Text fileName = FirstNotEmpty({item.title(), item.names().idOrDate});
  item.SaveVideo(video, fileName + ".mp4", "正在下载小红书社区视频…");
  item.WriteText(item.folder(), fileName + ".txt", text);
}

}  // namespace vantorel
