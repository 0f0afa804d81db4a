#include "engine/log.h"

#include "engine/log_file.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <mutex>
#include <utility>

static std::mutex logGuard;

static std::vector<LogCapture*>& captures() {
    static auto& all = *new std::vector<LogCapture*>;
    return all;
}

static std::string logPath;
static long longestLog;
static std::FILE* logFile = nullptr;

static void openLogFile() {
    if (logFile) std::fclose(logFile);
    logFile = std::fopen(logPath.c_str(), "ae");
    if (!logFile) logFile = std::fopen("/dev/null", "ae"); // the terminal still shows what went wrong
    if (logFile) std::setvbuf(logFile, nullptr, _IOLBF, BUFSIZ);
}

static void print(std::string_view line) {
    std::fprintf(logFile ? logFile : stderr, "%.*s\n", int(line.size()), line.data());
    if (!logFile || std::ftell(logFile) < longestLog) return;
    std::rename(logPath.c_str(), (logPath + ".old").c_str());
    openLogFile();
}

void keepLogIn(const std::string& file, long longest) {
    const std::scoped_lock lock(logGuard);
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(file).parent_path(), ignored);
    logPath = file;
    longestLog = longest;
    openLogFile();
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
    if (logFile || captures().empty()) print(line);
    for (LogCapture* capture : captures()) capture->lines.emplace_back(line);
}

void logFault(const char* format, ...) {
    char* line = nullptr;
    va_list arguments;
    va_start(arguments, format);
    const int length = vasprintf(&line, format, arguments);
    va_end(arguments);
    if (length < 0) return;
    logLine("%s", line);
    const std::scoped_lock lock(logGuard);
    if (logFile && captures().empty()) std::fprintf(stderr, "%s\n", line);
    std::free(line);
}

void logFailedAssertion(const char* text, const char* file, const char* function, int line) {
    logFault("Assert failed: %s", text);
    logFault("%s function:%s line:%d", file, function, line);
}

void logCurrentException() {
    try {
        throw;
    } catch (const std::exception& exception) {
        logFault("A callback ended with an exception: %s", exception.what());
    } catch (...) {
        logFault("A callback ended with an exception");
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
