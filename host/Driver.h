// Plays the game without a window: moves its stopped clock frame by frame, looks at the running scene, and
// touches it as a finger would. `--drive` and the tests' Player are both this.
#pragma once

#include "engine/image.h"
#include "host/Fingers.h"

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

class Node;

class Driver {
public:
    static constexpr double defaultWait = 10;

    // A node, by its member name, by the whole of its text, or by a point within it.
    struct Name {
        std::string name;
    };
    struct Text {
        std::string text;
    };
    using What = std::variant<Name, Text, Point>;

    // Who took some input. It may be gone by the time that this is read.
    struct Taker {
        std::string kind, name;
        std::int32_t tag;
    };
    using Taken = std::optional<Taker>;

    // Time passes only here, in whole frames, and it waits for answers that are on their way (see Awaited).
    void step(double seconds);
    bool waitUntil(const std::function<bool()>& condition, double seconds = defaultWait);

    static std::vector<Node*> nodes(); // of the running scene, hidden ones too, in the order of drawing
    static bool matches(const Node* node, const What& what);
    // Of those that are shown, the one drawn last; or null.
    static Node* find(const What& what);
    static Node* find(const std::function<bool(const Node*)>& matches);
    static std::string kindOf(const Node* node); // the name of its class

    // Each takes some frames of no length, so what it has caused can be seen at once.
    Taken tap(Point place);
    Taken drag(Point from, Point to);
    Taken press(int finger, Point place); // goes down, or moves there; 0 is the one that taps and drags
    void release(int finger);
    Taken type(std::string_view text); // into the open edit box; a line feed is the Return key
    Taken back();
    void strike(SDL_Scancode key); // goes down and up, as in the window

    Image shot(); // the only time that anything is drawn

private:
    void awaitAnswers();

    Fingers fingers;
    KeyFingers keys;
    double waited = 0; // real seconds, since nothing was awaited
};
