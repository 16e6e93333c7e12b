// What the user has ticked on the main window, by its meaning. Downloads ask here and never look
// at the window; options that no box holds are in options.h. Any thread; every call answers as
// the boxes stand then.
#pragma once

#include <chrono>

#include "toolkit/text.h"

namespace vantorel {

bool WantsMainPictures();
bool WantsSkuPictures();
bool WantsDetailPictures();
bool WantsMobileDetail();
bool WantsOtherPictures();
bool WantsReviews();
bool WantsVideos();

bool SortsIntoFolders();         // 智能分类保存
bool NamesByTemplate();          // 显示宝贝标题
bool StripsDescriptionLinks();   // 自动删除详情页中的外链
bool FiltersRepeatedPictures();  // 过滤重复的图片
bool ReadsAliExpressTheOldWay();

bool WantsDataPack();
bool WantsPackForEachItem();  // else one for the batch
bool PacksRemoteDescription();
bool PacksSaleProperties();
bool PacksCategoryProperties();
// With the user's surcharge or factor. 0, an unknown price, stays 0.
Text PriceForPack(double price);

std::chrono::milliseconds PauseBetweenLinks();  // 批量下载速度
bool RemovesFinishedLinks();                    // 删除已下载完成的链接
bool EndsProgramAfterBatch();                   // 下图完成后自动关闭软件
bool SwitchesOffAfterBatch();                   // 下图完成后自动关闭电脑
Text SaveFolder();                              // ends in a separator

}  // namespace vantorel
