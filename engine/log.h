// The log. Any thread may write to it; nobody writes a password, a token or a device's id.
#pragma once

#include <string>
#include <string_view>
#include <vector>

// One line, to standard error unless it is being captured or kept in a file.
[[gnu::format(printf, 1, 2)]] void logLine(const char* format, ...);

// Logs when the condition does not hold, and goes on.
#define SOFT_ASSERT(condition, text)                                                                         \
    ((condition) ? void() : logFailedAssertion(text, __FILE__, __func__, __LINE__))
void logFailedAssertion(const char* text, const char* file, const char* function, int line);

// Runs foreign code: an exception that escapes from it is logged and goes no further.
void logCurrentException();
template <class Work> void contained(Work&& work) {
    try {
        work();
    } catch (...) {
        logCurrentException();
    }
}

// Collects the log while it lives. Of several, each gets every line.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;

    std::vector<std::string> take();        // the lines since the last take
    int count(std::string_view part) const; // how many of them contain this

private:
    friend void logLine(const char* format, ...);
    std::vector<std::string> lines;
};
