/*
 * Shows a unit's body with one looping motion at a time, between a node for lights behind it and
 * one for effects before it. Whatever is played goes through play(), which clears the earlier
 * motion and both nodes. playSkill() joins the attacks into one sequence, in which calls to
 * playAttackEffect() start the sounds and effects in step with the body. The sheets of the shown
 * skill are swapped when the skill changes, dropped on leaving the stage and loaded again on
 * return.
 */
#include "Community/Control/SkillHero.h"

#include "AudioResource.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/ResourcesManager.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"
#include "engine/pictures.h"

constexpr Size figureRoom{500, 500};

SkillHero* SkillHero::create(int resourceId) {
    const UnitResource_t* const unit = ResourcesManager::getUnitResConf(resourceId);
    if (!unit) return nullptr;
    for (const std::string& sheet : unit->sourceFiles) Pictures::loadSheet(sheet);
    Sprite* const body = Sprite::create(unit->roleFile);
    return body ? new SkillHero(*unit, body) : nullptr;
}

// The unit is kept by reference, so its record must outlive the figure.
SkillHero::SkillHero(const UnitResource_t& unit, Sprite* body)
    : unit(unit), body(body), aura(addChild(Node::create(), 0, 1024)),
      effects(addChild(Node::create(), 1, 1025)) {
    setContentSize(figureRoom);
    place(this, body, figureRoom.centre())->setScale(unit.scale);
    // Puts the anchor at the lower edge of the unit's content: a body at 250 with no offset and a
    // content height of 200 gives (250 - 100) / 500 = 0.3.
    anchor = {0.5f, (body->position.y + unit.offset.y - unit.contentSize.height / 2) / figureRoom.height};
}

void SkillHero::loop(kAnimationType kind) { play(ResourcesManager::createAnimate(unit.id, kind)); }

void SkillHero::play(Action* motion) {
    aura->removeAllChildren();
    effects->removeAllChildren();
    // The calls that start attack effects are part of the body's action, so this cancels those
    // still to come as well.
    body->stopAllActions();
    if (motion) body->runAction(Act::forever(motion));
}

void SkillHero::playSkill(int skillId) {
    // These three are stored under other ids: 1100 becomes 1900, 2100 becomes 3900 and 3100
    // becomes 5900.
    const bool isSuperSkill = skillId == 1100 || skillId == 2100 || skillId == 3100;
    const SkillInfo_t* const skill =
        unit.skills.find(isSuperSkill ? 1900 + (skillId / 1000 - 1) * 2000 : skillId);
    if (!skill) return;
    // Must run while shownSkill still names the old skill, whose sheets it drops.
    removeSpriteFrames();
    shownSkill = skill;
    addSpriteFrames();

    std::vector<Action*> steps;
    for (const AttackInfo_t& attack : skill->attacks) {
        // The captured reference is to the element in the unit's record, not to a local copy, so
        // it still holds when the call runs later.
        steps.push_back(Act::call(this, [&attack](SkillHero* self) { self->playAttackEffect(attack); }));
        for (const AnimationInfo_t& phase : attack.selfActions)
            steps.push_back(UnitResource::sharedInstance()->createAnimate(unit.id, phase));
    }
    // Standing five times makes a pause before play() starts the next round.
    if (Action* rest = ResourcesManager::createAnimate(unit.id, kAnimationStand))
        steps.push_back(Act::repeat(rest, 5));
    std::erase(steps, nullptr);
    play(Act::sequence(steps));
}

void SkillHero::playAttackEffect(const AttackInfo_t& attack) {
    // The figure's place in screen widths, 0 to 1 being on screen. With a width of 640 it is heard
    // between -320 and 960, so figures scrolled far away stay silent.
    const float screens = toWorld(figureRoom.centre()).x / Global::_screen_width;
    if (!attack.music.empty() && screens > -0.5f && screens < 1.5f)
        AudioResource::shareAudioResource()->playEffect("music/" + attack.music);

    std::vector<Action*> steps;
    for (const AttackEffectInfo_t& effect : attack.attackEffects)
        if (Action* frames = UnitResource::createAnimate(effect)) steps.push_back(frames);
    if (steps.empty()) return;
    // The skill loops, so without this each round would leave another sprite behind.
    steps.push_back(Act::removeSelf());

    Sprite* const sprite = place(effects, Sprite::create(), figureRoom.centre());
    sprite->flipX = body->flipX;
    if (attack.attackEffects.back().isScale) sprite->setScale(2);
    sprite->runAction(Act::sequence(steps));
}

void SkillHero::playPassiveSkill(int number) {
    // Has to come first, because play() empties the aura that the lights are added to.
    playstand();
    const auto addLight = [&](const char* picture, Action* motion) {
        const Point middle = body->position + Point{0, unit.scale * 30};
        if (Sprite* light = place(aura, Sprite::create(formatText(picture, number)), middle))
            light->runAction(Act::forever(motion));
    };
    addLight("CCBSkillResource/circle%d.png", Act::rotateBy(10, 360));
    addLight("CCBSkillResource/ring%d.png", Act::sequence({Act::scaleTo(1, 1.2f), Act::scaleTo(1, 1)}));
}

void SkillHero::addSpriteFrames() {
    if (!shownSkill) return;
    for (const std::string& sheet : shownSkill->sourceFiles) Pictures::loadSheet(sheet);
}

void SkillHero::removeSpriteFrames() {
    if (!shownSkill) return;
    for (const std::string& sheet : shownSkill->sourceFiles)
        if (std::ranges::count(unit.sourceFiles, sheet) == 0) Pictures::dropSheet(sheet);
}

// shownSkill survives onExit(), which is how the figure knows what to load again.
void SkillHero::onEnter() {
    Node::onEnter();
    addSpriteFrames();
}

void SkillHero::onExit() {
    removeSpriteFrames();
    Node::onExit();
}
