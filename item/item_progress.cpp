#include "item/item_progress.h"

namespace vantorel {

void ItemProgress::Status(TextView text) { display_.ShowStatus("（" + label_ + "）" + text); }

void ItemProgress::Notice(TextView text) { display_.ShowNotice(text); }

void ItemProgress::MoveTo(int position) {
  position_ = position;
  display_.ShowProgress(position);
}

void ItemProgress::Advance(int steps) {
  if (steps != 0) MoveTo(position_ + steps);
}

void ItemProgress::Count(const SavedPicture& picture, bool asNewFile) {
  if (picture.state == SavedPicture::kMissing) return CountMissing(picture.trouble);
  if (picture.leftAlone != LeftAlone::kNot) {
    verdict_.RemarkPictures(1, WordsFor(picture.leftAlone));
  }
  if (picture.state == SavedPicture::kDuplicate) return Notice("过滤重复的图片");
  if (picture.isNew() && asNewFile) ++newFiles_;
  ShowCount();
}

void ItemProgress::CountFile() {
  ++newFiles_;
  ShowCount();
}

void ItemProgress::CountMissing(Trouble why, TextView what) {
  verdict_.Miss(why, what);
  ++notArrived_;
  ShowCount();
}

void ItemProgress::ShowCount() {
  Text text = "新下载：" + NumberText(newFiles_) + "个文件";
  if (notArrived_ > 0) text += "\r\n未下载成功：" + NumberText(notArrived_) + "个";
  Notice(text);
}

}  // namespace vantorel
