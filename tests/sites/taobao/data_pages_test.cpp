// The data of a 1688 offer hold its keys for other things as well.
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

TEST(OfferData, GiveNoVideoOrDescriptionOfOthers) {
  const Text kOthers = R"("words":{"video":"视频"},"tab":{"video":{"shown":true}},
      "like":[{"videoUrl":"//a.com/ad.mp4","detailUrl":"//detail.1688.com/offer/1.html"}],
      "shop":{"detailUrl":"//shop1.1688.com/page/credit.htm"},"mainImage":["@1.jpg"],)";
  const ItemFacts facts = OfferWith(
      kOthers + R"("video":{"videoUrl":"//a.com/1.mp4"},"detailUrl":"//itemcdn.tmall.com/ab")");
  EXPECT_EQ(facts.mainVideo, "https://a.com/1.mp4");
  EXPECT_EQ(facts.descriptionAddress, "https://itemcdn.tmall.com/ab");
  EXPECT_EQ(OfferWith(kOthers).mainVideo, "");
}

}  // namespace
}  // namespace vantorel
