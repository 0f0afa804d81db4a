/*
 * Launches the missiles of a blow and flies them. throwObject hangs a ThrowEngine on the thrower,
 * which fills in a Launch for each missile and hands it to the world. From then on updatePos moves
 * the missile a frame at a time to where nextPlace says, until its row's end condition or a lost
 * owner removes it. explode swaps the flight for a blast, and getAttackRect then measures that
 * blast.
 */
#include "BattleScene/ThrowSprite.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/BattleUnitSprite.h"
#include "BattleScene/HitEffects.h"
#include "BattleScene/Missiles.h"
#include "ResourcesManager/FrameAnimation.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ResourcesManager.h"
#include "ResourcesManager/ThrowAttackConfig.h"
#include "engine/actions.h"
#include "engine/timers.h"

#include <cmath>
#include <numbers>

ThrowSprite* ThrowSprite::create(u16 throwId, const Launch& launch) {
    const ThrowAttackConfig_t* const row = GameData::getThrowAttackConf(throwId);
    const ThrowResource_t* const look = row ? ResourcesManager::getThrowConf(row->resID) : nullptr;
    return look ? new ThrowSprite(*row, *look, launch) : nullptr;
}

// `start` calls mirrored, which reads `launch`, so `launch` must stay declared before it.
// `lastPlace` begins at `start`, or the first frame would count as a leap from the origin.
ThrowSprite::ThrowSprite(const ThrowAttackConfig_t& row, const ThrowResource_t& look, const Launch& launch)
    : row(row), look(look), launch(launch), body(addChild(Sprite::create())),
      start(launch.from + mirrored(row.throwStart)), lastPlace(start) {
    position = start;
    body->setScale(look.fScale);
    body->flipX = launch.flipped;
    if (look.moveAction)
        body->runAction(Act::forever(ResourcesManager::createThrowAnimate(*look.moveAction)));
    if (look.attackAction) explosion = ResourcesManager::createThrowAnimation(*look.attackAction);

    if (row.attackType == MissileEnd::timeUp) schedule(this, &ThrowSprite::timeIsUp, after(row.attackValue));
    if (row.throwType == ThrowAttackConfig_t::bezier) startCurve();
    if (row.throwType == ThrowAttackConfig_t::speed) {
        speed = mirrored({row.motion[0], row.motion[1]});
        acceleration = mirrored({row.motion[2], row.motion[3]});
    }
}

// The curve ends at the same point for whoever throws. Its time comes from the horizontal distance
// alone: from x 900 at 300 points a second it takes 600 / 300 = 2 seconds. A speed of zero or less
// gives no flight time instead of a division by zero.
void ThrowSprite::startCurve() {
    constexpr Point landing{300, 160};
    const float pointsASecond = row.motion[0], height = row.motion[1];
    const float seconds = pointsASecond > 0 ? std::abs(landing.x - start.x) / pointsASecond : 0;
    runAction(Act::curveTo(seconds, start, {(start.x + landing.x) / 2, height}, landing));
}

std::optional<Point> ThrowSprite::nextPlace() {
    // Speed is in points a frame and grows before the step: speed 10 with acceleration 2 moves 12,
    // then 14.
    if (row.throwType == ThrowAttackConfig_t::speed) return position + (speed += acceleration);
    if (row.throwType != ThrowAttackConfig_t::follow) return position; // where its curve has brought it

    const BattleUnitSprite* const owner = launch.owner;
    if (!owner || !owner->isAlive()) return {};
    const Point beside{owner->isFlipX() ? -row.throwStart.x : row.throwStart.x, row.throwStart.y};
    const Point way = owner->position + beside - position;
    // Each axis is limited on its own: a way of (50, -3) with limits of 8 becomes a step of (8,
    // -3). std::clamp needs its lower bound below the upper, hence the absolute values.
    const Point longest{std::abs(row.motion[0]), std::abs(row.motion[1])};
    return position +
           Point{std::clamp(way.x, -longest.x, longest.x), std::clamp(way.y, -longest.y, longest.y)};
}

void ThrowSprite::updatePos() {
    const std::optional<Point> next = nextPlace();
    if (!next) return removeFromParent();

    position = *next;
    // Taken from the last place and not from `speed`, so that it also holds for a missile that its
    // curve action has moved.
    lastMove = position - std::exchange(lastPlace, position);
    if (lastMove != Point{}) {
        // The angle is clockwise from upright: a flight to the right gives 90, less 90 is no turn
        // at all. A mirrored one to the left gives -90 + 90, again 0.
        const float fromUpright = std::atan2(lastMove.x, lastMove.y) * 180 / std::numbers::pi_v<float>;
        body->rotation = fromUpright + (launch.flipped ? 90 : -90);
    }
    if (row.attackType == MissileEnd::range && (position - start).length() >= row.attackValue)
        removeFromParent();
}

void ThrowSprite::explode(Point point) {
    exploded = true;
    // Without this a curve still under way would carry the blast along.
    stopAllActions();
    position = point + look.explodeStart;
    body->stopAllActions();
    body->runAction(
        Act::sequence({Act::animate(explosion), Act::call(this, &ThrowSprite::removeFromParent)}));
}

// The offset is mirrored but the rectangle stays centred on it: at (100, 50) with offset (20, 0)
// and size 40 by 10 the corner is (100, 45), or (60, 45) when flipped.
Rect ThrowSprite::getAttackRect() const {
    const Size size = exploded ? look.explodeSize : look.contentSize;
    const Point corner = position + mirrored(look.collideStart) - size.centre();
    return {corner.x, corner.y, size.width, size.height};
}

bool ThrowSprite::mayHit(BattleUnitSprite& unit) {
    constexpr double rounding = 1e-6; // thirty sixtieths are half a second, whenever the fight began
    const double now = unit.getWorld().getSeconds();
    // Hits that are old enough are forgotten first, so any left for this unit is too recent. With
    // an interval of 0.5 a hit at 10.0 refuses 10.4 and allows 10.5.
    std::erase_if(hits, [&](const Hit& hit) { return now - hit.time + rounding >= row.attackInterval; });
    if (std::ranges::any_of(hits, [&](const Hit& hit) { return hit.victim == &unit; })) return false;

    hits.push_back({&unit, now});
    return true;
}

void ThrowSprite::setAttacRectVisible(bool shown) {
    for (Node* child : getChildren())
        if (child != body) child->removeFromParent();
    if (shown) HitEffects::addDebugRect(*this, getAttackRect(), position, {64, 64, 64});
}

// The launcher

void ThrowEngine::throwObject(BattleUnitSprite& thrower) {
    // The current attack is read without a check, so the thrower must be in the middle of one.
    const AttackInfo_t& blow = *thrower.getCurrentAttack();
    if (blow.throwIds.empty()) return;

    ThrowEngine* const engine = thrower.addChild(new ThrowEngine(thrower));
    if (blow.throwMode == AttackInfo_t::throwSequence) {
        // The first missile leaves at once and the timer throws the rest: three ids take two
        // ticks.
        schedule(
            engine, &ThrowEngine::engineThrowObject, every(blow.throwInterval * FrameAnimation::frameTime));
        return engine->engineThrowObject();
    }
    while (engine->next < blow.throwIds.size()) engine->engineThrowObject();
}

ThrowEngine::ThrowEngine(BattleUnitSprite& thrower)
    : thrower(thrower), first{*thrower.getCurrentAttack(),
                              thrower.getAttackSkill(),
                              thrower.getUnitConf(),
                              &thrower,
                              thrower.position,
                              thrower.isFlipX()} {}

void ThrowEngine::engineThrowObject() {
    const u16 id = u16(first.blow.throwIds[next++]);
    if (const ThrowAttackConfig_t* const row = GameData::getThrowAttackConf(id)) {
        ThrowSprite::Launch launch = first;
        // A later missile of a sequence starts where the thrower has got to, unless its row pins
        // it to the place of the blow.
        if (row->fixPoi != 1) launch.from = thrower.position;
        if (row->fixDirection != 1) launch.flipped = thrower.isFlipX();
        thrower.getWorld().missiles().addThrowSprite(id, launch);
    }
    // An id without a row is skipped but still counted, so the engine ends all the same.
    if (next == first.blow.throwIds.size()) removeFromParent();
}
