#include "fetch/json_replies.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

// What a reply says of itself, and whether it may say that there is nothing.
TEST(JsonReplies, ARefusalIsNoEmptyAnswer) {
  for (const Text reply :
       {"[]", R"({"st":0,"msg":"","data":{},"list":[]})", R"({"status":{"code":0,"message":"OK"}})",
        R"({"Status":200,"Msg":"操作成功","Result":[]})", R"({"code":1,"data":[]})",
        R"({"ret":["SUCCESS::调用成功"],"data":{}})", R"({"zipcode":"310000","items":[]})",
        R"({"code":0,"msg":"没有更多了","data":[]})", ")]}',\n[]", "&&&START&&&[]"}) {
    EXPECT_TRUE(IsOrderlyJson(reply)) << reply;
    EXPECT_TRUE(IsDataWithoutError(reply)) << reply;
  }
  for (const Text reply : {"{}", R"({"desc":"纯棉","error":null})"}) {
    EXPECT_FALSE(IsOrderlyJson(reply)) << reply;
    EXPECT_TRUE(IsDataWithoutError(reply)) << reply;
  }
  for (const Text reply :
       {R"({"success":false,"data":[]})", R"({"code":500,"data":[]})",
        R"({"status":0,"msg":"参数不对","list":[]})", R"({"error":{"id":7},"data":[]})",
        R"({"ret":["FAIL_SYS_TRAFFIC_LIMIT"],"data":[]})", R"({"status":{"code":2},"data":[]})",
        R"({"error_response":{"id":7},"list":[]})", R"({"failed":true,"list":[]})",
        R"({"hasError":true,"data":[]})", R"({"code":1,"msg":"请先登录","data":[]})",
        R"({"ok":-100,"data":{"list":[]}})", R"({"data":"系统繁忙","list":[]})",
        R"({"status":1,"info":"forbid","data":[]})"}) {
    EXPECT_TRUE(IsErrorInJson(reply)) << reply;
    EXPECT_FALSE(IsOrderlyJson(reply)) << reply;
    EXPECT_FALSE(IsDataWithoutError(reply)) << reply;
  }
  for (const Text reply : {"", "<p>[]</p>", R"({"data":[{"a":)"}) {
    EXPECT_FALSE(IsDataWithoutError(reply)) << reply;
  }
}

}  // namespace
}  // namespace vantorel
