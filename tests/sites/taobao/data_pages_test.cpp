// The data of a 1688 offer hold its keys for other things as well, and those of Taobao's goods name
// what they come in as their sellers like.
#include "sites/taobao/data_pages.h"

#include <gtest/gtest.h>

#include "toolkit/search.h"

namespace vantorel {
namespace {

ItemFacts OfferWith(const Text& members) {
  const Text data = Replace(members, "@", "https://c.alicdn.com/");
  return OfferOn("window.context=f(window.contextPath,{" + data + "})</script>").value();
}

TEST(OfferData, TellTheMainPicturesInOneOfThreeLists) {
  const Text kSkus =
      R"("skuProps":[{"value":[{"name":"红","imageUrl":"@r.jpg"},{"name":"蓝","imageUrl":"@b.jpg"}]}],)";
  const std::pair<Text, Text> kRows[] = {
      {R"("like":{"mainImage":[{"id":1}]},"mainImage":["@1.jpg","@r.jpg"])", "1.jpg r.jpg"},
      {R"("offerImgList":["@1.jpg","@r.jpg","@r.jpg","@b.jpg"])", "1.jpg r.jpg"},
      {R"("offerImgList":["@1.jpg","@r.jpg"])", "1.jpg r.jpg"},
      {R"("offerImgList":["@1.jpg","@2.jpg","@3.jpg","@4.jpg","@5.jpg","@r.jpg"])",
       "1.jpg 2.jpg 3.jpg 4.jpg 5.jpg"},
      {R"("imageList":[{"a":"img/1.jpg","b":"@1.220x220.jpg","c":"@1.jpg"},{"b":"@2.summ.jpg"}])",
       "1.jpg 2.jpg"},
      {R"("subject":"空")", ""},
  };
  for (const auto& [members, pictures] : kRows) {
    const Text found = Join(OfferWith(kSkus + members).mainPictures, " ");
    EXPECT_EQ(Remove(found, "https://c.alicdn.com/"), pictures) << members;
  }
}

TEST(OfferData, GiveNoVideoDescriptionOrPlaceOfOthers) {
  const Text kOthers = R"("words":{"video":"视频"},"tab":{"video":{"shown":true}},
      "like":[{"videoUrl":"//a.com/ad.mp4","detailUrl":"//detail.1688.com/offer/1.html"}],
      "shop":{"detailUrl":"//shop1.1688.com/page/credit.htm"},"mainImage":["@1.jpg"],
      "map":{"location":{"x":1}},"page":{"location":"https://detail.1688.com/"},)";
  const ItemFacts facts = OfferWith(
      kOthers + R"("video":{"videoUrl":"//a.com/1.mp4"},"detailUrl":"//itemcdn.tmall.com/ab",
                   "freight":{"location":"浙江 金华"})");
  EXPECT_EQ(facts.mainVideo, "https://a.com/1.mp4");
  EXPECT_EQ(facts.descriptionAddress, "https://itemcdn.tmall.com/ab");
  EXPECT_EQ(facts.place, "浙江 金华");
  EXPECT_EQ(OfferWith(kOthers).mainVideo, "");
}

TEST(TaobaoData, ListAsColoursWhatTheGoodsComeIn) {
  const Text
      kSizes = R"({"pid":1,"name":"尺码","values":[{"vid":1,"name":"S"}]})",
      kRed = R"({"pid":2,"name":"颜色分类","values":[{"vid":1,"name":"红"}]})",
      kTaste = R"({"pid":3,"name":"口味","values":[{"vid":1,"name":"辣"}]})",
      kBlack =
          R"({"pid":4,"name":"镜框","values":[{"vid":1,"name":"黑","image":"//a.com/1.jpg"}]})",
      kGrey = R"({"pid":5,"name":"镜片","values":[{"vid":1,"name":"灰","image":"//a.com/2.jpg"}]})";
  const std::pair<Text, Text> kRows[] = {{kSizes + "," + kRed, "红"},
                                         {kTaste + "," + kSizes, "辣"},
                                         {kSizes + "," + kBlack + "," + kGrey, "黑 灰"}};
  for (const auto& [properties, names] : kRows) {
    const Text page =
        "__ICE_APP_CONTEXT__={\"res\":{\"item\":{\"title\":\"a\"},\"skuBase\":{\"props\":[" +
        properties + "]}}}";
    Text found;
    const ItemFacts facts = TaobaoItemOn(page).value();
    for (const NamedValue& colour : facts.colours) found += " " + colour.name;
    EXPECT_EQ(Trim(found), names);
  }
}

}  // namespace
}  // namespace vantorel
