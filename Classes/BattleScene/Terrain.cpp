/*
 * Works out how far a moving rectangle may go among traps, obstacles and ground. A walker comes in
 * through checkDirection, which asks isInterSect about the whole move and, if something solid was
 * met, about each axis alone. isInterSect asks the traps first and then the obstacles in list
 * order, and Blocked::by turns what was met into coordinates. Missiles skip the traps and get
 * their overlap with an obstacle instead.
 */
#include "BattleScene/Terrain.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/TrapSprite.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/ResourcesManager.h"

// Rectangles that touch count as meeting, so whoever is stopped keeps a gap. Far to the right a float is
// coarse, and there it must be wider.
static constexpr Point obstacleGap{0.01f, 0.0001f};

// A solid from x 100 to 150 stops a move to the right at 99.99 and one to the left at 150.01. An
// axis without movement gets a value too, which means nothing unless `sides` names that axis.
Blocked Blocked::by(const Rect& solid, Point move) {
    return {.edge = {move.x > 0 ? solid.x - obstacleGap.x : solid.right() + obstacleGap.x,
                     move.y > 0 ? solid.y - obstacleGap.y : solid.top() + obstacleGap.y}};
}

MapObstacle::MapObstacle(Rect rect, kObstacleDirection blocks) : blocks(blocks) {
    position = rect.origin();
    setContentSize(rect.size());
}

MapObstacle* MapObstacle::create(const Obstacle_t& record) {
    MapObstacle* const obstacle =
        create({record.pos.x, record.pos.y, record.width, record.height}, Blocked::none);
    if (record.resID)
        place(obstacle, ResourcesManager::createUISpriteWithID(record.resID), {}, Anchor::bottomLeft);
    return obstacle;
}

Terrain::Terrain(Node& world, const MissionConf_t& mission, float mapLength, const TrapContainer& traps)
    : traps(traps) {
    for (const Obstacle_t& record : mission.obstacles)
        obstacles.emplace_back(world.addChild(MapObstacle::create(record), BattleMapUnits::trapZ));
    // With a map of 2000 and a screen of 960 the ground runs from -2880 to 4880, well past both
    // ends.
    const float beyond = 3 * Global::_screen_width;
    obstacles.emplace_back(
        MapObstacle::create({-beyond, 0, mapLength + 2 * beyond, mission.horizonHeight}, Blocked::below));
}

// The first that is in the way decides.
std::optional<Blocked> Terrain::isInterSect(const Rect& rect, Point move) const {
    if (const auto byTrap = traps.isInterSect(rect, move)) return byTrap;

    const Rect moved{rect.x + move.x, rect.y + move.y, rect.width, rect.height};
    for (const MapObstacle* obstacle : obstacles) {
        const Rect solid = obstacle->getCollideRect();
        if (!solid.intersects(moved)) continue;
        if (obstacle->blocks == Blocked::none) return Blocked::by(solid, move);

        // A one-way obstacle has one face, whichever way it is met.
        const Point onto{obstacle->blocks == Blocked::right ? 1.f : -1.f,
                         obstacle->blocks == Blocked::above ? 1.f : -1.f};
        // `onto` stands for a move against the face, so the ground answers with its top plus the
        // gap even when the real move was sideways.
        return Blocked{obstacle->blocks, Blocked::by(solid, onto).edge};
    }
    return {};
}

Blocked Terrain::checkDirection(const Rect& rect, Point move) const {
    constexpr float still = 1e-6f;
    const bool sideways = std::abs(move.x) >= still, upOrDown = std::abs(move.y) >= still;
    if (!sideways && !upOrDown) return {};

    const auto met = isInterSect(rect, move);
    if (!met || met->sides != Blocked::none) return met.value_or(Blocked{});

    // Something solid: each axis is tried alone. Who meets only its corner slides down its side.
    const u32 side = move.x > 0 ? Blocked::right : Blocked::left;
    const u32 end = move.y > 0 ? Blocked::above : Blocked::below;
    // If the vertical part alone is free, the sideways part is to blame and y stays open. When
    // each part alone is stopped, both sides are set and each axis takes its own edge.
    const auto vertical = upOrDown ? isInterSect(rect, {0, move.y}) : std::nullopt;
    if (!vertical) return {side, met->edge};

    const auto horizontal = sideways ? isInterSect(rect, {move.x, 0}) : std::nullopt;
    if (!horizontal) return {end, vertical->edge};
    return {side | end, {horizontal->edge.x, vertical->edge.y}};
}

std::optional<Rect> Terrain::isThrowSpriteCollideObstacle(const Rect& missile) const {
    for (const MapObstacle* obstacle : obstacles) {
        const Rect solid = obstacle->getCollideRect();
        if (solid.intersects(missile)) return solid.intersection(missile);
    }
    return {};
}
