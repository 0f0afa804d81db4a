/*
 * Builds a figure from its unit's resources and walks it to a goal at a fixed speed. runing sets
 * the goal, updateHero makes one step a frame, and on arrival it calls playstand. The running flag
 * ties them together: an animation is started only when the flag changes, so a new goal on the way
 * turns the figure without restarting its run.
 */
#include "Community/CmtHero.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/ResourcesManager.h"
#include "engine/actions.h"
#include "engine/pictures.h"
#include "engine/sprite.h"
#include "engine/timers.h"

static constexpr float speed = 600; // points a second
static constexpr Color ownName{176, 240, 160}, otherName{152, 245, 255};

CmtHero* CmtHero::create(unsigned unitId, const std::string& name, Point position, bool isSelf) {
    const UnitResource_t* const unit = ResourcesManager::getUnitResConf(unitId);
    if (!unit) return nullptr;
    for (const std::string& sheet : unit->sourceFiles) Pictures::loadSheet(sheet);

    Sprite* const body = ResourcesManager::getUnitSprite(unitId);
    // Both checks come before the hero is made, because play and runing use body without testing
    // it.
    if (!body) return nullptr;

    auto* const hero = new CmtHero(*unit, body, name, isSelf);
    hero->position = position;
    return hero;
}

CmtHero::CmtHero(const UnitResource_t& unit, Sprite* body, const std::string& name, bool isSelf)
    : unitId(unit.id), body(body) {
    // A unit 200 high at scale 0.5 gives 100: the body is placed at 50 and the name at 124 above
    // the feet.
    const float height = unit.contentSize.height * unit.scale;

    place(this, Sprite::create("public/public_role_shade.png"), {});
    place(this, body, {0, height / 2})->setScale(unit.scale);
    addLabel(this, name, 20, {0, height + 24}, isSelf ? ownName : otherName)->outline.width = 2;

    play(kAnimationStand);
    schedule(this, &CmtHero::updateHero, everyFrame());
}

void CmtHero::runing(Point to) {
    goal = to;
    // A walk straight up or down keeps the side he faced.
    if (to.x != position.x) body->flipX = to.x < position.x;
    if (!std::exchange(running, true)) play(kAnimationRun);
}

void CmtHero::playstand() {
    if (std::exchange(running, false)) play(kAnimationStand);
}

void CmtHero::updateHero(float seconds) {
    if (!running) return;

    const Point way = goal - position;
    // At 0.05 seconds a step is 30: with 100 to go he covers 0.3 of the way, with 20 to go he
    // lands on the goal exactly. At the goal itself the length is 0 and the other branch is taken,
    // so nothing is divided by 0.
    if (const float step = speed * seconds; step < way.length()) {
        position = position + way * (step / way.length());
    } else {
        position = goal;
        playstand();
    }
}

void CmtHero::play(int animation) {
    body->stopAllActions();
    body->runAction(Act::forever(ResourcesManager::createAnimate(unitId, kAnimationType(animation))));
}
