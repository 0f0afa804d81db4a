// Fingers that stay down, and the keys that stand in for them.
#pragma once

#include "engine/geometry.h"

#include <SDL_scancode.h>

#include <map>
#include <vector>

class Node;

class Fingers {
public:
    // Goes down, and answers who took the touch; if it is down already it moves there.
    Node* press(int finger, Point place);
    void release(int finger);

private:
    std::map<int, Point> down;
};

// The game knows no keys: while one is down, a finger rests on the button that the key stands for. A key
// whose button is not shown does nothing, but for Escape, which is then the back key.
class KeyFingers {
public:
    const Node* press(SDL_Scancode key); // answers who took it
    void release(SDL_Scancode key);
    void walkOn(); // each frame: a held direction counts as soon as no story covers its arrow

private:
    struct Held {
        SDL_Scancode key;
        int finger;
        Point place;
    };

    Fingers fingers;
    std::vector<Held> held;            // the latest first
    std::vector<SDL_Scancode> waiting; // directions that were pressed too early
};

void nameKeys(); // for Device::keyOf(), as they stand on this keyboard

// What a hand on a desktop tries, and a phone has no word for.
void openNextEditBox();                     // Tab: the next in the form, or the first
void turnWheel(Point place, float notches); // scrolls the topmost upright list there; upwards is positive
