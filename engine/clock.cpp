#include "engine/clock.h"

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
    const std::time_t seconds = time;
    std::tm parts{};
    tzset();
    localtime_r(&seconds, &parts);
    return parts;
}

std::int64_t Clock::fromLocal(std::tm time) {
    time.tm_isdst = -1;
    return std::mktime(&time);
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
