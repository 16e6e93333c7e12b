#include "toolkit/dates.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>

namespace vantorel {
namespace {

using Clock = std::chrono::system_clock;

DateTime FieldsOf(std::time_t seconds, bool local) {
  std::tm fields{};
  local ? localtime_r(&seconds, &fields) : gmtime_r(&seconds, &fields);
  return {fields.tm_year + 1900, fields.tm_mon + 1, fields.tm_mday,
          fields.tm_hour,        fields.tm_min,     fields.tm_sec};
}

// Years have no upper limit here, hence the room.
template <typename... Numbers>
Text Print(const char* format, Numbers... numbers) {
  char text[80];
  std::snprintf(text, sizeof text, format, numbers...);
  return text;
}

// Since 1970 in Greenwich, of a moment in China.
int64_t SecondsOf(const DateTime& time) {
  using namespace std::chrono;
  const sys_days day = year(time.year) / time.month / time.day;
  return seconds(day.time_since_epoch()).count() + (time.hour - 8) * 3600 + time.minute * 60 +
         time.second;
}

}  // namespace

DateTime Now() { return FieldsOf(Clock::to_time_t(Clock::now()), true); }

Text FormatDateTime(const DateTime& time) {
  return Print("%d-%d-%d %d:%d:%d", time.year, time.month, time.day, time.hour, time.minute,
               time.second);
}

Text FormatDateYmd(const DateTime& time) {
  return Print("%d-%02d-%02d", time.year, time.month, time.day);
}

Text FormatRunStamp(const DateTime& time) {
  return Print("%04d%02d%02d_%02d%02d%02d", time.year, time.month, time.day, time.hour, time.minute,
               time.second);
}

Text DateTimeDigits(const DateTime& time) {
  return Print("%d%d%d%d%d%d", time.year, time.month, time.day, time.hour, time.minute,
               time.second);
}

int64_t GetUnixTimeNow(Precision precision) {
  const auto now = Clock::now().time_since_epoch();
  return precision == Precision::kMilliseconds
             ? std::chrono::duration_cast<std::chrono::milliseconds>(now).count()
             : std::chrono::duration_cast<std::chrono::seconds>(now).count();
}

Text MakeTimestampText(const std::optional<DateTime>& moment, const TimestampForm& form) {
  const int64_t seconds = moment ? SecondsOf(*moment) : GetUnixTimeNow(Precision::kSeconds);
  Text text = NumberText(seconds);
  if (form.padToTen) text = PadLeftWithZeros(text, 10);
  return form.secondsOnly ? Text(text.substr(0, 10)) : text + "000";
}

DateTime UnixTimeToDateTime(int64_t stamp, bool toLocal) {
  stamp = std::max<int64_t>(stamp, 0);
  int digits = 1;
  for (int64_t rest = stamp; rest >= 10; rest /= 10) ++digits;
  // Stamps of more than 17 digits count in the same unit as those of 17.
  for (; digits < 10; ++digits) stamp *= 10;
  for (digits = std::min(digits, 17); digits > 10; --digits) stamp /= 10;
  return FieldsOf(stamp, toLocal);
}

}  // namespace vantorel
