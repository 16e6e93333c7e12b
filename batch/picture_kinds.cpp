/*
 * Ties each kind of picture to its checkbox, folder setting, notice and, for some kinds, width and
 * watermark settings. The folder path of a kind is built from the same table.
 */
#include "batch/picture_kinds.h"

#include "shell/main_window.h"

namespace vantorel {

const PictureKind& KindOf(Kind kind) {
  // The table is built once, on the first call, so the main window must exist by then.
  static const MainWindow& window = TheWindow<MainWindow>();
  static const PictureKind main{window.选择框1, g_mainImageFolder, "正在下载主图，请稍等……",
                                &g_optMainImageMaxWidth, &g_mainImageMaxWidth,
                                "文字主图水印", "主图水印", true};
  static const PictureKind sku{window.选择框11, g_skuImageFolder, "正在下载属性图，请稍等……",
                               &g_optSkuImageMaxWidth, &g_skuImageMaxWidth,
                               "文字属性图水印", "属性图水印"};
  static const PictureKind detail{window.选择框5, g_detailImageFolder, "正在下载描述页，请稍等……",
                                  &g_optDetailImageMaxWidth, &g_detailImageMaxWidth,
                                  "文字详情图水印", "详情图水印", true};
  static const PictureKind mobile{window.选择框13, g_mobileDetailFolder, "正在下载手机详情，请稍等……",
                                  &g_optMobileImageMaxWidth, &g_mobileImageMaxWidth};
  static const PictureKind other{window.选择框6, g_otherImageFolder, "正在下载其他图，请稍等……"};
  static const PictureKind review{window.选择框12, g_reviewImageFolder, "正在下载评论图……"};
  switch (kind) {
    case Kind::kMain: return main;
    case Kind::kSku: return sku;
    case Kind::kDetail: return detail;
    case Kind::kMobile: return mobile;
    case Kind::kOther: return other;
    // Leaves the switch so that the function ends in a return for a value outside the enum too.
    case Kind::kReview: break;
  }
  return review;
}

Text KindFolder(TextView itemFolder, Kind kind, bool sortedAnyway) {
  // g_optNoSubdivide outweighs both the checkbox and sortedAnyway. When sorted, "D:\a\" with the
  // folder setting "x" gives "D:\a\x\"; itemFolder must already end in "\", as nothing is put
  // between.
  const bool sorted = (sortedAnyway || TheWindow<MainWindow>().选择框2.checked()) &&
                      !g_optNoSubdivide.on();
  Text folder(itemFolder);
  if (sorted) folder += KindOf(kind).folder.get() + "\\";
  return folder;
}

}  // namespace vantorel
