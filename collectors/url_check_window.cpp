#include "collectors/url_check_window.h"

#include <algorithm>
#include <map>

#include "browser/browser_rules.h"
#include "fetch/json_replies.h"
#include "fetch/notices.h"
#include "fetch/page_reader.h"
#include "platform/dialogs.h"
#include "platform/settings.h"
#include "shell/main_window.h"
#include "toolkit/html.h"
#include "toolkit/json.h"
#include "toolkit/links.h"
#include "toolkit/search.h"
#include "tools/hand_over.h"
#include "tools/tool_boxes.h"

namespace vantorel {
namespace {

constexpr TextView kSection = "网址验证", kKeywordFile = "keywords.txt";
constexpr Color kGreen = 0x008000, kDarkRed = 0x000080, kYellow = 0x00FFFF;

bool StoredChoice(TextView key) { return Setting(kSection, key) == "a"; }
void StoreChoice(TextView key, bool on) { StoreSetting(kSection, key, on ? "a" : "b"); }

Text WithScheme(const Text& link) {
  if (StartsWith(link, "//")) return "http:" + link;
  const bool hasOne = StartsWith(link, "http://", Letters::kAnyCase) ||
                      StartsWith(link, "https://", Letters::kAnyCase);
  return hasOne ? link : "http://" + link;
}

struct JudgedPage : Page {
  // The site has sent a row of question marks: what remains of a text in a wrong encoding. Our own
  // conversion makes such rows of every Thai or Arabic word, and those don't count.
  bool isGarbled = false;
};

struct CheckRule {
  std::vector<Text> keywords;
  bool markValidPages = false;  // else they mark the invalid ones

  bool Hits(const Text& page) const {
    return std::ranges::any_of(keywords, [&](auto& word) { return Contains(page, word); });
  }
  bool IsValid(const JudgedPage& page) const {
    if (page.failed()) return false;
    return markValidPages ? Hits(page.text) : !Hits(page.text) && !page.isGarbled;
  }
};

bool ShowsAnItem(TextView page) {
  return HoldsAlibabaItem(page) ||
         ContainsAny(page,
                     {"加入购物车", "立即购买", "立即订购", "加入进货单", "add to cart",
                      "add-to-cart", "buy it now", "schema.org/Product", "@type\":\"Product\"",
                      "og:type\" content=\"product", "skuid:", "\"productTitle\""});
}

bool ShowsAPrice(TextView page) { return ContainsAny(page, {"￥", "&yen;", "price"}); }

// "指纹验证智能门锁 - 京东" names an item, "安全验证 - 京东" a check. Beside an item's name stands
// a price, or at least a picture if the name is too long for a check's.
bool TitleIsAnItemsName(TextView page) {
  constexpr size_t kShortName = 8, kLongName = 16;
  const Text title = TitleOf(page);
  const size_t size = Trim(UpTo(UpTo(UpTo(title, "-"), "_"), "|")).size();
  if (size <= kShortName || Contains(page, "type=\"password\"")) return false;
  return ShowsAPrice(page) ||
         (size > kLongName && Contains(page, "<img") && WhyNothingOn({title}) != Trouble::kBusy);
}

// By its title, or by a sentence or two that ask the visitor to come back: "人太多了，请等一等".
// "加载中，请稍候" is what a page shows whose script brings the item.
bool IsNotice(TextView page) {
  constexpr size_t kFewWords = 200;
  if (ShowsAPrice(page)) return false;
  const Text words = StripHtmlTags(MarkupOf(page));
  return HasTitleOfNotice(page) ||
         (words.size() <= kFewWords && !ContainsAny(words, {"加载", "跳转", "loading"}) &&
          ContainsAny(words,
                      {"请等", "稍", "再试", "重试", "再来", "刷新", "wait", "again", "later"}));
}

// Why the reply says nothing about the item: it is a login, a check, a notice or empty.
Trouble WhyNoAnswer(Page page, const Text& link, const CheckRule& rule) {
  if (page.failed()) return page.trouble;
  if (ShowsAnItem(page.text) || rule.Hits(page.text)) return Trouble::kNone;
  if (page.url == link) page.url.clear();  // it may hold the item's name: "/dp/login-book"
  if (TitleIsAnItemsName(page.text))
    page.text = "<title>宝贝</title>" + RemoveElements(page.text, "<title", "</title>");
  if (SaysItemIsGone(page)) return Trouble::kGone;
  const Trouble why = WhyNothingOn(page);
  if (why != Trouble::kNotRecognised) return why;
  const Text text = Trim(RemoveLineBreaks(page.text));
  const bool isPage =
      Contains(text, "<") || (!text.empty() && text != "null" && !Json::OfReply(text));
  const bool isRefusal = !isPage || IsErrorInJson(text) || IsCutJson(text) || IsNotice(text);
  return isRefusal ? Trouble::kNotRecognised : Trouble::kNone;
}

// Taobao, Tmall and AliExpress show the item to a user who has logged in or passed their check.
// Items and "sold out" pages have the words of a login too, in their login link.
bool NeedsBrowser(const Page& page, const Text& link, const CheckRule& rule) {
  if (!ContainsAny(link, {"taobao.", "tmall.", "aliexpress."})) return false;
  return !HoldsAlibabaItem(page.text) && !rule.Hits(page.text) && !SaysItemIsGone(page) &&
         MayBeLoginOrCheck(page);
}

JudgedPage ReadPageToJudge(const Text& link, const CheckRule& rule) {
  Bytes sent;
  JudgedPage page{ReadOnce(link, {.via = Via::kWebRequestText, .sentOut = &sent})};
  // A page that names no encoding comes as it is, and no Chinese keyword is found in UTF-8.
  page.text = ConvertPage(BytesOfText(page.text), Encoding::kDetected);
  page.isGarbled = Contains(ConvertPage(sent, Encoding::kGbk), "?????");
  if (NeedsBrowser(page, link, rule)) {
    page = {{AskBrowser(WantedPage::kItemToJudge, {.url = link}).value_or(Text())}};
    // The user may close the window at the login or the slider.
    const bool gaveUp =
        page.text.empty() || (NeedsBrowser(page, link, rule) && IsLoginOrCheck(page));
    if (gaveUp) page.trouble = Trouble::kLoginNeeded;
  }
  page.trouble = WhyNoAnswer(page, link, rule);
  return page;
}

struct SortedLinks {
  Text invalid, unread;  // a line each
  int validCount = 0, invalidCount = 0, unreadCount = 0;
  std::map<Trouble, int> troubles;

  // True for a valid link.
  bool Add(const Text& link, const JudgedPage& page, const CheckRule& rule) {
    if (rule.IsValid(page)) {
      ++validCount;
      return true;
    }
    const bool isUnread = page.failed() && page.trouble != Trouble::kGone;
    (isUnread ? unread : invalid) += link + "\r\n";
    ++(isUnread ? unreadCount : invalidCount);
    if (isUnread) ++troubles[page.trouble];
    return false;
  }

  Text WhyUnread() const {
    Text why = "无效列表末尾的 " + NumberText(unreadCount) +
               " 个网址未能读取，不一定无效，请稍后重新验证：";
    for (const auto& [trouble, count] : troubles) {
      why += "\r\n" + TroubleText(trouble) + "：" + NumberText(count) + " 个";
    }
    return why;
  }
};

void BindResult(EditBox& list, Button& copy, CheckBox& replaces, TextView key) {
  copy.onClick = [&list, &replaces] {
    if (!list.text().empty()) CopyLinksToMain(list.text(), replaces.checked());
  };
  replaces.onClick = [&replaces, key] { StoreChoice(key, replaces.checked()); };
}

}  // namespace

UrlCheckWindow::UrlCheckWindow()
    : Window("网址验证工具", {1020, 700}, Border::kResizable, {900, 540}) {
  constexpr Growth kHalfDown{.top = 50}, kHalfHigher{.height = 50};
  constexpr Growth kHalfRight{.left = 50}, kHalfWider{.width = 50};
  Grow(kWidens, {&透明标签5});
  Grow(kWidens | kHalfHigher, {&编辑框1});
  Grow(kMovesRight | kHalfHigher, {&分组框1});
  Grow(kHalfHigher, {&编辑框4});
  Grow(kHalfDown, {&按钮1, &透明标签2});
  Grow(kHalfDown | kWidens, {&进度条1});
  Grow(kHalfDown | kHalfRight, {&透明标签6, &透明标签3});
  Grow(kHalfDown | kMovesRight, {&透明标签7});
  Grow(kHalfDown | kHalfWider | kHalfHigher, {&编辑框2});
  Grow(kHalfDown | kHalfWider | kHalfHigher | kHalfRight, {&编辑框3});
  Grow(kMovesDown, {&按钮3, &选择框1});
  Grow(kMovesDown | kHalfRight, {&按钮4, &选择框2});

  onCreated = [this] {
    进度条1.SetVisible(false);
    编辑框2.SetBackColor(kGreen);
    编辑框2.SetTextColor(kWhite);
    编辑框3.SetBackColor(kDarkRed);
    编辑框3.SetTextColor(kYellow);
    LoadUrlCheckRules();
  };
  按钮1.onClick = [this] { StartUrlValidation(); };
  按钮2.onClick = [this] {
    编辑框1.Empty();
    编辑框1.SetText(MainLinks());
  };
  编辑框1.onDoubleClick = [this] { 编辑框1.Empty(); };
  BindResult(编辑框2, 按钮3, 选择框1, "有效模式");
  BindResult(编辑框3, 按钮4, 选择框2, "无效模式");
}

void UrlCheckWindow::LoadUrlCheckRules() {
  LoadBox(编辑框4, kKeywordFile);
  (StoredChoice("模式") ? 单选框1 : 单选框2).SetChecked(true);
  选择框1.SetChecked(StoredChoice("有效模式"));
  选择框2.SetChecked(StoredChoice("无效模式"));
}

void UrlCheckWindow::StartUrlValidation() {
  编辑框4.Change(RemoveDuplicateLines);
  const std::vector<Text> lines = TakeLines(编辑框1);
  if (lines.empty()) return;
  SaveBox(编辑框4, kKeywordFile);
  StoreChoice("模式", 单选框1.checked());
  进度条1.SetPosition(0);
  check.Start([this, lines] { ValidateUrlList(lines); });
}

void UrlCheckWindow::ValidateUrlList(const std::vector<Text>& lines) {
  const CheckRule rule{Split(编辑框4.text(), "\r\n"), 单选框1.checked()};
  const int total = int(lines.size()) - int(std::ranges::count_if(lines, IsMarkerLine));
  进度条1.SetMaximum(total);
  透明标签5.SetText("当前共：" + NumberText(total) + " 个网址");

  // Results are shown as they come: whoever closes the window early has seen them.
  for (EditBox* box : {&编辑框2, &编辑框3}) box->SetText({});
  SortedLinks sorted;
  for (const Text& line : lines) {
    const bool isMarker = IsMarkerLine(line);
    const Text link = isMarker ? line : WithScheme(WithoutTitle(line));
    const bool isValid = isMarker || sorted.Add(link, ReadPageToJudge(link, rule), rule);
    (isValid ? 编辑框2 : 编辑框3).Append(link + "\r\n");
    if (!isMarker) 进度条1.Advance();
  }

  编辑框3.SetText(sorted.invalid + sorted.unread);
  透明标签6.SetText("有效网址：" + NumberText(sorted.validCount) + " 个");
  Text invalid = "无效网址：" + NumberText(sorted.invalidCount + sorted.unreadCount) + " 个";
  if (sorted.unreadCount > 0)
    invalid += "（末尾 " + NumberText(sorted.unreadCount) + " 个未能读取）";
  透明标签7.SetText(invalid);
  if (sorted.unreadCount > 0) throw JobFailure(sorted.WhyUnread());
}

void OpenUrlCheck() { TheWindow<UrlCheckWindow>().Open(&TheWindow<MainWindow>()); }

}  // namespace vantorel
