// What stops a move on the battle map: the ground, the mission's obstacles, and the traps that block.
#pragma once

#include "Utility/byte_array.h"
#include "engine/node.h"

#include <optional>

struct MissionConf_t;
struct Obstacle_t;
class TrapContainer;

// The sides on which a move was stopped, and how far it may go on each axis that was.
struct Blocked {
    enum Side : u32 { none = 0, above = 0x1, below = 0x10, left = 0x100, right = 0x1000 };

    u32 sides = none;
    Point edge;

    static Blocked by(const Rect& solid, Point move); // no side yet: just short of where the move meets it
    bool horizontally() const { return sides & (left | right); }
    bool vertically() const { return sides & (above | below); }
};
using kObstacleDirection = Blocked::Side; // the one move that an obstacle stops; `none` is solid all round

class MapObstacle : public Node {
public:
    static MapObstacle* create(Rect rect, kObstacleDirection blocks) { return new MapObstacle(rect, blocks); }
    static MapObstacle* create(const Obstacle_t& record);

    Rect getCollideRect() const { return getBoundingBox(); }

    const kObstacleDirection blocks;

private:
    MapObstacle(Rect rect, kObstacleDirection blocks);
};

class Terrain {
public:
    Terrain(Node& world, const MissionConf_t& mission, float mapLength, const TrapContainer& traps);

    Blocked checkDirection(const Rect& rect, Point move) const;
    std::optional<Rect> isThrowSpriteCollideObstacle(const Rect& missile) const; // where they meet

private:
    std::optional<Blocked> isInterSect(const Rect& rect, Point move) const;

    const TrapContainer& traps;
    std::vector<Ref<MapObstacle>> obstacles; // the ground last: who walks on it meets it in every frame
};
