#include "item/item_names.h"

#include <gtest/gtest.h>

#include "shell/options.h"

namespace vantorel {
namespace {

TEST(ItemNames, FollowTheTemplate) {
  const BatchLine line{.lineNumber = 7, .lineNumberWidth = 3, .positionInFolder = 2};
  const DateTime now{2019, 3, 5, 8, 7, 9};
  const struct {
    TextView fields;
    ItemName item;
    TextView folder;
  } cases[] = {
      // What stands for a word is never taken for another one.
      {"商品标题_货号",
       {.title = "货号 行号T恤", .articleNumber = "商品编码"},
       "货号 行号T恤_商品编码"},
      {"商品ID或日期", {.title = "T恤"}, "201935879"},
      {"商品ID或日期_行号", {.id = "../..\\12"}, "12_007"},
      {"货号/商品编码", {.articleNumber = "A/1", .productCode = "B"}, "A-1-B"},
      {"商品编码", {.title = "T恤", .id = "12"}, "12_Vantorel_T恤"},
      {"", {.title = "a/b", .id = "12", .slash = "-", .folder = "{title}"}, "a-b"},
      {"", {.id = "con", .folder = "{title}"}, "201935879_Vantorel_"},
      {"", {.id = "12", .folder = "聚划算{id}_Vantorel"}, "聚划算12_Vantorel"},
  };
  for (const auto& [fields, item, folder] : cases) {
    g_folderTitleFields = fields;
    EXPECT_EQ(NameItemFolder(item, line, now).folder, folder) << fields;
  }
}

}  // namespace
}  // namespace vantorel
