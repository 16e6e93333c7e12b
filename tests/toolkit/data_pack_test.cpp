#include "toolkit/data_pack.h"

#include <gtest/gtest.h>

#include "toolkit/encoding.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

TEST(DataPack, AProductsRow) {
  PackedProduct product;
  product["title"] = "19\" \"\"屏幕";
  product["price"] = "12.5";
  product["user_name"] = "店,主";
  product["description"] = "<img alt=\"\" src=\"http://a/1.jpg\" class=\"\"><b style=\" x\">,</b>";
  product["picture"] = MainPictureEntry("0a1b", 0) + SkuPictureEntry("0C1D", "1627207", "28320");
  product["qualification"] = PackQualification("2019010907");
  EXPECT_EQ(
      product.Row(),
      "\"19‘ \"\"屏幕\",0,\"0\",0,\"\",\"\",1,12.5,\"0\",1000,7,2,0.1,0,0.1,0,0,1,1,\"\","
      "\"<img alt=\"\" \"\" src=\"\"http://a/1.jpg\"\" class=\"\" \"\"><b style=\"\" x\"\">,</b>\","
      "\"\",0,0,\"\",\"200\",\"\",0,\"0a1b:1:0:|;0C1D:2:0:1627207:28320|;\","
      "\"\",\"\",\"\",\"\",\"\",\"\",0,0,0,2,\"店,主\",1,20,248,\"\",,0,-1,,2,,,1,,\"\",,;,1,\"\","
      "\"%7B%20%22outlet_field_certification%22%20%3A%20%22%22%2C%20%22outlet_field_inspection_"
      "report_1%22%20%3A%20%22%22%2C%20%22outlet_field_inspection_report_2%22%20%3A%20%22%22%2C%20"
      "%22outlet_field_tag_image_1%22%20%3A%20%22%22%2C%20%22outlet_field_tag_image_2%22%20%3A%20"
      "%22%22%2C%20%22var_org_auth_tri_c_code%22%20%3A%20%222019010907%22%20%7D\"");
}

TEST(DataPack, IsGbkThroughout) {
  PackedProduct product;
  product["title"] = product["propAlias"] = product["description"] = product["wireless_desc"] =
      "⭐Größe 2m² • 大";
  const Text row = product.Row();
  EXPECT_EQ(CountOccurrences(row, "\"Grosse 2m2 · 大\""), 2u);
  EXPECT_EQ(CountOccurrences(row, "\"&#11088;Gr&#246;&#223;e 2m&#178; &#8226; 大\""), 2u);
}

TEST(DataPack, AFileBeginsWithItsThreeLines) {
  const std::vector<Text> lines = Split(BuildDataPackCsv("row 2\r\nrow 1\r\n"), "\r\n");
  ASSERT_EQ(lines.size(), 5u);
  EXPECT_EQ(lines[0], "version 1.00");
  for (const size_t names : {1, 2}) EXPECT_EQ(Split(lines[names], ",").size(), 59u);
  EXPECT_TRUE(StartsWith(lines[1], "title,cid,seller_cids,stuff_status,location_state"));
  EXPECT_TRUE(EndsWith(lines[2], "sku 条形码,7天退货,宝贝卖点,商品资质"));
  EXPECT_EQ(lines[3] + lines[4], "row 2row 1");
}

// As the listing tool writes it.
Text References(TextView text) {
  Text result;
  while (!text.empty()) result += "&#" + NumberText(uint32_t{TakeCharacter(text)}) + ";";
  return result;
}

TEST(DataPack, ReadsPacksOfTheListingTool) {
  std::vector<Text> fields(59);
  fields[0] = "\"Men's 连衣裙\"";
  fields[20] =
      "\"<p>\"\"a\"\"\t\"\"b\"\"\r\n\"\"c\"\"Women's<img src='//a/1.jpg'>"
      "<img src=\"\"HTTPS://a/2\"\">\"";
  fields[28] = "\"0a1b:1:0:|;\"";
  fields[33] = "\"A-1\"";
  fields[53] = "\"<wapDesc><img>https://a/3.jpg</img></wapDesc>\"";
  const Text row = Join(fields, "\t") + "\r\n";
  const std::vector<PackedProduct> products =
      ReadDataPack(References("version 1.00\r\ntitle\tcid\r\n宝贝名称\t宝贝类目\r\n" + row + row));
  ASSERT_EQ(products.size(), 2u);
  const PackedProduct& product = products[1];
  EXPECT_EQ(product["title"], "Men's 连衣裙");
  EXPECT_EQ(product["description"],
            "<p>\"a\"\t\"b\"\r\n\"c\"Women's<img src=\"http://a/1.jpg\">"
            "<img src=\"http://a/2\">");
  EXPECT_EQ(product["picture"], "0a1b:1:0:|;");
  EXPECT_EQ(product["outer_id"], "A-1");
  EXPECT_EQ(product["wireless_desc"], "<wapDesc><img>http://a/3.jpg</img></wapDesc>");

  EXPECT_EQ(ReadDataPack("title\tcid\r\n\"连衣裙 &#9733;\"\t0\r\n裙\t16\r\n").size(), 2u);
  EXPECT_EQ(ReadDataPack(References("\"cut off")).size(), 1u);
}

TEST(DataPack, DecodesReferences) {
  const std::pair<const char*, const char*> cases[] = {
      {"&#24320;&#65;", "开A"}, {"x&#65;y&#0;&#66;", "AB"},       {"&#128512;", "😀"},
      {"&#;&#6", ""},           {"&#99999999999999999999;", "?"}, {"plain", ""}};
  for (const auto& [text, decoded] : cases) EXPECT_EQ(DecodeNumericEntities(text), decoded) << text;
}

}  // namespace
}  // namespace vantorel
