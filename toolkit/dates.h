// Dates as texts, and the time stamps of sites. Any thread.
#pragma once

#include <optional>

#include "toolkit/text.h"

namespace vantorel {

struct DateTime {
  int year = 1970, month = 1, day = 1;
  int hour = 0, minute = 0, second = 0;
  friend bool operator==(const DateTime&, const DateTime&) = default;
};

DateTime Now();  // of the local clock

Text FormatDateTime(const DateTime& time);  // 2019-3-5 8:7:9
Text FormatDateYmd(const DateTime& time);   // 2019-03-05
// 20190305_080709: what the folder of one run begins with.
Text FormatRunStamp(const DateTime& time);
// 201935879: what names of items without a number are made of.
Text DateTimeDigits(const DateTime& time);

enum class Precision { kSeconds, kMilliseconds };
int64_t GetUnixTimeNow(Precision precision);

// A moment of Chinese time as sites want it: 13 digits, the last three of them zeros. Without
// a moment it is now, whatever the time zone of this machine.
struct TimestampForm {
  bool secondsOnly = false;  // 10 digits
  bool padToTen = false;     // zeros in front of the seconds
};
Text MakeTimestampText(const std::optional<DateTime>& moment = {}, const TimestampForm& form = {});

// The digits of a stamp tell its unit: 10 seconds, 13 milliseconds, 16 microseconds.
DateTime UnixTimeToDateTime(int64_t stamp, bool toLocal = true);

}  // namespace vantorel
