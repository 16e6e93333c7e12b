#include "collectors/url_check_window.h"

#include <algorithm>
#include <map>

#include "browser/browser_rules.h"
#include "fetch/page_reader.h"
#include "platform/dialogs.h"
#include "platform/settings.h"
#include "shell/main_window.h"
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

// The name in a marker line keeps its blanks: it becomes a folder.
Text WithoutBlanks(const Text& links) {
  std::vector<Text> lines = Split(links, "\r\n");
  for (Text& line : lines) {
    if (!IsMarkerLine(line)) line = Remove(RemoveBlanks(line), "\t");
  }
  return Join(lines, "\r\n");
}

Text WithScheme(const Text& link) {
  if (StartsWith(link, "//")) return "http:" + link;
  const bool hasOne = StartsWith(link, "http://", Letters::kAnyCase) ||
                      StartsWith(link, "https://", Letters::kAnyCase);
  return hasOne ? link : "http://" + link;
}

struct CheckRule {
  std::vector<Text> keywords;
  bool markValidPages = false;  // else they mark the invalid ones

  bool Hits(const Text& page) const {
    return std::ranges::any_of(keywords, [&](auto& word) { return Contains(page, word); });
  }
  bool IsValid(const Text& page) const {
    if (page.empty()) return false;
    // A row of question marks is what remains of a page in an encoding that can't be searched.
    return markValidPages ? Hits(page) : !Hits(page) && !Contains(page, "?????");
  }
};

bool IsACheck(const Page& page) {
  return RuleFor(WantedPage::kItemToJudge).judge(page.text, {}) != Verdict::kDone;
}

// Items and "sold out" pages have these words too, in their login link. So they count only on a
// page that shows neither an item nor one of the user's keywords.
bool MayHideTheItem(const Text& page, const CheckRule& rule) {
  return ContainsAny(page, {"The Best Value Online", "SecurityMatrix", "登录</", "滑动", "滑块",
                            "机器人", "快速登录"}) &&
         !HoldsAlibabaItem(page) && !rule.Hits(page);
}

// Taobao, Tmall and AliExpress may put a login or a check in the item's place.
Page ReadPageToJudge(const Text& link, const CheckRule& rule) {
  Page page = ReadOnce(link, {.via = Via::kWebRequestText});
  // A page that names no encoding comes as it is, and no Chinese keyword is found in UTF-8.
  page.text = ConvertPage(BytesOfText(page.text), Encoding::kDetected);
  if (!ContainsAny(link, {"taobao.", "tmall.", "aliexpress."})) return page;
  const bool isBarred = page.trouble == Trouble::kLoginNeeded || IsACheck(page);
  if (!isBarred && !MayHideTheItem(page.text, rule)) return page;
  const Page shown{AskBrowser(WantedPage::kItemToJudge, {.url = link}).value_or(Text())};
  // The user may close the window at the login or the slider, which say nothing about the item.
  const bool gaveUp = shown.text.empty() || (IsACheck(shown) && !rule.Hits(shown.text));
  return gaveUp ? Page{.trouble = Trouble::kLoginNeeded} : shown;
}

struct SortedLinks {
  Text valid, invalid, unread;  // a line each
  int validCount = 0, invalidCount = 0, unreadCount = 0;
  std::map<Trouble, int> troubles;

  void Add(const Text& link, const Page& page, const CheckRule& rule) {
    if (page.failed() && page.trouble != Trouble::kGone) {
      unread += link + "\r\n";
      ++unreadCount;
      ++troubles[page.trouble];
    } else if (rule.IsValid(page.text)) {
      valid += link + "\r\n";
      ++validCount;
    } else {
      invalid += link + "\r\n";
      ++invalidCount;
    }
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
  按钮2.onClick = [this] { 编辑框1.SetText(MainLinks()); };
  编辑框1.onDoubleClick = [this] { 编辑框1.SetText(""); };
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
  编辑框1.Change(WithoutBlanks);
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

  SortedLinks sorted;
  for (const Text& line : lines) {
    if (IsMarkerLine(line)) {
      sorted.valid += line + "\r\n";
      continue;
    }
    const Text link = WithScheme(line);
    sorted.Add(link, ReadPageToJudge(link, rule), rule);
    进度条1.Advance();
  }

  编辑框2.SetText(sorted.valid);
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
