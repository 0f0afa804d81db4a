// Another player's hero, as the opponent in a duel. He pays no rage for his skills and never waits for them:
// only his tree holds him back.
#pragma once

#include "BattleScene/AiUnitSprite.h"

class EnemyHeroSprite : public AiUnitSprite {
public:
    static EnemyHeroSprite* create(BattleMapUnits& world, UnitBaseConf record, const SkillCodes& skills);

    void update() override;
    void runAIOnce(Company company) override;

private:
    EnemyHeroSprite(BattleMapUnits& world, const UnitBaseConf& record, const SkillCodes& skills);

    bool runAIAction(const AiChoice& choice, Company company) override;
    void resetStandby() override;
    void statueAttackValid() override;

    const SkillCodes skills;
    int skillsSinceAttack = 0;
};
