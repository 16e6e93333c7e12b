#include "toolkit/scripts.h"

#include <gtest/gtest.h>

namespace vantorel {
namespace {

TEST(Scripts, OrdinaryMarkupStaysAsItWasWritten) {
  const TextView html =
      "<!-- 图 --><style>p>a{color:red}</style><P align=center\r\nclass='on'>身高<160 once=1</P>"
      "<img src=\"data:image/gif;base64,R0\" alt=\"JavaScript: 入门\" /><a href=a.htm?on=1&amp;b>";
  EXPECT_EQ(WithoutScripts(html), html);
}

TEST(Scripts, GoInEverySpelling) {
  const std::pair<TextView, TextView> cases[] = {
      {"a<ScRiPt/x='>'>if (b<c) go()</SCRIPT\n>d", "ad"},
      {"<script src=a.js><img src=1>", "<img src=1>"},
      {"<img src=1 onerror=go() ONLOAD = 'a>b' width=2>", "<img src=1 width=2>"},
      {"<svg/onload=go()>", "<svg>"},
      {"<img src=\"1\"onerror=\"go()\"\fonload=go()", "<img src=\"1\" "},
      {"<a href=' JaVa\tScript:go()'>", "<a>"},
      {"<a href=&#106&#x0061;va&NewLine;script&colon;go()>", "<a>"},
      {"<set attributeName=href values='a;javascript:go()'>", "<set attributeName=href>"},
      {"<a href='data:text/html,x'>", "<a>"},
      {"<iframe srcdoc='<script>go()</script>'></iframe><object data=a><embed src=a>", ""},
      {"<meta HTTP-EQUIV=refresh content='0;url=a'>", "<meta content='0;url=a'>"},
      // What goes must not join its neighbours into something new.
      {"<<embed>script>go()", "< script>go()"},
      {"<scr onload=''ipt>", "<scr ipt>"},
      {"<a href onload=''='javascript:go()'>", "<a href>"},
      {"<a b=c onload=''/d='e onclick=go()'>", "<a b=c /d='e onclick=go()'>"},
      // A browser ends the style or the comment in the middle of what looks like a value.
      {"<style><a b='</style><img onerror=go()>'>",
       "<style><a b='&lt;/style>&lt;img onerror=go()>'>"},
      {"<!--<a b='--><img onerror=go()>'>", "<!--<a b='-->&lt;img onerror=go()>'>"},
  };
  for (const auto& [html, harmless] : cases) EXPECT_EQ(WithoutScripts(html), harmless) << html;
}

}  // namespace
}  // namespace vantorel
