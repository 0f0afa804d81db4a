#include "engine/log.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <exception>
#include <mutex>
#include <utility>

static std::mutex logGuard;

static std::vector<LogCapture*>& captures() {
    static auto& all = *new std::vector<LogCapture*>;
    return all;
}

void logLine(const char* format, ...) {
    char usual[256]; // so that most lines allocate nothing
    std::string longer;
    va_list arguments, again;
    va_start(arguments, format);
    va_copy(again, arguments);
    const std::size_t length = std::max(std::vsnprintf(usual, sizeof usual, format, arguments), 0);
    if (length >= sizeof usual) {
        longer.resize(length);
        std::vsnprintf(longer.data(), length + 1, format, again);
    }
    va_end(again);
    va_end(arguments);
    std::string_view line(longer.empty() ? usual : longer.data(), length);
    while (line.ends_with('\n')) line.remove_suffix(1);

    const std::scoped_lock lock(logGuard);
    if (captures().empty()) std::fprintf(stderr, "%.*s\n", int(line.size()), line.data());
    for (LogCapture* capture : captures()) capture->lines.emplace_back(line);
}

void logFailedAssertion(const char* text, const char* file, const char* function, int line) {
    logLine("Assert failed: %s", text);
    logLine("%s function:%s line:%d", file, function, line);
}

void logCurrentException() {
    try {
        throw;
    } catch (const std::exception& exception) {
        logLine("A callback ended with an exception: %s", exception.what());
    } catch (...) {
        logLine("A callback ended with an exception");
    }
}

LogCapture::LogCapture() {
    const std::scoped_lock lock(logGuard);
    captures().push_back(this);
}

LogCapture::~LogCapture() {
    const std::scoped_lock lock(logGuard);
    std::erase(captures(), this);
}

std::vector<std::string> LogCapture::take() {
    const std::scoped_lock lock(logGuard);
    return std::exchange(lines, {});
}

int LogCapture::count(std::string_view part) const {
    const std::scoped_lock lock(logGuard);
    return std::ranges::count_if(lines,
                                 [&](const std::string& line) { return line.find(part) != line.npos; });
}
