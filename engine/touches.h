// Who gets a finger. Targeted nodes are asked first, by priority and then in the order of registering; those
// who claim the touch get the rest of it, and a claimer that swallows ends the search. Multi-touch layers get
// what was not swallowed.
#pragma once

#include "engine/geometry.h"

class Layer;
class Node;

// In world space.
struct Touch {
    static constexpr float dragDistance = 35;

    int finger = 0;
    Point start, previous, location;
    float farthest = 0; // from the start, so far

    bool isDrag() const { return farthest > dragDistance; } // then it activates nothing, wherever it ends
};

namespace Touches {

// For Node::registerForTouches(). Each takes the place of the node's earlier registration and counts from the
// next touch; what the node holds it keeps.
void addTargeted(Node* node, int priority, bool swallows);
void addMultiTouch(Layer* layer, int priority);
void remove(Node* node); // it hears no more of the touches that it holds

bool isAskedBefore(const Node* one, const Node* other); // also when the other is not asked at all

// Off, a second finger does not count.
void setMultiTouch(bool on);
bool isMultiTouch();

// For the host. begin() answers who took the touch: the claimer that swallowed it, else the last one, or
// null.
Node* begin(int finger, Point location);

// The same for a hand, which often taps twice, while the first tap changes what lies under it. On the spot of
// its last tap, and within 0.5 s of that, a touch counts only if what the first one met still lies there in
// front, or something that takes each press. After 0.25 s something harmless that says the same may take the
// place of what has gone: whoever claims gift after gift, or closes window after window, taps on. `notBefore`
// is the earliest time (by Clock::elapsed()) at which it can have begun: after a slow frame both taps arrive
// together.
Node* beginByHand(int finger, Point location, double notBefore);

void move(int finger, Point location);
void end(int finger, Point location);
void cancel(int finger);
void cancelAll();

// Offers the back key to the layers that are shown, from the topmost down; answers the one that took it.
Layer* pressBack();

} // namespace Touches
