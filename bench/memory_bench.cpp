// What the game holds: at its title screen, at its fullest, and after a long evening.
#include "ResourcesManager/GameData.h"
#include "bench/Bounds.h"
#include "bench/Veteran.h"
#include "engine/files.h"
#include "engine/texture.h"

#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

namespace {

// The title screen

double anonymousMegabytesOf(pid_t process) {
    std::ifstream status(fmt::format("/proc/{}/status", process));
    double kilobytes = 0;
    for (std::string word; status >> word;)
        if (word == "RssAnon:") status >> kilobytes;
    return kilobytes / 1024;
}

// Of the real program, in a window if there is a display; 0 when it has not got there.
double megabytesAtTheTitle() {
    LocalServer server;
    const std::string game = Files::programFolder() + "game", url = server.url(),
                      data = Files::writableFolder();
    const pid_t process = fork();
    if (process < 0) return 0;
    if (process == 0) {
        execl(game.c_str(), "game", "--server", url.c_str(), "--data", data.c_str(), nullptr);
        _exit(1);
    }

    // The title screen asks for the configuration.
    for (int tenths = 0; tenths < 300 && server.httpRequests().empty(); ++tenths) usleep(100'000);
    sleep(3);
    const double megabytes = server.httpRequests().empty() ? 0 : anonymousMegabytesOf(process);
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
    return megabytes;
}

// The bound is for the game's own. To tell the graphics driver's share, it is started once more with SDL's
// own renderer, which needs none.
void memoryAtTheTitleScreen(benchmark::State& state) {
    GameData::loadAllConf();
    setenv("SDL_AUDIODRIVER", "dummy", false);
    if (!getenv("DISPLAY") && !getenv("WAYLAND_DISPLAY")) setenv("SDL_VIDEODRIVER", "offscreen", false);

    double megabytes = 0;
    for (auto _ : state) megabytes = megabytesAtTheTitle();

    setenv("SDL_RENDER_DRIVER", "software", true);
    setenv("SDL_FRAMEBUFFER_ACCELERATION", "0", true);
    const double withoutDriver = megabytesAtTheTitle();
    if (megabytes == 0 || withoutDriver == 0) return state.SkipWithError("the game has not shown its title");
    state.counters["MB"] = megabytes;
    state.counters["MB_without_driver"] = withoutDriver;
    reportRatio(state, withoutDriver / 30, 1);
}

// The evening

struct Peak {
    void note(double now, const std::string& place) {
        if (now > megabytes) *this = {now, place};
    }

    double megabytes = 0;
    std::string where;
};

struct Round {
    Peak fight, panel, town, rest;
};

// Seventeen fights, every panel, every town.
Round playRound(Veteran& veteran) {
    Round round;
    for (const u32 mission :
         {101, 104, 107, 201, 204, 207, 301, 304, 307, 401, 404, 407, 501, 504, 507, 30507, 90011}) {
        int frames = 0;
        veteran.fight(mission, [&](double) {
            if (++frames % 30 == 0)
                round.fight.note(veteran.heapMegabytes(), fmt::format("mission {}", mission));
        });
    }
    veteran.visitEveryPanel(
        [&](const Veteran::Page& page) { round.panel.note(veteran.heapMegabytes(), page.name); });
    for (u32 town = 1; town <= Veteran::towns; ++town) {
        veteran.travelTo(town);
        round.town.note(veteran.heapMegabytes(), fmt::format("town {}", town));
    }
    round.rest.note(veteran.heapMegabytes() - double(Texture::bytesInRenderer()) / (1 << 20),
                    "in the end, without the renderer's textures");
    return round;
}

// Three rounds. The ratio is the worse of two: the most that is ever held, against 100 MB; and what the last
// round holds more than the first, against 5 per cent.
void memoryOverThreeRounds(benchmark::State& state) {
    Veteran veteran;
    std::vector<Round> rounds;
    for (auto _ : state)
        while (rounds.size() < 3) rounds.push_back(playRound(veteran));

    double most = 0, growth = 0;
    for (const auto peak : {&Round::fight, &Round::panel, &Round::town, &Round::rest}) {
        for (const Round& round : rounds) {
            fmt::print("{:6.1f} MB", (round.*peak).megabytes);
            most = std::max(most, (round.*peak).megabytes);
        }
        fmt::print("  {}\n", (rounds.back().*peak).where);
        growth =
            std::max(growth, 100 * ((rounds.back().*peak).megabytes / (rounds.front().*peak).megabytes - 1));
    }
    state.counters["MB"] = most;
    state.counters["growth%"] = growth;
    reportRatio(state, std::max(most / 100, growth / 5), 1);
}

} // namespace

BENCHMARK(memoryAtTheTitleScreen)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
BENCHMARK(memoryOverThreeRounds)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
