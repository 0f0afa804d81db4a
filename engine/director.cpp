#include "engine/director.h"

#include "engine/action.h"
#include "engine/clock.h"
#include "engine/layer.h"
#include "engine/main_thread.h"
#include "engine/settings.h"
#include "engine/timers.h"

#include <atomic>
#include <chrono>
#include <thread>

using Time = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

namespace {

constexpr Size baseSize{960, 640};

struct State {
    Application* application = nullptr;
    Size designSize = baseSize;
    Ref<Scene> running, wanted;
    std::function<void(Scene*)> present;
    std::vector<std::function<void()>> afterFrame;
    Time::time_point lastFrame;
    bool paused = false, inBackground = false;
    std::atomic<bool> ended = false;
};

State& state() {
    static auto& one = *new State;
    return one;
}

void letSceneGo() {
    if (Scene* const old = state().running) {
        old->leaveStage();
        old->cleanUp();
    }
    state().running = nullptr;
}

void switchScene() {
    if (state().wanted == state().running) state().wanted = nullptr;
    if (!state().wanted) return;
    letSceneGo(); // while it leaves, nextScene() is still the new one
    state().running = std::exchange(state().wanted, nullptr);
    if (state().running) state().running->enterStage();
}

void tell(void (Application::*news)()) {
    if (state().application) contained([&] { (state().application->*news)(); });
}

} // namespace

Size Director::designSize() { return state().designSize; }

void Director::replaceScene(Scene* scene) { state().wanted = scene; }
Scene* Director::runningScene() { return state().running; }
Scene* Director::nextScene() { return state().wanted ? state().wanted : state().running; }

void Director::pause() { state().paused = true; }
void Director::resume() { state().paused = false; }
bool Director::isPaused() { return state().paused; }

void Director::afterFrame(std::function<void()> work) { state().afterFrame.push_back(std::move(work)); }
void Director::end() { state().ended = true; }
bool Director::hasEnded() { return state().ended; }

void Director::launch(Application* application, Size screen) {
    const bool wider = screen.width * baseSize.height > screen.height * baseSize.width;
    state().designSize = wider ? Size{screen.width * baseSize.height / screen.height, baseSize.height}
                               : Size{baseSize.width, screen.height * baseSize.width / screen.width};
    state().application = application;
    state().paused = state().inBackground = state().ended = false; // however it was left before
    tell(&Application::launched);
}

void Director::setPresenter(std::function<void(Scene*)> present) { state().present = std::move(present); }

void Director::frame(double seconds, const std::function<void()>& input) {
    Clock::advance(seconds);
    const bool wasStill = isPaused() || isInBackground(); // then the time step lies in the pause
    Action::beginFrame();
    Timers::beginFrame();

    if (input) input();
    if (isInBackground()) return;
    runPostedWork();
    if (!wasStill && !isPaused()) {
        Action::runAll(seconds * timeScale);
        Timers::runUpdates(seconds * timeScale);
        Timers::runIntervals(seconds * timeScale);
    }
    switchScene();
    if (state().present) contained([] { state().present(state().running); });
    endFrame();
    Settings::writeFlushed(seconds);
    for (const auto& work : std::exchange(state().afterFrame, {})) contained(work);
}

void Director::run(const std::function<void()>& input) {
    skipElapsedTime();
    for (auto due = Time::now(); !hasEnded();) {
        const auto now = Time::now();
        frame(Seconds(now - std::exchange(state().lastFrame, now)).count(), input);
        const Seconds interval(isInBackground() ? 0.1 : frameInterval);
        due = std::max(due + std::chrono::duration_cast<Time::duration>(interval), Time::now());
        std::this_thread::sleep_until(due);
    }
}

void Director::skipElapsedTime() { state().lastFrame = Time::now(); }

void Director::enterBackground() {
    if (std::exchange(state().inBackground, true)) return;
    Touches::cancelAll();
    tell(&Application::enteredBackground);
    Settings::write();
}

void Director::enterForeground() {
    if (!std::exchange(state().inBackground, false)) return;
    tell(&Application::enteredForeground);
    skipElapsedTime();
}

bool Director::isInBackground() { return state().inBackground; }

void Director::shutDown() {
    Touches::cancelAll();
    runPostedWork(); // or it would wait for the next launch: in the background no frame does it
    letSceneGo();
    state().wanted = nullptr;
    Action::beginFrame();
    Timers::beginFrame();
    endFrame();
    Settings::write();
    leaveMainThread();
}
