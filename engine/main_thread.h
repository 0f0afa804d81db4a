// The one door from other threads into the game.
#pragma once

#include <functional>

// Any thread may post; the work is done early in the next frame, in order. It carries plain values:
// references are counted on the main thread only.
void postToMain(std::function<void()> work);

// Does what has been posted so far. The frame calls this.
void runPostedWork();

// Says that an answer from outside is on its way: a transfer, a request to a server. Whoever steps the clock
// by hand asks before each frame and lets real time pass first, so that no answer is outrun by its own
// time-out.
class Awaited {
public:
    // Counts while it lives, and only while `pending`, if given, says so. Made and asked on the main thread.
    // An answer that has come and only needs a frame to be taken in is pending no longer.
    explicit Awaited(std::function<bool()> pending = {});
    ~Awaited();
    Awaited(const Awaited&) = delete;

    static bool any();

    // A tap given by hand takes no time, so no answer can come within it. Meanwhile whoever takes answers in
    // leaves them lying, and what two taps do does not depend on how fast the other side is.
    static bool heldBack;

private:
    std::function<bool()> pending;
};
