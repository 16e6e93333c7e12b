// Whether an item is whole. It is told what the user wants of the item, what was found, and what
// did not arrive, in whatever order that happens, and answers once, when the item ends:
//
//   whole       all that was ticked is there
//   incomplete  something that was ticked did not arrive, could not be written, or has no place on
//               the page, as a gallery that isn't there
//   failed      no page of the item came, or nothing that was ticked is on it
//
// What only fills a cell of a table or data pack, and a description for phones, which hardly any
// site still gives, is a remark and never a trouble. Belongs to the item's worker.
#pragma once

#include <map>

#include "fetch/replies.h"
#include "item/batch_line.h"
#include "item/picture_kinds.h"

namespace vantorel {

class ItemVerdict {
 public:
  // The item's page. The last one counts.
  void UsePage(Page page);
  const Page& page() const { return page_; }
  // Nothing came, or something that surely isn't the item's.
  bool HasNoPage() const;

  // The user wants that kind of pictures, and the site has a place for it.
  void LookFor(Kind kind) { kinds_[kind].wanted = true; }
  // That place was found, on the page or as a reply: if it is empty, the item has none of them.
  void FindPlace(Kind kind) { kinds_[kind].hasPlace = true; }
  // A picture of it, whether the user wants that one or not. `provesPage`: it stands on the page
  // itself, which therefore is the item's, with or without its marker word.
  void FindPicture(Kind kind, bool provesPage);
  // The item is one even without main and description pictures.
  void Recognise() { isRecognised_ = true; }
  // The site is said to give its items to its own scripts only by now. That is told as the reason
  // when nothing is found.
  void MayBeClosedToPrograms() { siteMayBeClosed_ = true; }
  // False for an item that has failed as far as can be told yet.
  bool IsItem() const;

  // Something is missing that the user wants. `what` names it where it is no picture or video. The
  // first reason is told, but that nothing can be written replaces any other.
  void Miss(Trouble why, TextView what = {});
  // The same in words of the caller's own.
  void Explain(Trouble why, TextView words);
  // "缺少手机详情", as the closing line says of a number of items.
  void Remark(TextView lacking);
  // "张动图保持原样，未加水印或缩小", as it says of a number of pictures.
  void RemarkPictures(int count, TextView what);

  void TellEnd(LineOutcome& outcome) const;

 private:
  struct Found {
    bool wanted = false, hasPlace = false, hasPictures = false;
    bool IsMissing() const { return wanted && !hasPlace && !hasPictures; }
  };
  bool HasPictures() const;
  Found Of(Kind kind) const;
  Trouble WhyPageHasNothing() const;
  void Judge(LineOutcome& outcome) const;

  Page page_;
  bool pageShowsItem_ = false;
  bool isRecognised_ = false, siteMayBeClosed_ = false;
  std::map<Kind, Found> kinds_;
  Trouble trouble_ = Trouble::kNone;
  Text words_;
  std::vector<ItemRemark> remarks_;
};

}  // namespace vantorel
