// The memory in which a newcomer stands in the town. Nothing is drawn, so the figure holds the game's heap
// with the pixels of its pictures, and nothing of a graphics driver.
#include "bench/Bounds.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>

namespace {

constexpr double allowedMegabytes = 100;

// Each line has one answer.
constexpr std::string_view wayToTown = R"(wait btn_Screen
step 1
tap btn_Screen
wait BtnRegister
tap BtnRegister
step 1
tap BoxName
type wanderer
tap BoxPassword
type plum-blossom
tap BoxAgain
type plum-blossom
tap BtnRegist
step 2
tap BtnEnter
step 2
tap BtnDice
tap BtnCreate
step 5
wait BtnToggle
)";

// One of the programs beside this one, for as long as this lives.
class Program {
public:
    Program(const char* name, const std::string& options) {
        setenv("PROGRAM", std::filesystem::read_symlink("/proc/self/exe").replace_filename(name).c_str(), 1);
        output = popen(fmt::format(R"(echo $$; exec "$PROGRAM" {} 2>/dev/null)", options).c_str(), "r");
        id = std::atoi(readLine().c_str());
    }
    ~Program() {
        if (id > 0) kill(id, SIGTERM);
        if (output) pclose(output);
    }
    Program(const Program&) = delete;

    std::string readLine() {
        char line[1000];
        return output && std::fgets(line, sizeof line, output) ? line : "";
    }

    double ownMegabytes() const {
        std::ifstream status(fmt::format("/proc/{}/status", id));
        double kilobytes = 0;
        for (std::string word; status >> word;)
            if (word == "RssAnon:") status >> kilobytes;
        return kilobytes / 1024;
    }

private:
    FILE* output;
    pid_t id;
};

// 0 when the game has not got there.
double megabytesInTheTown() {
    Program server("localserver", "--http 0 --game 0");
    int port = 0, commands[2];
    if (std::sscanf(server.readLine().c_str(), R"({"http": %d)", &port) != 1 || pipe(commands) != 0) return 0;
    fcntl(commands[1], F_SETFD, FD_CLOEXEC); // the game waits for more until this end is closed

    Program game("game", fmt::format("--server http://127.0.0.1:{} --drive /dev/fd/{}", port, commands[0]));
    std::string answer;
    if (write(commands[1], wayToTown.data(), wayToTown.size()) > 0) {
        for (auto lines = std::ranges::count(wayToTown, '\n'); lines > 0; --lines) answer = game.readLine();
    }
    const double megabytes = answer.starts_with(R"({"found":true)") ? game.ownMegabytes() : 0;
    for (const int end : commands) close(end);
    return megabytes;
}

void MemoryInTheTown(benchmark::State& state) {
    double megabytes = 0;
    for (auto _ : state) megabytes = megabytesInTheTown();
    if (megabytes == 0) return state.SkipWithError("the game has not reached the town");

    state.counters["MB"] = megabytes;
    reportRatio(state, megabytes / allowedMegabytes, 1);
}

} // namespace

BENCHMARK(MemoryInTheTown)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);
