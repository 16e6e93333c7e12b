#include "sites/taobao/main_picture_list.h"

#include <gmock/gmock.h>

#include "sites/taobao/item_facts.h"
#include "sites/taobao/picture_address.h"

namespace vantorel {
namespace {

struct Layout {
  const char* name;
  Text page;
  std::vector<Text> pictures;
};

// One page for each layout, with pictures beside the list that are not the item's.
const Layout kLayouts[] = {
    {"TaobaoThumbs",
     R"(<img src="//a.alicdn.com/ad.jpg"><ul id="J_UlThumb">
        <img src="//a.alicdn.com/1.jpg_50x50.jpg" data-src="//a.alicdn.com/1.jpg_50x50.jpg_.webp">
        <img data-src="https://a.alicdn.com/2.png_60x60q90.jpg">
        </ul><img src="//a.alicdn.com/ad.jpg">)",
     {"http://a.alicdn.com/1.jpg", "http://a.alicdn.com/2.png"}},
    {"TaobaoThumbsByTheirOlderName",
     R"(<ul id="J_ThumbNav"><img src="//a.alicdn.com/1.jpg_70x70.jpg"></ul>)",
     {"http://a.alicdn.com/1.jpg"}},
    {"Offer",
     R"(<div class="tab-pane"><img src="https://c.alicdn.com/1.60x60.jpg">
        <img src="https://c.alicdn.com/lazyload.png" data-lazy-src="https://c.alicdn.com/2.jpg">
        </ul>)",
     {"http://c.alicdn.com/2.jpg"}},
    {"PictureScript",
     R"(x={picList:[["//a.com/1.jpg","//a.com/2.jpg"],["//a.com/3.jpg"]]})",
     {"http://a.com/1.jpg", "http://a.com/2.jpg"}},
    {"AliExpress",
     R"(<a class="image-nav-prev" href="//a.com/1"></a><ul class="image-nav util"><img src="https://ae01.alicdn.com/kf/1.jpg_50x50.jpg"></ul>)",
     {"http://ae01.alicdn.com/kf/1.jpg"}},
    {"AliExpressWithOnePicture",
     R"(<div class="img-350"><img src="https://ae01.alicdn.com/1.jpg"></div>)",
     {"http://ae01.alicdn.com/1.jpg"}},
    {"GlobalImages",
     R"(<dl id="J_GlImgs"><img data-src="//g.alicdn.com/1.jpg_60x60.jpg"></dd>)",
     {"http://g.alicdn.com/1.jpg"}},
    {"StoreThumbs",
     R"(<ul class="j-image-thumb-list"><img src="//a.com/1.jpeg_50x50.jpeg"></ul>)",
     {"http://a.com/1.jpeg"}},
    {"ThumbFrame",
     R"(<div id="thumbFrame"><img src="//a.com/1.jpg_640x640.jpg"></div>)",
     {"http://a.com/1.jpg"}},
    {"Swipe",
     R"(<style>.swipe-content{}.img-350{}</style><div class="swipe-content"><img src="//c.alicdn.com/1.460x460xz.jpg">
        <img src="//gw.alicdn.com/tfs/TB19MtAqb2pK1RjSZFsXXaNlXXa-800-802.png">
        <span>1</span>/<span>2</span><img src="//c.alicdn.com/copy.jpg"><ul>)",
     {"http://c.alicdn.com/1.jpg"}},
    {"Pics",
     R"({"pics":["https%3A//a.com/x","//a.com%2F1.jpg_32x32.jpg"],"others":["//a.com/3.jpg"]})",
     {"http://a.com/1.jpg"}},
    {"Summary",
     R"({"summImagePathList":["http://a.com/1.summ.jpg","http://a.com/2.png_50x50.png"]})",
     {"http://a.com/1.jpg", "http://a.com/2.png"}},
    {"NoList",
     R"(<script src="//g.alicdn.com/sd/nc.js"></script><img src="//a.com/1.jpg">
        <link href="//img.alicdn.com/"><link href="//www.png.com"><div data-tfs-url="https://img.alicdn.com/tfscom/TB1">
        <a href="//a.com/page.htm"><img big="//b.com/2.gif"><img src='/3.jpg'>
        <img src='//b.com/4.jpg'><img src="//b.com/5.jpg">)",
     {"http://a.com/1.jpg", "http://b.com/2.gif", "http://b.com/4.jpg", "http://b.com/5.jpg"}},
    {"EmptyList", R"(<ul id="J_UlThumb"></ul><img src="//a.alicdn.com/ad.jpg">)", {}},
};

TEST(MainPictures, AreFoundInEveryLayout) {
  for (const Layout& layout : kLayouts) {
    const Text page = "<title>店</title>" + layout.page;
    EXPECT_THAT(FactsOn(page, "http://shop1.taobao.com/").mainPictures,
                testing::ElementsAreArray(layout.pictures))
        << layout.name;
  }
}

TEST(MainPictures, ScriptOf1688ReplacesThePage) {
  const Text page = R"(<div class="tab-pane"><img src="http://c.alicdn.com/thumb.jpg"></ul>
      "imageList":[{"size310x310URL":"https://c.alicdn.com/1.310x310.jpg",
      "originalImageURI":"https://c.alicdn.com/1.jpg"}],"x":1)";
  EXPECT_THAT(MainPicturesOn(page, "http://detail.1688.com/offer/1.html").pictures,
              testing::ElementsAre("https://c.alicdn.com/1.jpg"));
  EXPECT_THAT(MainPicturesOn(page, "http://item.taobao.com/item.htm?id=1").pictures,
              testing::ElementsAre("http://c.alicdn.com/thumb.jpg"));
}

TEST(MainPictures, LoseAnySize) {
  const std::pair<Text, Text> kRows[] = {
      {"a.jpg_q50.jpg_.webp", "a.jpg"},
      {"a.jpeg_50x50.jpeg_.webp", "a.jpeg"},
      {"a.jpeg_640x640.jpeg?t=1", "a.jpeg?t=1"},
      {"a.png_80x80.png", "a.png"},
      {"a.jpg_220x220q75.jpg_.avif", "a.jpg"},
      {"a.220x220.jpg", "a.jpg"},
      {"a.search.jpg_b.jpg", "a.jpg"},
      {"a.heic_.webp", "a.heic_q90.jpg"},
      {"a.jpg_/b.png_!!7.jpg", "a.jpg_/b.png_!!7.jpg"},
  };
  const Text host = "https://img.alicdn.com/";
  for (const auto& [small, full] : kRows) {
    EXPECT_EQ(FullSizePicture(host + small), host + full);
    EXPECT_EQ(OriginalPicture("//img.alicdn.com/" + small), host + full);
  }
}

}  // namespace
}  // namespace vantorel
