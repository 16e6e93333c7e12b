/*
 * Turns titles into names that Windows takes for files and folders. A title passes through two
 * tables of replacements with its entities decoded in between, then loses what forbidden
 * characters remain, is shortened and trimmed. The tests for an empty name and for a device name
 * come last, since the steps before can bring either about.
 */
#include "toolkit/names.h"

#include <algorithm>
#include <span>

#include "toolkit/encoding.h"
#include "toolkit/html.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

constexpr size_t kLongestName = 70;

// One replacement; a row without `by` deletes what it finds.
struct Change {
  TextView what;
  TextView by = "";
  Letters letters = Letters::kAnyCase;
};

// Each works on what those before it left, so the order counts.
constexpr Change kReferences[] = {
    {"\\u0026", "&"},
    {"&#x27;", "’"},
    {"&x27;", "’"},
    {"&#39;", "’"},
    {"&lt;", "《"},
    {"&gt;", "》"},
    {"&nbsp;", " "},
    {"&amp;"},
    {"&amp"},
    {"*", "X"},
    {"&quot;", "'", Letters::kExact},
    {"&#42;", "X"},
    {"&42;", "X"},
    {"&deg;", "度"},
};
// Longer phrases stand in front of their parts: with "阿里巴巴" ahead of "- 阿里巴巴", a "- " would stay
// behind. Likewise phrases with ":" or "，" come before the rows that delete these marks, and "%20"
// becomes "_" before "%" goes.
constexpr Change kChanges[] = {
    // What shops put around their titles.
    {"-淘宝网"},
    {"-天猫Tmall.com"},
    {"- 顺丰优选sfbest.com"},
    {"海尔商城"},
    {" 报价 规格参数 评价"},
    {" 报价_参数_怎么样"},
    {"-九机网"},
    {"价格_品牌_图片_评论"},
    {"【品牌 价格 行情 评价 图片】"},
    {"【价格 图片 正品 报价】"},
    {"【价格 特卖 图片100%正品】"},
    {"【价格,正品,报价】"},
    {"【价格，正品，报价】"},
    {"【行情 报价 价格 评测】"},
    {"【图片 价格 品牌 报价】"},
    {"【图片 价格 品牌 报价 评测】"},
    {"【全球购】"},
    {"【报价 参数 功能 性能 图片 怎么样】"},
    {" - 美丽说"},
    {" - 京东"},
    {"-  -"},
    {" - "},
    {"虹领巾团购"},
    {"虹领巾"},
    {"，"},
    {"【价格 评价 图片】"},
    {"【天猫超市】"},
    {"尽在阿里巴巴"},
    {"尽在阿里巴"},
    {"尽在阿里"},
    {"- 阿里巴巴"},
    {"阿里巴巴"},
    {"亚马逊中国"},
    {"Amazon.co.jp: "},
    {":通販"},
    {" at Amazon Women’s Clothing store:"},
    {"alitrip"},
    {"-tmall.hk天猫国际"},
    {"-tmall.com天猫"},
    {"-京东"},
    {"Aliexpress.com : Buy"},
    {"| Alibaba Group"},

    {"/", "-"},
    {"\\", "＼"},
    {"*", "X"},
    {"<"},
    {":"},
    {">"},
    {"?"},
    {"|"},
    {"_洋码头海外购物"},
    {"\r\n"},
    {"..."},
    {".."},
    {"Φ"},
    {"#"},
    {"(", " "},
    {")"},
    {"【图片 价格 品牌 报价】"},
    {"\""},
    {"%20", "_"},
    {"%"},
    {"："},
    {"\r"},
    {"　"},
    {","},
    {"'", "’"},
    {"\t"},
    {"\n"},
};

Text Changed(Text name, std::span<const Change> changes) {
  for (const Change& change : changes) {
    name = Replace(name, change.what, change.by, change.letters);
  }
  return name;
}

// As many characters as fit, each taken for two bytes at most. Half a character would take the next
// one of the path along.
Text Shorten(TextView name) {
  Text fitting;
  size_t room = kLongestName;
  while (!name.empty()) {
    const TextView rest = name;
    const bool whole = TakeCharacter(name) != U'?';  // a real "?" is gone by now
    const TextView character = rest.substr(0, rest.size() - name.size());
    const size_t size = std::min<size_t>(character.size(), 2);
    // The cut falls between characters: after 69 letters one byte of room is left, a Chinese
    // character needs two, and the name ends at 69.
    if (size > room) break;
    if (!whole) continue;
    fitting += character;
    room -= size;
  }
  return fitting;
}

}  // namespace

Text CleanTitleForFileName(TextView title) {
  Text name = Changed(DecodeEntities(Changed(title, kReferences)), kChanges);
  // Trimmed again, as the cut can leave a blank at the end.
  name = Trim(Shorten(RemoveIllegalFileChars(Trim(name))));
  if (RemoveBlanks(Remove(name, ".")).empty()) return {};
  // The "_" goes in front of the first dot, where the device's name ends: "nul.txt" becomes
  // "nul_.txt". It comes after the cut, so such a name can be one byte over the limit.
  if (IsDeviceName(name)) name.insert(name.begin() + UpTo(name, ".").size(), '_');
  return name;
}

Text JoinNames(std::vector<Text> names) {
  std::erase(names, Text());
  return Join(names, "_");
}

Text ShopNameOn1688(TextView title) {
  Text name(title);
  for (const TextView tail : {"的相册图片_", "_阿里巴巴", " - 阿里巴巴", "-阿里巴巴"}) {
    name = UpTo(name, tail);
  }
  return name;
}

Text RemoveIllegalFileChars(TextView name) {
  Text legal(name);
  for (const TextView c : {"/", "\\", "\t", "*", "?", ":", "<", ">", "|", "\""}) {
    legal = Remove(legal, c);
  }
  return legal;
}

bool IsDeviceName(TextView name) {
  const std::u16string base = GbkToUtf16(UpperCase(Trim(UpTo(name, "."))));
  if (base.starts_with(u"COM") || base.starts_with(u"LPT")) {
    const std::u16string digits = u"0123456789¹²³";
    // Exactly one digit: "com1.txt" is a device, "COM" and "COM10" are not. The size is tested
    // first, so that base[3] exists.
    return base.size() == 4 && digits.find(base[3]) != digits.npos;
  }
  for (const std::u16string_view device : {u"CON", u"PRN", u"AUX", u"NUL", u"CONIN$", u"CONOUT$"}) {
    if (base == device) return true;
  }
  return false;
}

}  // namespace vantorel
