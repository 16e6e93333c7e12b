#include "browser/site_login.h"

#include <gtest/gtest.h>

#include "toolkit/search.h"
#include "toolkit/web_text.h"

namespace vantorel {
namespace {

TEST(LoginPage, AnAddressOf1688KeepsItsQueryThroughBothJumps) {
  const Text shop = "https://red.1688.com/page/offerlist.htm?sortType=a&pageNum=2";
  Text address = LoginPage(shop);
  for (const TextView field : {"redirect_url=", "target=", "Done="}) {
    address = TextOfBytes(PercentDecode(Piece(address, field, "&")));
  }
  EXPECT_EQ(address, shop);
}

}  // namespace
}  // namespace vantorel
