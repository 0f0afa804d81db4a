// The game as a veteran plays it, who leads a guild and lives in a town that is as full as a town can be.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "bench/Launched.h"

// Sounds are mixed, and every frame is handed to a real renderer; but its screen is one pixel large, so that
// a machine without a graphics card does not spend its time filling them.
struct OnePixelDevice {
    OnePixelDevice();
    ~OnePixelDevice();

    double ownMegabytes; // of the heap, before anything of the game
};

class Veteran : OnePixelDevice, public Launched {
public:
    static constexpr u32 towns = 5;

    Veteran(); // throws, as all else does, when the game does not get where it should

    // Gives the input in a frame, and goes on to the first frame that shows all that the server has answered.
    // Answers the seconds for which that kept the main thread busy.
    double act(const std::function<void()>& input);

    void travelTo(u32 town); // the residents come along

    // Opens each panel that the router knows, and then each of its tabs; `seen` is called while that is
    // shown.
    struct Page {
        kUIMenuTag tag;
        std::string name;
        double seconds; // that it took to open
    };
    void visitEveryPanel(const std::function<void(const Page&)>& seen);
    double open(kUIMenuTag tag); // as act()
    void closePanel();

    // From the town and back to it, on auto-fight, with a follower and a friend. After each frame it tells
    // how long that has kept the main thread busy.
    void fight(u32 mission, const std::function<void(double seconds)>& afterFrame);
    void waitForTheFight(); // until its first frame has been drawn
    void leaveTheFight();

    double heapMegabytes(); // with the textures, which this renderer keeps there, and with the server

private:
    void logIn();
    void waitForTheTown();

    u32 userId = 0;
};
