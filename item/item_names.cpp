#include "item/item_names.h"

#include "platform/disk.h"
#include "shell/options.h"
#include "shell/wishes.h"
#include "toolkit/html.h"
#include "toolkit/names.h"

namespace vantorel {
namespace {

// All tokens in one pass, so that a value which holds the word of another token stays itself.
Text FillTemplate(TextView fields, const std::vector<std::pair<TextView, Text>>& tokens) {
  Text filled;
  while (!fields.empty()) {
    size_t first = fields.size();
    const std::pair<TextView, Text>* next = nullptr;
    for (const auto& token : tokens) {
      const size_t at = Find(fields, token.first);
      if (at < first) first = at, next = &token;
    }
    filled.append(fields.substr(0, first));
    if (!next) break;
    filled += next->second;
    fields.remove_prefix(first + next->first.size());
  }
  return filled;
}

Text LineNumberText(const BatchLine& line) {
  return PadLeftWithZeros(NumberText(line.lineNumber), line.lineNumberWidth);
}

Text TemplateName(const ItemName& item, const ItemFolderName& names, const BatchLine& line) {
  const bool rawTitle = item.titleMayStayRaw && g_optPackTitleRaw.on();
  Text name = g_folderTitlePrefix.get();
  name += FillTemplate(g_folderTitleFields.get(),
                       {{"商品ID或日期", names.idOrDate},
                        {"商品标题", rawTitle ? DecodeEntities(item.title) : names.title},
                        {"商品编码", DecodeEntities(item.productCode)},
                        {"货号", DecodeEntities(item.articleNumber)},
                        {"行号", LineNumberText(line)}});
  name += g_folderTitleSuffix.get();
  if (g_optPositionNumber.get() == "真") {
    const int position = item.numberedInFolder ? line.positionInFolder : line.lineNumber;
    name = NumberText(position) + "_" + name;
  }
  return SafeName(Replace(name, "/", "-"));
}

}  // namespace

Text MadeUpArticleNumber(const BatchLine& line) {
  return "NA" + PadLeftWithZeros(NumberText(line.lineNumber), 5);
}

Text MadeUpId(const BatchLine& line) { return "000" + NumberText(line.lineNumber); }

ItemName AsOnLine(ItemName item, const BatchLine& line, const BatchLine& other) {
  for (const auto makeUp : {MadeUpArticleNumber, MadeUpId}) {
    for (Text* const number : {&item.id, &item.articleNumber, &item.productCode}) {
      if (*number == makeUp(line)) *number = makeUp(other);
    }
  }
  return item;
}

Text ArticleNumberOfId(TextView id, size_t characters) {
  if (id.size() > characters) id.remove_prefix(id.size() - characters);
  return "NA" + Text(id);
}

ItemName NumberedById(Text title, Text id) {
  constexpr size_t kCharacters = 6;
  const Text number = ArticleNumberOfId(id, kCharacters);
  return {.title = std::move(title),
          .id = std::move(id),
          .articleNumber = number,
          .productCode = CleanTitleForFileName(number)};
}

ItemFolderName NameItemFolder(const ItemName& item, const BatchLine& line, const DateTime& now) {
  ItemFolderName names;
  // Twice, because what one pass removes can bring the next suffix to light.
  names.title = CleanTitleForFileName(CleanTitleForFileName(Replace(item.title, "/", item.slash)));
  const Text id = SafeName(item.id);
  names.idOrDate = id.empty() ? DateTimeDigits(now) : id;

  const bool byTemplate = item.folder.empty() && NamesByTemplate();
  Text name;
  const auto filled = [&](TextView pattern) {
    const bool byTitle = id.empty() && !names.title.empty();
    return FillTemplate(pattern, {{"{title}", names.title},
                                  {"{id}", names.idOrDate},
                                  {"{idOrTitle}", byTitle ? names.title : names.idOrDate},
                                  {"{folder}", name},
                                  {"{template}", byTemplate ? name : Text()}});
  };
  name = byTemplate ? TemplateName(item, names, line)
                    : SafeName(filled(item.folder.empty() ? item.plainName : item.folder));
  if (name.empty()) name = SafeName(filled(item.fallbackName));
  if (name.empty()) name = SafeName(names.idOrDate + "_Vantorel");
  if (g_optTitleInFileNames.on()) names.fileSuffix = filled(item.pictureSuffix);
  if (names.fileSuffix == "_") names.fileSuffix.clear();
  names.shortcut = SafeName(CleanTitleForFileName(filled(item.shortcut)));
  if (names.shortcut.empty()) names.shortcut = names.idOrDate;
  names.folder = item.inMarkerFolder && !line.subfolderName.empty()
                     ? Text(line.subfolderName + "\\" + name)
                     : name;
  return names;
}

}  // namespace vantorel
