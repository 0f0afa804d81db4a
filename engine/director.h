// The frame, and the scene that it shows. One frame is, always in this order:
//
//     1 input   2 posted work   3 actions   4 updates   5 timers   6 scene switch   7 drawing   8 destruction
#pragma once

#include "engine/geometry.h"

#include <functional>

class Scene;

// The game, as the 2D layer sees it. All three calls come between frames.
class Application {
public:
    virtual ~Application() = default;
    virtual void launched() = 0;
    virtual void enteredBackground() {}
    virtual void enteredForeground() {}
};

// The game defines this, and the host calls it.
Application* createApplication();

namespace Director {

// 960 × 640, widened to the shape that the screen had at launch. All of it is visible.
Size designSize();

// The running scene changes at step 6; until then the caller may go on building the new one. The last call
// counts.
void replaceScene(Scene* scene);
Scene* runningScene();
Scene* nextScene(); // the one that will run after this frame: asked for, or running already

// While paused, steps 3 to 5 are left out.
void pause();
void resume();
bool isPaused();

inline double frameInterval = 1.0 / 60;
inline float timeScale = 1; // stretches the time of steps 3 to 5

// Whether the host has to keep the game in the background while another window has the keys.
inline std::function<bool()> needsKeys;

// Whether it may go on where nobody sees it; unless set, it may not.
inline std::function<bool()> goesOnUnseen;

void afterFrame(std::function<void()> work); // once, after step 8
void end();                                  // the program, after this frame; from any thread
bool hasEnded();

// For hosts and tests

void launch(Application* application, Size screenPixels);
void setPresenter(std::function<void(Scene*)> present); // step 7; without one nothing is drawn

// One frame with this time step, by which it also moves a stopped clock. `input` hands over what has come in.
void frame(double seconds, const std::function<void()>& input = {});

// Frames by the machine's clock, one for each interval and never more to catch up, until the end.
void run(const std::function<void()>& input);
void skipElapsedTime(); // run()'s next time step counts from now

// In the background there are no frames, and held touches are cancelled.
void enterBackground();
void enterForeground();
bool isInBackground();

// Lets the scene go and writes the settings. The next launch may come on another thread.
void shutDown();

} // namespace Director
