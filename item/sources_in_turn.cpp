#include "item/sources_in_turn.h"

namespace vantorel {

Text SourcesInTurn::Take(Page document, const Sign& sign) {
  Page known = Known(document, sign);
  haveAnswered_ = haveAnswered_ || !known.failed();
  if (known.failed() && !refusal_) refusal_ = Refusal{std::move(document), sign};
  return std::move(known.text);
}

Text SourcesInTurn::TakeIfAny(Page document, const Sign& sign) {
  return document.trouble == Trouble::kGone ? Text() : Take(std::move(document), sign);
}

void SourcesInTurn::TellRefusal(TextView what) {
  if (refusal_) item_.Need(refusal_->document, refusal_->sign, what);
  refusal_.reset();
}

Sign PageWithAnyOf(const Sign& words) {
  return [words](const Text& reply) {
    const bool isMarkup = Contains(UpTo(reply, "{"), "<");
    if (!isMarkup || WhyNothingOn({reply}) != Trouble::kNotRecognised) return false;
    if (words.IsOn(reply)) return true;
    const Text shown = RemoveElements(reply, "<script", "</script>");
    return !ContainsAny(shown, {"<img"}) && Trim(RemoveLineBreaks(StripHtmlTags(shown))).empty();
  };
}

}  // namespace vantorel
