// A figure for panels, placed by its feet: it stands, runs, or shows a skill over and over.
//
//     if (SkillHero* figure = FigurePlace->addChild(SkillHero::create(hero->roleId))) figure->playstand();
#pragma once

#include "ResourcesManager/UnitResource.h"
#include "engine/sprite.h"

class SkillHero : public Node {
public:
    static SkillHero* create(int resourceId); // null for a unit that is unknown, or has no picture

    void playstand() { loop(kAnimationStand); }
    void playrun() { loop(kAnimationRun); }
    void playSkill(int skillId);       // one that the unit lacks changes nothing
    void playPassiveSkill(int number); // 2 to 5: it stands in that circle of light

protected:
    void onEnter() override;
    void onExit() override;

private:
    SkillHero(const UnitResource_t& unit, Sprite* body);

    void loop(kAnimationType kind);
    void play(Action* motion);
    void playAttackEffect(const AttackInfo_t& attack);
    void addSpriteFrames();
    void removeSpriteFrames();

    const UnitResource_t& unit;
    Sprite* const body;
    Node *const aura, *const effects;        // behind the body, and before it
    const SkillInfo_t* shownSkill = nullptr; // its sheets are loaded while the figure is on stage
};
