#include "engine/clock.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <optional>

using namespace std::chrono;

namespace {

struct Stopped {
    std::int64_t at;
    double since = 0;
};

std::optional<Stopped> stopped;

sys_days newYear(year which) { return which / January / 1; }

// A phone's C library counts seconds in 32 bits, and knows no year after 2037. For a later one it is asked
// about a year whose days fall on the same weekdays, for summer time goes by those.
seconds zoneOffset(sys_seconds moment) {
    constexpr year firstKnown{1902}, lastKnown{2037};
    if (moment >= newYear(lastKnown + years(1))) {
        const year late = year_month_day(floor<days>(moment)).year();
        year twin = lastKnown;
        while (twin.is_leap() != late.is_leap() || weekday(newYear(twin)) != weekday(newYear(late))) --twin;
        moment -= newYear(late) - newYear(twin);
    }
    const auto known =
        std::time_t(std::max<sys_seconds>(moment, newYear(firstKnown)).time_since_epoch().count());
    std::tm parts{};
    tzset();
    localtime_r(&known, &parts);
    return seconds(parts.tm_gmtoff);
}

} // namespace

double Clock::elapsed() {
    static const auto start = steady_clock::now();
    return stopped ? stopped->since : duration<double>(steady_clock::now() - start).count();
}

std::int64_t Clock::milliseconds() {
    if (stopped) return stopped->at * 1000 + std::llround(stopped->since * 1000);
    return duration_cast<std::chrono::milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::int64_t Clock::now() { return milliseconds() / 1000; }

std::tm Clock::local(std::int64_t time) {
    const sys_seconds moment{seconds(time)}, onTheWall = moment + zoneOffset(moment);
    const sys_days today = floor<days>(onTheWall);
    const year_month_day date(today);
    const hh_mm_ss hands(onTheWall - today);
    return {.tm_sec = int(hands.seconds().count()),
            .tm_min = int(hands.minutes().count()),
            .tm_hour = int(hands.hours().count()),
            .tm_mday = int(unsigned(date.day())),
            .tm_mon = int(unsigned(date.month())) - 1,
            .tm_year = int(date.year()) - 1900,
            .tm_wday = int(weekday(today).c_encoding()),
            .tm_yday = int((today - newYear(date.year())).count())};
}

std::int64_t Clock::fromLocal(std::tm time) {
    const sys_days firstOfMonth = (year(time.tm_year + 1900) / January + months(time.tm_mon)) / 1;
    const sys_seconds onTheWall = firstOfMonth + days(time.tm_mday - 1) + hours(time.tm_hour) +
                                  minutes(time.tm_min) + seconds(time.tm_sec);

    // An hour that summer time skips or repeats counts by the clocks as they were before.
    const seconds before = zoneOffset(onTheWall - days(1)), after = zoneOffset(onTheWall + days(1));
    const bool changed = zoneOffset(onTheWall - before) != before && zoneOffset(onTheWall - after) == after;
    return (onTheWall - (changed ? after : before)).time_since_epoch().count();
}

std::int64_t Clock::midnight(std::int64_t time) {
    std::tm day = local(time);
    day.tm_hour = day.tm_min = day.tm_sec = 0;
    return fromLocal(day);
}

void Clock::stopAt(std::int64_t time) { stopped = {time}; }

bool Clock::isStopped() { return stopped.has_value(); }

void Clock::advance(double seconds) {
    if (stopped) stopped->since += seconds;
}
