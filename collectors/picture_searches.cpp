#include "collectors/picture_searches.h"

#include <algorithm>

#include "collectors/list_signs.h"
#include "fetch/page_reader.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/html.h"
#include "toolkit/names.h"
#include "toolkit/pinyin.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

const Text kBaidu = "https://image.baidu.com";
const Text k58pic = "http://www.58pic.com";
const Text kSogou = "https://pic.sogou.com";
constexpr int kOnBaiduPage = 30, kOnSogouPage = 48;
// Its list always ends with an empty entry.
const Sign kBaiduResults = [](const Text& reply) {
  return Contains(RemoveBlanks(RemoveLineBreaks(reply)), "\"data\":[{}]") ||
         Contains(reply, "\"displayNum\"");
};

Text Encoded(TextView keyword) { return UrlEncodeGbk(GbkToUtf8(keyword)); }

// 58pic and Sogou may answer in GBK.
Page Read(TextView address) { return ReadOnce(address, {.encoding = Encoding::kDetected}); }

std::vector<Text> ResultsOn(const Page& page, TextView marker, const Sign& sign, DownloadRun& run,
                            const Text& site, int number) {
  const Text what = site + " 第 " + NumberText(number) + " 页";
  std::vector<Text> results = Pieces(page.text, marker);
  if (!results.empty()) {
    if (IsCutJson(page.text)) run.Fail(what, Trouble::kNoConnection);
    return results;
  }
  const Trouble why = WhyNoEntriesOn(page, sign);
  why == Trouble::kNone ? run.Log("【" + what + "】没有找到图片") : run.Fail(what, why);
  return {};
}

// What follows a "!" asks for a smaller or marked copy.
Text OriginalAddress(TextView address) { return UpTo(Remove(address, "\\"), "!"); }

Text TitleOrPlace(const Text& title, int page, int place) {
  return title.empty() ? NumberText(page) + "_" + NumberText(place) : title;
}

// Spaces at the end don't count.
bool IsChineseOnly(TextView text) {
  const size_t size = Remove(text, " ").size();
  const auto isHigh = [](unsigned char byte) { return byte >= 0x80; };
  return size > 1 && std::ranges::all_of(text.substr(0, size), isHigh);
}

// 58pic files Chinese words under their pinyin: "猫咪" under "maomi".
Text ListNameAt58pic(const Text& keyword) {
  const Text pinyin = IsChineseOnly(keyword) ? Remove(TextToPinyin(keyword), " ") : Text();
  return pinyin.empty() ? Encoded(keyword) : pinyin;
}

}  // namespace

std::vector<PictureToSave> SearchBaiduPictures(DownloadRun& run, const Text& keyword, int page) {
  constexpr Rewrite kMarkup[] = {{"\\"}, {"<strong>"}, {"</strong>"}};
  const Page reply = ReadOnce(
      kBaidu + "/search/acjson?tn=resultjson_com&ipn=rj&ct=201326592&is=&fp=result&queryWord=" +
      Encoded(keyword) + "&cl=2&lm=-1&ie=utf-8&oe=utf-8&adpicid=&st=-1&z=&ic=0&word=" +
      Encoded(keyword) + "&s=&se=&tab=&width=0&height=0&face=0&istype=2&qc=&nc=1&fr=&pn=" +
      NumberText((page - 1) * kOnBaiduPage) + "&rn=" + NumberText(kOnBaiduPage) + "&" +
      NumberText(GetUnixTimeNow(Precision::kMilliseconds)) + "=");
  std::vector<PictureToSave> pictures;
  for (const Text& result : ResultsOn(reply, ",{\"ObjURL\":\"", kBaiduResults, run, "百度", page)) {
    Text title =
        CleanTitleForFileName(Rewritten(Piece(result, "fromPageTitle\":\"", "\""), kMarkup));
    if (title.empty()) title = CleanTitleForFileName(keyword + NumberText(pictures.size() + 1));
    pictures.push_back({Remove(UpTo(result, "\""), "\\"), title});
  }
  return pictures;
}

std::vector<PictureToSave> Search58picPictures(DownloadRun& run, const Text& keyword, int page) {
  const Page list =
      Read(k58pic + "/tupian/" + ListNameAt58pic(keyword) + "-0-0-" + NumberText(page) + ".html");
  std::vector<PictureToSave> pictures;
  int place = 0;
  for (const Text& result :
       ResultsOn(list, "card-img\" data-id=\"", kNoFrame, run, "千图网", page)) {
    const Text id = UpTo(result, "\"");
    const Page item = Known(Read(k58pic + "/newpic/" + id + ".html"), "g:image");
    if (item.failed()) run.Fail("千图网 图片 " + id, item.trouble);
    const Text address = OriginalAddress(GetTextBetween(item.text, "g:image\" content=\"", "\""));
    const Text title =
        TitleOrPlace(UpTo(GetTextBetween(item.text, "<title>", "</"), "_"), page, ++place);
    // A list also holds other words of the same pinyin.
    if (keyword.empty() || Contains(title, keyword)) pictures.push_back({address, title});
  }
  return pictures;
}

std::vector<PictureToSave> SearchSogouPictures(DownloadRun& run, const Text& keyword, int page) {
  constexpr TextView kPicture = "\"pic_url\":\"";
  const Page reply = Read(kSogou + "/pics?query=" + Encoded(keyword) +
                          "&mode=1&start=" + NumberText((page - 1) * kOnSogouPage) +
                          "&reqType=ajax&reqFrom=result&tn=0&ie=utf8");
  std::vector<PictureToSave> pictures;
  Text before = UpTo(reply.text, kPicture);  // a picture's title stands in front of its address
  for (const Text& result :
       ResultsOn(reply, kPicture, OrEmptyJson(EmptyListAt("items")), run, "搜狗", page)) {
    const Text title = CleanTitleForFileName(GetTextBetween(before, "\"title\":\"", "\""));
    pictures.push_back(
        {OriginalAddress(UpTo(result, "\"")), TitleOrPlace(title, page, int(pictures.size()) + 1)});
    before = result;
  }
  return pictures;
}

}  // namespace vantorel
