// The bases of panels. Once it has a priority, such a layer takes every touch that reaches it, anywhere on
// the screen: its own buttons stand at an earlier (lower) one.
#pragma once

#include "engine/layer.h"

// Priorities that many panels count from.
namespace Priority {
inline constexpr int topOverlay = -200;
inline constexpr int waiting = -150;
inline constexpr int itemTip = -129;
inline constexpr int messageBox = -128;
inline constexpr int routedPanel = -20;
} // namespace Priority

// What a keyboard presses, by its name. In layouts a style marks it; a fight's pads have names of their own.
namespace KeyNames {
inline constexpr auto goOn = "GoOn";         // all the keys below, and J: a story's page, a lesson's card
inline constexpr auto mainDeed = "MainDeed"; // Space and Return: the red button of a talk, a form, a question
inline constexpr auto wayOut = "WayOut";     // Escape: what closes, and begins, buys or confirms nothing
inline constexpr auto dismiss = "Dismiss";   // all three: an answer that only closes
} // namespace KeyNames

// Takes touches once it has a priority, and does nothing else.
class ThirdLayer : public Layer {
public:
    static ThirdLayer* create() { return new ThirdLayer; }

    void setPrority(int priority); // its touch priority; and switches its touches on
    int getPrority() const { return getTouchPriority(); }
};

// Also tells the tutorial when it comes and goes, ends its count-downs, and closes through the router if that
// opened it.
class TouchLayer : public ThirdLayer {
public:
    static TouchLayer* create() { return new TouchLayer; }

    void removeFromParent() override;
    bool onBackKey() override;

protected:
    void onEnter() override;
    void onExit() override;
};

// Darkens the whole screen behind itself, wherever it is moved.
class GrayLayer : public TouchLayer {
public:
    static constexpr int backdropTag = 301;

    GrayLayer();
    static GrayLayer* create() { return new GrayLayer; }
};
