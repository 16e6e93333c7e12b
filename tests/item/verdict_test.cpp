#include "item/verdict.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

using enum Trouble;
using Told = std::function<void(ItemVerdict&)>;

Told Wants(Kind kind) {
  return [=](ItemVerdict& item) { item.LookFor(kind); };
}
Told Place(Kind kind) {
  return [=](ItemVerdict& item) { item.FindPlace(kind); };
}
Told Picture(Kind kind) {
  return [=](ItemVerdict& item) { item.FindPicture(kind, true); };
}
Told Misses(Trouble why, Text what = {}) {
  return [=](ItemVerdict& item) { item.Miss(why, what); };
}

const Page kPage = {"<title>红裙</title>"};
const Page kLogin = {"<title>登录</title>"};
const auto kMain = Kind::kMain, kDetail = Kind::kDetail;

TEST(ItemVerdict, IsWholeOnlyWithAllThatWasTicked) {
  const struct {
    const char* what;
    Page page;
    std::vector<Told> told;
    Trouble trouble;
    Text words;
  } cases[] = {
      {"all is there", kPage, {Wants(kMain), Picture(kMain), Wants(kDetail), Picture(kDetail)}},
      {"no gallery",
       kPage,
       {Wants(kMain), Wants(kDetail), Picture(kDetail)},
       kMissing,
       "没有找到主图"},
      {"no description",
       kPage,
       {Wants(kMain), Picture(kMain), Wants(kDetail)},
       kMissing,
       "没有找到细节图"},
      {"an empty description",
       kPage,
       {Wants(kMain), Picture(kMain), Wants(kDetail), Place(kDetail)}},
      {"the same alone", kPage, {Wants(kDetail), Place(kDetail)}},
      {"SKU pictures, which an item may lack", kPage, {Wants(Kind::kSku)}},
      {"SKU pictures beside no description",
       kPage,
       {Picture(Kind::kSku), Wants(kDetail)},
       kMissing,
       "没有找到细节图"},
      {"a page that scripts have yet to fill",
       kPage,
       {Wants(kMain), Place(kMain), Wants(kDetail), Place(kDetail)},
       kNotRecognised},
      {"nothing that was ticked", kPage, {Wants(kMain), Wants(kDetail)}, kNotRecognised},
      {"a notice beside a description by id",
       kLogin,
       {Wants(kMain), Wants(kDetail),
        [](ItemVerdict& item) { item.FindPicture(Kind::kDetail, false); }},
       kLoginNeeded},
      {"a notice where an item may lack all", kLogin, {Wants(Kind::kSku)}, kLoginNeeded},
      {"a page without its marker word", {"<p>", kNotRecognised}, {Wants(kMain), Picture(kMain)}},
      {"nothing at a site that may only serve its own scripts",
       kPage,
       {[](ItemVerdict& item) { item.MayBeClosedToPrograms(); }, Wants(kMain), Wants(kDetail)},
       kNotOffered,
       "该网站可能已不再向本程序提供商品"},
      {"no page", {.trouble = kGone}, {Misses(kMissing)}, kGone},
      {"refused reviews",
       kPage,
       {Wants(kMain), Picture(kMain), Misses(kBusy, "评论")},
       kBusy,
       "评论未下载到（网站繁忙）"},
      {"a review page that is gone says nothing about the item's",
       kPage,
       {Picture(kMain), Misses(kGone, "评论"), Misses(kBusy)},
       kGone,
       "评论未下载到"},
      {"a full disk",
       kPage,
       {Picture(kMain), Misses(kGone, "评论"), Misses(kCannotWrite)},
       kCannotWrite},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    ItemVerdict item;
    item.UsePage(c.page);
    for (const Told& tell : c.told) tell(item);
    LineOutcome outcome;
    item.TellEnd(outcome);
    EXPECT_EQ(outcome.trouble, c.trouble);
    EXPECT_EQ(outcome.words, c.words);
  }
}

}  // namespace
}  // namespace vantorel
