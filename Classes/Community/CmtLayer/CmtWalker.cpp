/*
 * Draws a figure from its unit record, switches it between standing and running, and moves it in
 * straight steps. Subclasses get the record from loadUnit, which also loads the sheets, and hand
 * it to the constructor, which keeps only a reference to it.
 */
#include "Community/CmtLayer/CmtWalker.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/ResourcesManager.h"
#include "engine/actions.h"
#include "engine/pictures.h"
#include "engine/sprite.h"

const UnitResource_t* CmtWalker::loadUnit(unsigned unitId) {
    const UnitResource_t* const unit = ResourcesManager::getUnitResConf(unitId);
    if (!unit) return nullptr;

    // The sheets come first, because the figure's picture is looked up among those loaded.
    for (const std::string& sheet : unit->sourceFiles) Pictures::loadSheet(sheet);
    return Pictures::find(unit->roleFile) ? unit : nullptr;
}

CmtWalker::CmtWalker(const UnitResource_t& unit)
    : unit(unit), shade(addChild(Sprite::create())), figure(addChild(Node::create())),
      body(place(figure, Sprite::create(unit.roleFile), {0, getHeight() / 2})) {
    shade->setPicture("public/public_role_shade.png");
    body->setScale(unit.scale);
}

float CmtWalker::getHeight() const { return unit.contentSize.height * unit.scale; }

void CmtWalker::setFlipX(bool facesLeft) { body->flipX = facesLeft; }

void CmtWalker::setOpacity(std::uint8_t value) { body->opacity = value; }

void CmtWalker::takePose(Pose wanted) {
    // Asking for the current pose again does nothing, so callers may do it every frame without
    // restarting the animation. The pose is stored before showPose, which reads it through
    // isRunning.
    if (std::exchange(pose, wanted) != wanted) showPose();
}

void CmtWalker::showPose() {
    body->stopAllActions();
    if (Action* const frames =
            ResourcesManager::createAnimate(unit.id, isRunning() ? kAnimationRun : kAnimationStand))
        body->runAction(Act::forever(frames));
}

void CmtWalker::stepTowards(Point goal, float distance) {
    const Point way = goal - position;
    // A step that reaches or passes the goal lands on it: with 50 points to go, a step of 10
    // covers a fifth of the way and one of 60 ends at the goal. This also spares the division when
    // the way is zero.
    position = distance >= way.length() ? goal : position + way * (distance / way.length());
}
