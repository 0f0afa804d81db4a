// A player's figure in the town, with the name above it. Its position is that of its feet, and it walks in
// straight lines.
#pragma once

#include "engine/node.h"

class Sprite;
struct UnitResource_t;

class CmtHero : public Node {
public:
    // Null for a unit that has no figure. The player's own name is green.
    static CmtHero* create(unsigned unitId, const std::string& name, Point position, bool isSelf);

    void runing(Point to);
    void playstand(); // where it is
    bool isRunning() const { return running; }

private:
    CmtHero(const UnitResource_t& unit, Sprite* body, const std::string& name, bool isSelf);

    void updateHero(float seconds);
    void play(int animation);

    const unsigned unitId;
    Sprite* const body;
    Point goal;
    bool running = false;
};
