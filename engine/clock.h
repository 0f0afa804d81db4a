// The one clock of the main thread: frame time, milliseconds and calendar. It follows the machine's until a
// test stops it; from then on it moves only with the frames that are stepped, and with advance().
#pragma once

#include <cstdint>
#include <ctime>

namespace Clock {

constexpr int secondsADay = 24 * 60 * 60; // but for the two on which the clocks change

double elapsed();            // seconds since the start; never jumps
std::int64_t milliseconds(); // since 1970
std::int64_t now();          // seconds since 1970

std::tm local(std::int64_t time = now());
std::int64_t fromLocal(std::tm time);
std::int64_t midnight(std::int64_t time = now()); // with which that local day began

void stopAt(std::int64_t time);
bool isStopped();
void advance(double seconds); // a stopped clock only

} // namespace Clock
