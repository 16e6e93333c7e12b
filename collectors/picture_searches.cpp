#include "collectors/picture_searches.h"

#include <algorithm>

#include "collectors/list_signs.h"
#include "fetch/page_reader.h"
#include "fetch/second_try.h"
#include "platform/cookies.h"
#include "platform/worker.h"
#include "toolkit/encoding.h"
#include "toolkit/escapes.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/names.h"
#include "toolkit/pinyin.h"
#include "toolkit/regex.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

const Text kBaidu = "https://image.baidu.com";
const Text k58pic = "http://www.58pic.com";
const Text kSogou = "https://pic.sogou.com";
constexpr int kOnBaiduPage = 30, kOnSogouPage = 48;

Text Encoded(TextView keyword) { return UrlEncodeGbk(GbkToUtf8(keyword)); }

// 58pic and Sogou may answer in GBK.
Page Read(TextView address) { return ReadOnce(address, {.encoding = Encoding::kDetected}); }

// Of a reply without a list of results.
Trouble WhyNoResultsIn(const Page& reply, const Sign& sign) {
  const Json json = Json::OfReply(reply.text);
  const bool isShutOut = json["antiFlag"].text() == "1" || json["info"].text() == "forbid";
  return isShutOut ? Trouble::kBusy : WhyNoEntriesOn(reply, sign);
}

struct Results {
  std::vector<FoundPicture> pictures = {};
  std::optional<Trouble> nothing = {};  // why the page has no entries; kNone: nothing was found
};

// Busy sites send a notice or an empty list now and then, so a page without entries is read again.
std::vector<FoundPicture> SearchTwice(const Text& site, int page, DownloadRun& run,
                                      const std::function<Results(bool isAgain)>& search) {
  Results results = search(false);
  const bool mayPass = results.nothing && *results.nothing != Trouble::kNoConnection &&
                       *results.nothing != Trouble::kGone;
  if (mayPass && PauseUnlessWindingDown(kBeforeSecondTry)) results = search(true);
  if (results.nothing) {
    const Text what = site + " 第 " + NumberText(page) + " 页";
    const Trouble why = *results.nothing;
    why == Trouble::kNone ? run.Log("【" + what + "】没有找到图片") : run.Fail(what, why);
  }
  return results.pictures;
}

Text FirstOf(const Json& entry, std::initializer_list<TextView> keys) {
  for (const TextView key : keys) {
    if (Text text = entry[key].text(); !text.empty()) return text;
  }
  return {};
}

// Its own pages give each visitor the cookie by which it knows him, and which a refusal sticks to.
void BecomeNewAtBaidu() {
  ClearVisitCookies();
  for (const Text& door : {Text("https://www.baidu.com/"), kBaidu + "/"}) {
    ReadOnce(door, {.headers = kBrowserAgent});
  }
}

// In the state of today's page, or an interface's reply.
Json SogouResultsIn(const Text& reply) {
  const Json state = Json::Behind(reply, "window.__INITIAL_STATE__");
  if (state) return state.At("searchList.searchList");
  const Json json = Json::OfReply(reply);
  return json["items"] ? json["items"] : json.At("data.items");
}

// What follows a "!" asks for a smaller or marked copy.
Text OriginalAddress(TextView address) { return UpTo(address, "!"); }

// Sites mark the keyword in it: "白<em>猫咪</em>".
Text WithoutMarks(const Text& title) {
  return ReplacePattern(title, R"re(</?(em|strong|b|i|font|span)\b[^>]*>)re", "");
}

FoundPicture Found(const Text& address, const Text& title, Text name, const Text& otherName) {
  return {{address, name.empty() ? otherName : std::move(name)}, RemoveBlanks(title)};
}

Text PlaceName(int page, size_t place) { return NumberText(page) + "_" + NumberText(place); }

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

Results SearchBaidu(const Text& keyword, int page) {
  const Text headers = Text(kBrowserAgent) +
                       "\r\nAccept: application/json, text/plain, */*\r\n"
                       "Accept-Language: zh-CN,zh;q=0.9\r\n"
                       "Referer: " +
                       kBaidu + "/search/index?tn=baiduimage&word=" + Encoded(keyword);
  const Page reply = ReadOnce(
      kBaidu + "/search/acjson?tn=resultjson_com&ipn=rj&ct=201326592&is=&fp=result&queryWord=" +
          Encoded(keyword) + "&cl=2&lm=-1&ie=utf-8&oe=utf-8&adpicid=&st=-1&z=&ic=0&word=" +
          Encoded(keyword) + "&s=&se=&tab=&width=0&height=0&face=0&istype=2&qc=&nc=1&fr=&pn=" +
          NumberText((page - 1) * kOnBaiduPage) + "&rn=" + NumberText(kOnBaiduPage) + "&" +
          NumberText(GetUnixTimeNow(Precision::kMilliseconds)) + "=",
      {.headers = headers});
  std::vector<FoundPicture> pictures;
  for (const Json& result : Json::OfReply(reply.text)["data"].items()) {
    if (const Text kind = result["adType"].text(); !kind.empty() && kind != "0") continue;
    // The last address of several is the original's.
    const std::vector<Text> originals = result["replaceUrl"].texts("ObjURL");
    const Text address = originals.empty() ? FirstOf(result, {"hoverURL", "middleURL", "thumbURL"})
                                           : originals.back();
    if (address.empty()) continue;  // the list always ends with an empty entry
    const Text title = WithoutMarks(result["fromPageTitle"].text());
    pictures.push_back(Found(address, title, CleanTitleForFileName(title),
                             CleanTitleForFileName(keyword + NumberText(pictures.size() + 1))));
  }
  if (!pictures.empty()) return {pictures};
  return {.nothing = WhyNoResultsIn(reply, {"\"data\"", "\"displayNum\""})};
}

Results Search58pic(const Text& keyword, int page, DownloadRun& run) {
  const Page list =
      Read(k58pic + "/tupian/" + ListNameAt58pic(keyword) + "-0-0-" + NumberText(page) + ".html");
  std::vector<FoundPicture> pictures;
  size_t place = 0;
  const std::vector<Text> ids = Pieces(list.text, "card-img\" data-id=\"", "\"");
  if (ids.empty()) return {.nothing = WhyNoEntriesOn(list, kNoFrame)};
  for (const Text& id : ids) {
    const auto read = [&] { return Read(k58pic + "/newpic/" + id + ".html"); };
    const Page item = Known(ReadUntil("g:image", read, 2), "g:image");
    if (item.failed()) run.Fail("千图网 图片 " + id, item.trouble);
    const Text address =
        OriginalAddress(DecodeEntities(GetTextBetween(item.text, "g:image\" content=\"", "\"")));
    const Text title = UpTo(GetTextBetween(item.text, "<title>", "</"), "_");
    FoundPicture picture = Found(address, title, title, PlaceName(page, ++place));
    // A list also holds other words of the same pinyin.
    if (keyword.empty() || Contains(picture.name, keyword)) pictures.push_back(std::move(picture));
  }
  return {pictures};
}

Results SearchSogou(const Text& keyword, int page) {
  const Text start = NumberText((page - 1) * kOnSogouPage), query = Encoded(keyword);
  // The list that its older pages asked for, the page of today, and what that asks for.
  const struct {
    Text address;
    Text headers = {};
  } ways[] = {{"/pics?query=" + query + "&mode=1&start=" + start +
               "&reqType=ajax&reqFrom=result&tn=0&ie=utf8"},
              {"/pics?query=" + query + "&start=" + start, kBrowserAgent},
              {"/napi/pc/searchList?mode=1&start=" + start +
                   "&xml_len=" + NumberText(kOnSogouPage) + "&query=" + query,
               Text(kBrowserAgent) + "\r\nReferer: " + kSogou +
                   "/pics\r\nX-Time4p: " + NumberText(GetUnixTimeNow(Precision::kMilliseconds))}};
  Page reply;
  Json results;
  Trouble why = Trouble::kNone;
  for (const auto& way : ways) {
    reply =
        ReadOnce(kSogou + way.address, {.encoding = Encoding::kDetected, .headers = way.headers});
    results = SogouResultsIn(reply.text);
    why = results ? Trouble::kNone : WhyNoResultsIn(reply, OrEmptyJson(EmptyListAt("items")));
    if (why == Trouble::kNone || why == Trouble::kNoConnection) break;
  }

  std::vector<FoundPicture> pictures;
  for (const Json& result : results.items()) {
    const Text title = WithoutMarks(result["title"].text());
    pictures.push_back(Found(OriginalAddress(FirstOf(result, {"oriPicUrl", "picUrl", "pic_url"})),
                             title, CleanTitleForFileName(title),
                             PlaceName(page, pictures.size() + 1)));
  }
  if (pictures.empty()) return {.nothing = why};
  return {pictures};
}

}  // namespace

std::vector<FoundPicture> SearchBaiduPictures(DownloadRun& run, const Text& keyword, int page) {
  return SearchTwice("百度", page, run, [&](bool isAgain) {
    if (isAgain) BecomeNewAtBaidu();
    return SearchBaidu(keyword, page);
  });
}

std::vector<FoundPicture> Search58picPictures(DownloadRun& run, const Text& keyword, int page) {
  return SearchTwice("千图网", page, run, [&](bool) { return Search58pic(keyword, page, run); });
}

std::vector<FoundPicture> SearchSogouPictures(DownloadRun& run, const Text& keyword, int page) {
  return SearchTwice("搜狗", page, run, [&](bool) { return SearchSogou(keyword, page); });
}

}  // namespace vantorel
