// From starting the program to the first picture of its title screen.
#include "bench/Bounds.h"
#include "engine/audio.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/screen.h"
#include "engine/sprite.h"
#include "host/Driver.h"

#include <cstdlib>

namespace {

// The real program says how long the system takes to load it. The rest is done here, as its host does it,
// since a window tells nobody when it has been drawn. What the graphics driver needs to start is reported
// apart.
void LaunchToLoginScene(benchmark::State& state) {
    setenv("GAME", (Files::programFolder() + "game").c_str(), true);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    Device::setLaunchOption("server", "http://127.0.0.1:1"); // nobody's: the title does not wait for it

    bool arrived = true;
    double seconds = 0;
    for (auto _ : state) {
        seconds = secondsFor([&] { arrived &= std::system(R"(exec "$GAME" --help >/dev/null)") == 0; });
        state.counters["driver_ms"] =
            1000 * secondsFor([&] {
                arrived &= Screen::openOffscreen(Director::designSize());
                Texture* const dot = Texture::create(Image::filled(2, 2));
                Screen::capture(
                    Sprite::create(SpriteFrame::create(dot))); // it compiles its shaders for the first
            });
        seconds += secondsFor([&] {
            Audio::openDevice();
            Director::launch(createApplication(), Director::designSize());
            arrived &= Driver().waitUntil([] { return Driver::find(Driver::Name{"btn_Screen"}) != nullptr; });
            Driver().shot();
        });
        state.SetIterationTime(seconds);
    }
    Http::shutDown();
    Director::shutDown();
    Audio::closeDevice();
    Screen::close();

    if (!arrived) return state.SkipWithError("the game has not shown its title");
    reportRatio(state, seconds / 0.3, 1);
}

} // namespace

BENCHMARK(LaunchToLoginScene)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
