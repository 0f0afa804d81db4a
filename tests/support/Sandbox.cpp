#include "tests/support/Sandbox.h"

#include "engine/clock.h"
#include "engine/files.h"
#include "engine/log_file.h"
#include "engine/random.h"

#include <gtest/gtest.h>
#if __has_include(<backtrace.h>)
#include <backtrace.h>
#endif

#include <algorithm>
#include <cstdlib>
#include <deque>
#include <filesystem>
#include <fstream>
#include <iostream>

std::string writeFile(const std::string& name, std::string_view bytes) {
    const std::string path = Files::writableFolder() + name;
    EXPECT_TRUE(Files::writeSafely(path, bytes)) << path;
    Files::forgetLookups();
    return path;
}

std::string programPath(const std::string& name) { return Files::programFolder() + name; }

std::string shellWord(std::string_view word) {
    std::string quoted = "'";
    for (const char c : word) quoted += c == '\'' ? "'\\''" : std::string(1, c);
    return quoted + "'";
}

std::string testLines() {
    std::string lines;
#if __has_include(<backtrace.h>)
    const auto passOver = [](void*, const char*, int) {}; // a build without line numbers
    static backtrace_state* const program = backtrace_create_state(nullptr, true, passOver, nullptr);
    const auto add = [](void* lines, std::uintptr_t, const char* file, int line, const char*) {
        static const std::string support = std::filesystem::path(__FILE__).parent_path(),
                                 tests = std::filesystem::path(support).parent_path();
        const std::string_view place = file ? file : "";
        if (place.starts_with(tests) && !place.starts_with(support))
            *static_cast<std::string*>(lines) += "\n    " + std::string(place) + ":" + std::to_string(line);
        return 0;
    };
    backtrace_full(program, 0, add, passOver, &lines);
#endif
    return lines;
}

namespace {

class Sandbox : public testing::EmptyTestEventListener {
    // Asked for several tests at once, the program starts itself for each.
    void OnTestProgramStart(const testing::UnitTest& tests) override {
        if (tests.test_to_run_count() <= 1) return;
        const std::string self = std::filesystem::read_symlink("/proc/self/exe");
        int failed = 0;
        for (int s = 0; s < tests.total_test_suite_count(); ++s) {
            const testing::TestSuite& suite = *tests.GetTestSuite(s);
            for (int t = 0; t < suite.total_test_count(); ++t) {
                if (!suite.GetTestInfo(t)->should_run()) continue;
                const std::string name = suite.name() + std::string(".") + suite.GetTestInfo(t)->name();
                const std::string quietUnlessFailing = "out=$(${EMULATOR:+\"$EMULATOR\"} " + shellWord(self) +
                                                       " --gtest_filter='" + name +
                                                       "' 2>&1) || { printf '%s\\n' \"$out\"; exit 1; }";
                const bool passed = std::system(quietUnlessFailing.c_str()) == 0;
                std::cout << (passed ? "ok     " : "FAILED ") << name << std::endl;
                failed += !passed;
            }
        }
        std::cout << tests.test_to_run_count() - failed << " passed, " << failed << " failed" << std::endl;
        std::_Exit(failed > 0);
    }

    void OnTestStart(const testing::TestInfo&) override {
        folder = testing::TempDir() + "game-test-XXXXXX";
        ASSERT_TRUE(mkdtemp(folder.data()));
        log = folder + ".log";
        keepLogIn(log, 100 << 20); // whole, but for a test that never ends
        std::cout << "Its log, kept unless it passes: " << log << std::endl; // said now, for it may crash
        Files::setWritableFolder(folder);
        Files::setSearchPaths({Files::writableFolder(), Files::resourceFolder()});
        setenv("LC_ALL", "C.UTF-8", true); // English, whatever the machine speaks
        setenv("TZ", "UTC", true);
        Clock::stopAt(1'780'315'200); // Monday, 1 June 2026, noon
        Random::fixSeed(1);
    }

    void OnTestPartResult(const testing::TestPartResult& result) override {
        if (!result.failed()) return;
        std::string way = testLines();
        const char* const file = result.file_name(); // none of an exception
        const auto lines = std::ranges::count(way, '\n');
        const bool saysMore = lines > 1 || (lines == 1 && file && way.find(file) == way.npos);
        way = saysMore ? "The test has come here by" + way + "\n" : "";
        std::cout << way << std::flush;
        if (!std::exchange(hasFailed, true)) sayLastMessages();
        std::ofstream(log, std::ios::app) << "\n######## " << result << way << "########\n\n";
    }

    void OnTestEnd(const testing::TestInfo& test) override {
        std::filesystem::remove_all(folder);
        if (test.result()->Failed()) return;
        keepLogIn("/dev/null"); // threads may still write
        std::filesystem::remove(log);
    }

    // For where only the output is seen, as a build machine's.
    void sayLastMessages() const {
        std::ifstream lines(log);
        std::deque<std::string> last;
        for (std::string line; std::getline(lines, line);) {
            const bool isMessage = std::min(line.find("-> "), line.find("<- ")) < 12; // after who it is
            if (!isMessage) continue;
            last.push_back("\n    " + line.substr(0, 150));
            if (last.size() > 5) last.pop_front();
        }
        if (last.empty()) return;
        std::cout << "The last messages before it:";
        for (const std::string& line : last) std::cout << line;
        std::cout << std::endl;
    }

    std::string folder, log;
    bool hasFailed = false;
};

} // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new Sandbox);
    return RUN_ALL_TESTS();
}
