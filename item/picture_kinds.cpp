#include "item/picture_kinds.h"

#include "shell/wishes.h"

namespace vantorel {

const PictureKind& KindOf(Kind kind) {
  static const PictureKind main{"主图",
                                WantsMainPictures,
                                g_mainImageFolder,
                                "正在下载主图，请稍等……",
                                &g_optMainImageMaxWidth,
                                &g_mainImageMaxWidth,
                                "文字主图水印",
                                "主图水印",
                                true};
  static const PictureKind sku{"属性图",
                               WantsSkuPictures,
                               g_skuImageFolder,
                               "正在下载属性图，请稍等……",
                               &g_optSkuImageMaxWidth,
                               &g_skuImageMaxWidth,
                               "文字属性图水印",
                               "属性图水印"};
  static const PictureKind detail{"细节图",
                                  WantsDetailPictures,
                                  g_detailImageFolder,
                                  "正在下载描述页，请稍等……",
                                  &g_optDetailImageMaxWidth,
                                  &g_detailImageMaxWidth,
                                  "文字详情图水印",
                                  "详情图水印",
                                  true};
  static const PictureKind mobile{"手机详情",
                                  WantsMobileDetail,
                                  g_mobileDetailFolder,
                                  "正在下载手机详情，请稍等……",
                                  &g_optMobileImageMaxWidth,
                                  &g_mobileImageMaxWidth};
  static const PictureKind other{"其他图", WantsOtherPictures, g_otherImageFolder,
                                 "正在下载其他图，请稍等……"};
  static const PictureKind review{"评论", WantsReviews, g_reviewImageFolder, "正在下载评论图……"};
  switch (kind) {
    case Kind::kMain: return main;
    case Kind::kSku: return sku;
    case Kind::kDetail: return detail;
    case Kind::kMobile: return mobile;
    case Kind::kOther: return other;
    case Kind::kReview: break;
  }
  return review;
}

PictureSize SmallestDetailPicture() {
  return {g_optDetailMinWidth.on() ? g_detailMinWidth.number() : 0,
          g_optDetailMinHeight.on() ? g_detailMinHeight.number() : 0};
}

}  // namespace vantorel
