// What a blow may throw. Its row in throw_attack_config.xml says how it flies and how it ends, the one in
// throw_resource_config.xml how it looks.
#pragma once

#include "BattleScene/UnitKinds.h"
#include "ResourcesManager/ThrowAttackConfig.h"
#include "ResourcesManager/ThrowResource.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "engine/sprite.h"

class BattleUnitSprite;

// A row's `attackType`.
namespace MissileEnd {
enum : i32 {
    explodes = 1, // at its first hit
    firstHit = 2,
    range = 3,  // after `attackValue` points, through all in its way
    never = 4,  // but far off the screen, as the first two
    timeUp = 5, // after `attackValue` seconds
};
}

class ThrowSprite : public Node {
public:
    // A missile needs nothing of its thrower once it is under way, unless it follows him.
    struct Launch {
        const AttackInfo_t& blow;
        SkillCode skill;
        UnitBaseConf thrower;
        Weak<BattleUnitSprite> owner;
        Point from;
        bool flipped = false; // to the left
    };

    // Null when the tables lack its row or its look.
    static ThrowSprite* create(u16 throwId, const Launch& launch);

    const ThrowAttackConfig_t& row;
    const ThrowResource_t& look;
    const Launch launch;

    void updatePos(); // one frame of flight; it may remove itself
    void explode(Point point);
    bool isFlying() const { return getParent() && !exploded; }

    Rect getAttackRect() const; // once it has exploded, that of its blast
    Point getDragSpeed() const { return lastMove; }
    bool mayHit(BattleUnitSprite& unit); // not again too soon; a yes counts as a hit
    void setAttacRectVisible(bool shown);

private:
    ThrowSprite(const ThrowAttackConfig_t& row, const ThrowResource_t& look, const Launch& launch);

    Point mirrored(Point point) const { return {launch.flipped ? -point.x : point.x, point.y}; }
    void startCurve();
    std::optional<Point> nextPlace(); // nothing when there is nobody left to follow
    void timeIsUp() { removeFromParent(); }

    Sprite* const body;
    Animation explosion;
    const Point start;
    Point speed, acceleration;
    Point lastPlace, lastMove;
    bool exploded = false;

    struct Hit {
        Weak<BattleUnitSprite> victim;
        double time;
    };
    std::vector<Hit> hits;
};

// Launches the missiles of one blow, at once or one after the other. It is a child of the thrower: what he
// has not thrown when he is taken from the map is never thrown.
class ThrowEngine : public Node {
public:
    static void throwObject(BattleUnitSprite& thrower); // those of his current blow, if it has any

private:
    explicit ThrowEngine(BattleUnitSprite& thrower);

    void engineThrowObject();

    BattleUnitSprite& thrower;
    const ThrowSprite::Launch first; // as he stood when the blow hit
    std::size_t next = 0;
};
