#include "item/signs.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Signs, AnErrorInJsonIsNoEmptyAnswer) {
  for (const Text reply :
       {"[]", "{}", R"({"st":0,"msg":"","data":{}})", R"({"desc":"纯棉","error":null})",
        R"({"Status":200,"Msg":"操作成功","Result":[]})",
        R"({"status":{"code":0,"message":"OK"}})"}) {
    EXPECT_TRUE(IsDataWithoutError(reply)) << reply;
  }
  for (const Text reply :
       {"", "<p>[]</p>", R"({"data":[{"a":)", R"({"success":false})", R"({"code":500,"data":null})",
        R"({"status":0,"msg":"参数不对"})", R"({"error":{"id":7}})", R"({"status":{"code":2}})",
        R"({"ret":["FAIL_SYS_TRAFFIC_LIMIT"],"data":{}})", R"({"data":"系统繁忙"})",
        R"({"error_response":{"id":7}})", R"({"failed":true})", R"({"hasError":true,"data":[]})"}) {
    EXPECT_FALSE(IsDataWithoutError(reply)) << reply;
  }
}

}  // namespace
}  // namespace vantorel
