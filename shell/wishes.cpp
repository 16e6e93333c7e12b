#include "shell/wishes.h"

#include "shell/main_window.h"
#include "shell/save_folder.h"
#include "toolkit/records.h"
#include "toolkit/search.h"

namespace vantorel {
namespace {

const MainWindow& Main() { return TheWindow<MainWindow>(); }

}  // namespace

bool WantsMainPictures() { return Main().选择框1.checked(); }
bool WantsSkuPictures() { return Main().选择框11.checked(); }
bool WantsDetailPictures() { return Main().选择框5.checked(); }
bool WantsMobileDetail() { return Main().选择框13.checked(); }
bool WantsOtherPictures() { return Main().选择框6.checked(); }
bool WantsReviews() { return Main().选择框12.checked(); }
bool WantsVideos() { return Main().选择框18.checked(); }

bool SortsIntoFolders() { return Main().选择框2.checked(); }
bool NamesByTemplate() { return Main().选择框7.checked(); }
bool StripsDescriptionLinks() { return Main().选择框4.checked(); }
bool FiltersRepeatedPictures() { return Main().选择框8.checked(); }
bool ReadsAliExpressTheOldWay() { return Main().旧模式.checked(); }

bool WantsDataPack() { return Main().选择框3.checked(); }
bool WantsPackForEachItem() { return Main().单选框1.checked(); }
bool PacksRemoteDescription() { return Main().选择框17.checked(); }
bool PacksSaleProperties() { return Main().选择框9.checked(); }
bool PacksCategoryProperties() { return Main().选择框16.checked(); }

Text PriceForPack(double price) {
  if (price <= 0) return NumberText(price);
  return ApplyPriceOperation(price, Main().组合框1.text(), NumberOf(Main().编辑框6.text()));
}

std::chrono::milliseconds PauseBetweenLinks() {
  return std::chrono::milliseconds(Main().滑块条1.position());
}

bool RemovesFinishedLinks() { return Main().选择框10.checked(); }
bool EndsProgramAfterBatch() { return Main().选择框14.checked(); }
bool SwitchesOffAfterBatch() { return Main().选择框15.checked(); }

Text SaveFolder() {
  const Text folder = TypedSaveFolder();
  return EndsWith(folder, "\\") || EndsWith(folder, "/") ? folder : Text(folder + "\\");
}

}  // namespace vantorel
