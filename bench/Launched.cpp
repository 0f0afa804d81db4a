/*
 * Starts server and game in one process and brings the game to its title screen. The clock is
 * stopped and the tables are loaded before the server is built; only then is the game launched
 * with the server's address.
 */
#include "bench/Launched.h"

#include "ResourcesManager/GameData.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/http.h"
#include "engine/random.h"

#include <latch>
#include <thread>

static Server::Settings benchServerSettings() {
    Clock::stopAt(1'780'315'200); // a Monday in June, at noon
    if (!GameData::loadAllConf()) throw std::runtime_error("The tables cannot be loaded");
    return {.time = Clock::now(), .residents = true};
}

Launched::Launched() : server(benchServerSettings()) {
    Random::fixSeed(1);
    Device::setLaunchOption("server", server.url());
    {
        // The launch loads the tables anew, and meanwhile the server must not read them.
        std::latch held(1), loaded(1);
        // Occupies the server from inside an edit. `held` lets the launch begin once the server is
        // caught, and `loaded` releases it after the first two frames.
        const std::jthread holder([&] {
            server.edit([&](Server::World&) {
                held.count_down();
                loaded.wait();
            });
        });
        held.wait();
        Director::launch(createApplication(), Director::designSize());
        for (int frames = 0; frames < 2; ++frames) Director::frame(Director::frameInterval);
        loaded.count_down();
    }
    await("the title screen", [] { return find(Name{"btn_Screen"}) != nullptr; });
}

Launched::~Launched() {
    // Both are shut down while `server` still exists: members are destroyed after this body.
    Http::shutDown();
    Director::shutDown();
}

void Launched::await(const char* what, const std::function<bool()>& condition) {
    if (!waitUntil(condition, 60)) throw std::runtime_error(std::string("Waited in vain for ") + what);
}
