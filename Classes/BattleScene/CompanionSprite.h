// Those who fight beside a hero, and keep up with him when there is nobody to fight.
#pragma once

#include "BattleScene/AiUnitSprite.h"

class CompanionSprite : public AiUnitSprite {
protected:
    CompanionSprite(BattleMapUnits& world, const UnitBaseConf& record);

    // They often stand on the very spot where the hero does, so each name has a line of its own above his,
    // however small its owner is.
    Label* addNameAboveHero(const std::string& text, int line);

    virtual bool fight(const BattleUnitSprite& enemy) = 0; // with a skill, or a plain blow

private:
    bool runAIAction(const AiChoice& choice, Company company) override;
    bool stepBeside(const BattleUnitSprite* leader);
};

// A follower, the player's or his opponent's. No blow shakes it.
class PartnerSprite : public CompanionSprite {
public:
    static PartnerSprite*
    create(BattleMapUnits& world, const UnitBaseConf& record, int skillLevel, int quality);

    void update() override;

private:
    PartnerSprite(BattleMapUnits& world, const UnitBaseConf& record, int skillLevel, int quality);

    bool fight(const BattleUnitSprite& enemy) override;

    const u32 skillLevel;
};

// An invited player's hero.
class FriendSprite : public CompanionSprite {
public:
    static FriendSprite* create(BattleMapUnits& world, UnitBaseConf record, const SkillCodes& skills);

private:
    FriendSprite(BattleMapUnits& world, const UnitBaseConf& record, const SkillCodes& skills);

    bool fight(const BattleUnitSprite& enemy) override;

    const SkillCodes skills;
};
