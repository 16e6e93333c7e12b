// A test told by data: a file in UTF-8 with pages, what the user does, and what must come of it.
// Lines in front of the first section are remarks. "*" stands for any text, in addresses, in what
// is demanded of requests and in all that is expected. Pauses take a hundredth of their time.
//
// A BATCH
//   === links                             go into the link box and are downloaded
//   http://www.shop.com/item/7
//   http://www.shop.com/item/8
//   === settings                          as in the settings file; may be left out
//   xx23=是
//   === http://www.shop.com/item/7
//   <title>红裙</title><img src="//a.com/1.jpg">
//   === http://www.shop.com/item/8 404
//   === failed                            stay in the link box, and the closing line says why;
//   http://www.shop.com/item/8 页面已不存在    without this section every link must end whole
//   === saved                             as StartedBatch::Saved() tells it, files in any order
//   红裙\主图\1.jpg = http://a.com/1.jpg
//
// Pages and settings are there from the start. All other sections take their turn from top to
// bottom, so a second "links" is a second run. Unless a section says otherwise, nothing may be
// saved, no message box shown, and no address asked for that has no page.
//
// PAGES, for plain reads and for the embedded browser. Pictures and videos need no section.
// Words behind an address, as many as are needed:
//   gbk         the page is in GBK, not UTF-8
//   gzip        it is packed, and no header says so
//   404         its status
//   cut         it breaks off
//   dead        there is no reply at all
//   ->ADDRESS   it redirects there
//   picture     a picture or video, whatever the address looks like: "http://a.com/img/* picture"
//   300x20      the same, of that size
//   =ADDRESS    the picture of another address
// The first lines may say what the request must be like (">") and give headers of the reply ("<"):
//   === http://www.shop.com/list?t=*
//   > POST
//   > Referer: http://www.shop.com/*
//   > Cookie:                             none may be sent
//   > body page=2&sign=*
//   < Set-Cookie: token=1
//   {"items":[]}
// The section that spells out most of a request answers it; those that want the same answer one
// after another, and the last stays. "=== pages of daling" takes over those of another fixture.
//
// A TOOL. Steps go to the window that opened last; seen_window.h tells how boxes are named.
//   === steps
//   menu 整店宝贝下载
//   type 店铺地址 http://shop.com/         in place of what it holds; "\n" begins a line
//   choose 销量从高到低                    in the drop list that has it
//   tick #1                               a row, by number or by the text of a cell
//   answer 是                             to the next question; a path is in the save folder
//   press 获取                            a button, a check box or a radio box
//   wait                                  until no job runs any more
//   shows 共获得 3 个宝贝链接！            somewhere in the window; waits for it
//   lacks 失败                            nowhere in the window
//   window 批量获取                       goes on in the one with that in its caption; waits for it
//   close
//   === box 整店宝贝链接                   its lines
//   === rows                              of the list: "1 | 春装 | 12"
//   === link box                          of the main window
//   === said                              the message boxes since the last such section
//   === saved
#pragma once

#include "tests/support/batch/fixture_file.h"
#include "tests/support/batch/started_batch.h"

namespace vantorel {

class FixtureTest : public StartedBatch, public testing::WithParamInterface<std::string> {
 protected:
  FixtureTest();
  ~FixtureTest() override;

  void Run(const std::filesystem::path& folder);
  // Does what the fixture's user does, as far as that can be done, and expects nothing. `atRest`
  // is called whenever the program has finished a run, with a number for that place of the
  // fixture; false ends the rehearsal. The result says whether every step could be done.
  using AtRest = std::function<bool(size_t place)>;
  bool Rehearse(const std::vector<FixtureSection>& sections, const AtRest& atRest);

 private:
  class Player;
};

// Makes a test of every fixture below the data folder of the test program. Finding none fails.
#define FIXTURE_TESTS(Suite, Name)                                               \
  class Suite : public FixtureTest {};                                           \
  TEST_P(Suite, Name) { Run(TEST_DATA); }                                        \
  INSTANTIATE_TEST_SUITE_P(All, Suite, testing::ValuesIn(FixturesIn(TEST_DATA)), \
                           [](const auto& info) { return info.param; })

}  // namespace vantorel
