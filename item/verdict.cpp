#include "item/verdict.h"

#include <algorithm>

namespace vantorel {

void ItemVerdict::UsePage(Page page) {
  page_ = std::move(page);
  pageShowsItem_ = false;
  if (page_.text.empty()) page_.trouble = WhyNothingOn(page_);
}

bool ItemVerdict::HasNoPage() const {
  return page_.failed() && (page_.text.empty() || page_.trouble != Trouble::kNotRecognised);
}

void ItemVerdict::FindPicture(Kind kind, bool provesPage) {
  kinds_[kind].hasPictures = true;
  pageShowsItem_ = pageShowsItem_ || provesPage;
}

ItemVerdict::Found ItemVerdict::Of(Kind kind) const {
  const auto found = kinds_.find(kind);
  return found == kinds_.end() ? Found() : found->second;
}

bool ItemVerdict::HasPictures() const {
  return std::ranges::any_of(kinds_, [](const auto& kind) { return kind.second.hasPictures; });
}

// Where main pictures are wanted, empty places alone don't make an item: a page that scripts have
// yet to fill has them too.
bool ItemVerdict::IsItem() const {
  if (isRecognised_ || Of(Kind::kMain).hasPictures || Of(Kind::kDetail).hasPictures) return true;
  if (page_.failed() || Of(Kind::kMain).wanted) return false;
  return HasPictures() || !Of(Kind::kDetail).IsMissing();
}

void ItemVerdict::Miss(Trouble why, TextView what) {
  if (why == Trouble::kNone) return;
  if (trouble_ != Trouble::kNone && why != Trouble::kCannotWrite) return;
  trouble_ = why;
  words_.clear();
  if (what.empty() || why == Trouble::kCannotWrite) return;
  // "页面已不存在" and "页面无法识别" would be read as being about the item's own page.
  const bool saysMore =
      why != Trouble::kMissing && why != Trouble::kGone && why != Trouble::kNotRecognised;
  words_ = Text(what) + "未下载到" + (saysMore ? "（" + TroubleText(why) + "）" : Text());
}

void ItemVerdict::Explain(Trouble why, TextView words) {
  if (trouble_ == Trouble::kCannotWrite) return;
  trouble_ = why;
  words_ = words;
}

void ItemVerdict::Remark(TextView lacking) { RemarkPictures(0, lacking); }

void ItemVerdict::RemarkPictures(int count, TextView what) {
  const auto same = std::ranges::find(remarks_, Text(what), &ItemRemark::words);
  if (same == remarks_.end()) return remarks_.push_back({Text(what), count});
  same->pictures += count;
}

// A notice is small. A good page may hold its words too.
Trouble ItemVerdict::WhyPageHasNothing() const {
  constexpr size_t kLargestNotice = 20'000;
  return page_.text.size() > kLargestNotice ? Trouble::kNotRecognised : WhyNothingOn(page_);
}

void ItemVerdict::TellEnd(LineOutcome& outcome) const {
  outcome.remarks = remarks_;
  Judge(outcome);
  const bool isUnread = outcome.trouble == Trouble::kNotRecognised ||
                        outcome.trouble == Trouble::kGone || outcome.trouble == Trouble::kMissing;
  if (!siteMayBeClosed_ || HasPictures() || !isUnread) return;
  outcome.trouble = Trouble::kNotOffered;
  outcome.words = "该网站可能已不再向本程序提供商品";
}

void ItemVerdict::Judge(LineOutcome& outcome) const {
  outcome.trouble = trouble_;
  outcome.words = words_;
  if (page_.failed() && (HasNoPage() || !pageShowsItem_)) {
    outcome.trouble = page_.trouble;
    outcome.words.clear();
  }
  if (outcome.trouble != Trouble::kNone) return;
  if (!IsItem()) {
    outcome.trouble = WhyNothingOn(page_);
    return;
  }
  const bool lacksMain = Of(Kind::kMain).IsMissing(), lacksDetail = Of(Kind::kDetail).IsMissing();
  if (lacksMain || !(isRecognised_ || HasPictures())) {
    // A notice may hold the marker word too, or have come while the description was asked for by
    // the id in the link.
    const Trouble said = WhyPageHasNothing();
    if (said != Trouble::kNotRecognised) outcome.trouble = said;
  }
  if (outcome.trouble != Trouble::kNone || !(lacksMain || lacksDetail)) return;
  outcome.trouble = Trouble::kMissing;
  outcome.words = lacksMain ? "没有找到主图" : "没有找到细节图";
}

}  // namespace vantorel
