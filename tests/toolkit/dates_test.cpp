#include "toolkit/dates.h"

#include <gtest/gtest.h>
#include <stdlib.h>
#include <time.h>

namespace vantorel {
namespace {

constexpr DateTime kMoment{2019, 3, 5, 8, 7, 9};

TEST(Dates, Texts) {
  EXPECT_EQ(FormatDateTime(kMoment), "2019-3-5 8:7:9");
  EXPECT_EQ(FormatDateYmd(kMoment), "2019-03-05");
  EXPECT_EQ(FormatRunStamp(kMoment), "20190305_080709");
  EXPECT_EQ(DateTimeDigits(kMoment), "201935879");
}

TEST(Dates, StampsTellTheirUnitByTheirLength) {
  const DateTime moment{2021, 2, 9, 8, 35, 49};
  const int64_t stamps[] = {1612859749, 1612859749000, 1612859749000000, 16128597490000000};
  for (const int64_t stamp : stamps) {
    EXPECT_EQ(UnixTimeToDateTime(stamp, false), moment) << stamp;
  }
  for (const int64_t odd : {int64_t{0}, int64_t{-5}}) {
    EXPECT_EQ(UnixTimeToDateTime(odd, false), DateTime()) << odd;
  }
  UnixTimeToDateTime(INT64_MAX);
}

TEST(Dates, SitesGetChineseTimeWhereverThisMachineStands) {
  EXPECT_EQ(MakeTimestampText(DateTime{2021, 2, 9, 16, 35, 49}), "1612859749000");
  EXPECT_EQ(MakeTimestampText(DateTime{2021, 2, 9, 16, 35, 49}, {.secondsOnly = true}),
            "1612859749");
  const DateTime early{1970, 1, 1, 8, 0, 5};
  EXPECT_EQ(MakeTimestampText(early), "5000");
  EXPECT_EQ(MakeTimestampText(early, {.padToTen = true}), "0000000005000");

  for (const char* zone : {"Asia/Shanghai", "EST5"}) {
    setenv("TZ", zone, 1);
    tzset();
    const int64_t before = GetUnixTimeNow(Precision::kSeconds);
    const int64_t stamp = IntegerOf(MakeTimestampText({}, {.secondsOnly = true}));
    EXPECT_GE(stamp, before) << zone;
    EXPECT_LE(stamp, GetUnixTimeNow(Precision::kMilliseconds) / 1000) << zone;
  }
  EXPECT_EQ(UnixTimeToDateTime(1612859749), (DateTime{2021, 2, 9, 3, 35, 49}));
}

}  // namespace
}  // namespace vantorel
