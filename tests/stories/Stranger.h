// Somebody who has never seen the game. He taps what he has tapped least, or what leads there; now and then
// he drags, types, taps anywhere, or presses the back key. The same seed and the same game give the same
// moves.
#pragma once

#include "engine/random.h"
#include "host/Driver.h"

#include <map>
#include <set>

class Stranger {
public:
    explicit Stranger(std::uint32_t seed) : dice(seed) {}

    // One move. Each answers what he has done, in words.
    std::string roam();
    std::string headHome(); // by taps alone, and first on what looks like a way out

    void forgetWayHome() { tapsOnWayHome.clear(); }

    static bool isCovered(int touchPriority); // whether some panel takes every touch before that

private:
    // A row's button is one of a `kind` with those of the other rows.
    struct Button {
        std::string identity, kind;
        const Node* node;
        Point place;
        const Node* hidingList; // if it is scrolled away
    };

    static std::vector<Button> buttonsInReach();
    float staleness(const Button& button);
    void learnWhereLastTapLed(const std::vector<Button>& buttons);

    std::string tap(const Button& button);
    std::string tapAnywhere();
    void scrollTo(const Button& button);
    std::string stroll();
    std::string drag();
    std::string type();
    Point anywhere();

    Driver hands;
    Dice dice;
    std::map<std::string, int> taps, tapsOnWayHome; // by identity, and by kind
    std::map<std::string, float> stalenessBehind;   // of the freshest button that a tap has brought up
    std::string lastTapped;
    std::set<std::string> seenBefore;
    std::optional<Point> typedAt; // in his last move: he will try the button beside that
    bool strollsRight = true;
};
