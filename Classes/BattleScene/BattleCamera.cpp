#include "BattleScene/BattleCamera.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/BattleUnitSprite.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "Utility/CCShark.h"
#include "engine/actions.h"

static constexpr u32 mapShakeTag = 101;

BattleCamera::BattleCamera(BattleMapUnits& world, float mapLength) : world(world), mapLength(mapLength) {
    resetClipStageBothSide(world.mission.stages.front());
    leftEdge = stageBegin;
}

void BattleCamera::resetClipStageBothSide(const MissionStage_t& stage) {
    stageBegin = std::max(stage.clipScreenX - stage.clipScreenLen, 0.0f);
    rightEdge = std::min(stage.clipScreenX + stage.clipScreenLen, mapLength);
    // On a screen wider than the stage there is more to see of the ones before.
    stageBegin = std::max(std::min(stageBegin, rightEdge - Global::_screen_width), 0.0f);
    rightEdge = std::max(rightEdge, Global::_screen_width);
}

void BattleCamera::travelTo(const MissionStage_t& next) {
    resetClipStageBothSide(next);
    entered = false;
    travelling = true;
}

bool BattleCamera::isWithinStage(const Rect& body) const {
    return entered && body.x >= leftEdge && body.right() <= rightEdge;
}

float BattleCamera::limitKnockBack(float from, float to) const {
    constexpr float underThePads = 330;
    return std::clamp(to, std::min(from, leftEdge + underThePads), std::max(from, rightEdge - underThePads));
}

void BattleCamera::heroAndLandbgUndate(BattleUnitSprite& hero) {
    if (travelling) travel(hero);
    else follow(hero);
    if (!world.getActionByTag(mapShakeTag)) followUpwards(hero);

    // The left edge comes up behind the view and never overtakes it, or a step back would make the picture
    // jump.
    entered |= hero.getCenterPosition().x >= stageBegin;
    if (entered) leftEdge = std::clamp(-world.position.x, leftEdge, std::max(stageBegin, leftEdge));
}

// Until the hero, who may have stood at the old stage's very end, is in the middle again.
void BattleCamera::travel(BattleUnitSprite& hero) {
    const float screen = Global::_screen_width;
    if (hero.getScreenPosition().x <= screen / 2 || world.position.x <= screen - rightEdge) {
        travelling = false;
        return;
    }
    world.position.x = std::max(world.position.x - 2 * hero.getResource().moveSpeed, screen - rightEdge);
}

// Between two lines on the screen he walks, and the view stands. In a duel they are far apart, so that he can
// back away from his opponent without losing sight of him.
void BattleCamera::follow(BattleUnitSprite& hero) {
    const bool isDuel = world.battleType == BattleType::arena ||
                        world.battleType == BattleType::friendChallenge ||
                        world.battleType == BattleType::interception;
    const float leftLine = isDuel ? 160 : Global::_role_running_left_clip_pos_x;
    const float rightLine = Global::_role_running_right_clip_pos_x;

    float& x = hero.position.x;
    float view = std::clamp(-world.position.x, x - rightLine, x - leftLine);
    view = std::max(std::min(view, rightEdge - Global::_screen_width), leftEdge);
    world.position.x = -view;
    x = std::clamp(x, view + Global::_role_left_clip_pos_x, view + Global::_role_right_clip_pos_x);
}

// The view rises by two thirds of what the hero stands on.
static float liftAt(float feet, const MissionConf_t& mission) {
    return (feet - mission.horizonHeight) * 2 / 3;
}

float BattleCamera::highestLift(const MissionConf_t& mission) {
    float highest = 0;
    for (const Obstacle_t& obstacle : mission.obstacles)
        highest = std::max(highest, liftAt(obstacle.pos.y + obstacle.height, mission));
    return highest;
}

// In a second. A jump alone does not move it.
void BattleCamera::followUpwards(const BattleUnitSprite& hero) {
    const float wanted = liftAt(hero.getUnitRect().y, world.mission);
    if (hero.isOnGround() && std::abs(wantedLift - wanted) > 1) {
        wantedLift = wanted;
        liftStep = (wantedLift - lift) / 60;
    }
    lift += liftStep;
    world.position.y = -lift;
    if (std::abs(wantedLift - lift) < 1) liftStep = 0;
}

void BattleCamera::mapShark() { world.runAction(CCShark::create(0.5, 10, 2, false), mapShakeTag); }

void BattleCamera::pulseAround(float screenX) {
    Node* const root = world.getParent();
    if (!root || root->hasActions()) return;

    constexpr float swell = 0.01f, beat = 0.05f;
    const Point shift{-swell * screenX, 0};
    root->runAction(
        Act::repeat(Act::sequence({Act::together({Act::scaleTo(beat, 1 + swell), Act::moveBy(beat, shift)}),
                                   Act::together({Act::scaleTo(beat, 1), Act::moveBy(beat, -shift)})}),
                    3));
}
