// The game's window, and what the player does in it: mouse and touches become fingers, keys go to the open
// edit box or become fingers too.
#pragma once

#include "engine/geometry.h"
#include "host/Fingers.h"

#include <SDL.h>

#include <map>
#include <string>

class Window {
public:
    Window(const std::string& title, Size size, bool fullScreen); // throws when there can be none
    ~Window();
    Window(const Window&) = delete;

    Size sizeAtLaunch() const { return launchSize; }
    void forwardInput(); // what has come since the last frame, up to the end of a tap

private:
    void handle(const SDL_Event& event);
    void handleWindow(const SDL_WindowEvent& event);
    void handleTouch(const SDL_TouchFingerEvent& event);
    void handleKey(const SDL_KeyboardEvent& event);
    void returnToGame();
    void forwardMoves();
    void followEditBox();

    Size launchSize;
    std::map<SDL_FingerID, int> fingers;
    int lastFinger = 0;
    double allSeenAt = 0; // all input until then, by Clock::elapsed(), has been forwarded
    KeyFingers keys;
    bool areKeysElsewhere = false; // in another window
    bool isOutOfSight = false;     // minimised, or on another desktop
    bool wasFightAlone = false;

    // A mouse reports many times a frame, and lists take their speed from the last move: only the latest
    // counts.
    std::map<int, Point> moves;
};
