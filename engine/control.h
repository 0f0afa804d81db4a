// What buttons, menu items and edit boxes have in common: they are pressed, and then they call somebody.
#pragma once

#include "engine/node.h"
#include "engine/touches.h"

// Swallows what it claims. Disabled or hidden, itself or a parent, it lets touches pass; opacity does not
// matter. A drag activates nothing, or scrolling a list would press its buttons.
class Control : public Node {
public:
    static constexpr auto clickNote = "PLAY_CLICK_SOUND_NOTE";

    bool enabled = true;
    bool highlighted = false; // while it is pressed, or from code

    // Handlers get the control, in the order of adding. They may add handlers and replace them, their own
    // too.
    void addHandler(Callback<Node*> handler);
    void setHandler(Callback<Node*> handler); // in place of all others

    // What a finger does that goes down and up inside: if enabled, posts clickNote and calls the handlers.
    virtual void tap();

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;
    void touchEnded(const Touch& touch) override;
    void touchCancelled(const Touch& touch) override;
    bool acceptsInput() const override { return enabled; }

protected:
    Control();
    void onExit() override;

    void drawZoomed(Canvas& canvas); // the branch, a little larger; its place and its box stay as they are

    bool isPressed() const { return pressed && highlighted; }
    bool hasHandlers() const { return !handlers.empty(); }

private:
    bool isReachable() const;
    bool isUnder(const Touch& touch) const;
    void endPress();

    std::vector<std::pair<int, Callback<Node*>>> handlers; // numbered as they have come
    int lastHandler = 0;
    bool pressed = false;
    bool highlightedBefore = false;
};
