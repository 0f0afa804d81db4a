// From starting the program to its login scene. A launch happens once in a process, so each is a whole one.
#include "bench/Bounds.h"

#include <cstdio>
#include <filesystem>

namespace {

void LaunchToLoginScene(benchmark::State& state) {
    const auto game = std::filesystem::read_symlink("/proc/self/exe").replace_filename("game");
    setenv("GAME", game.c_str(), 1);

    bool arrived = true;
    measureWithin(state, 0.3, [&] {
        FILE* const answers = popen(R"(echo 'wait btn_Screen' | "$GAME" --drive - 2>/dev/null)", "r");
        char answer[100] = "";
        arrived &= answers && std::fgets(answer, sizeof answer, answers) && std::strstr(answer, "true");
        if (answers) pclose(answers);
    });
    if (!arrived) state.SkipWithError("the game has not shown its login");
}

} // namespace

BENCHMARK(LaunchToLoginScene)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);
