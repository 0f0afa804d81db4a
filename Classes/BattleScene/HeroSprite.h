// The player's hero: rage that his blows gather and his skills spend, a count of hits in a row, and a tree of
// his own for auto-fight. He posts:
//
//     "MP_CHANGE_NOTE"
//     "AI_SKILL_NOTE"          with the slot, whenever a skill starts
//     "COMBO_SKILL_USE_NOTE"   with its code
//     "AI_EAT_MED_NOTE"        on auto-fight, below a quarter of his life
#pragma once

#include "BattleScene/AiUnitSprite.h"

class HeroSprite : public AiUnitSprite {
public:
    // The record's `resourceId` is his job. Null when the tables lack that look.
    static HeroSprite*
    create(BattleMapUnits& world, UnitBaseConf record, const SkillCodes& skills, SkillCode comboSkill = {});

    const SkillCodes skills;
    const SkillCode comboSkill;

    bool attackHeld = false; // then one blow follows the other
    bool skillAttack(int slot) override;
    bool comboSkillAttck();
    bool isInComboSkill() const { return getAttackSkill().isCombo(); }
    void setAutoFight(bool on);

    // Rage
    int getMp() const { return int(mp); }
    f32 getMaxMp() const { return maxMp; }
    void setMp(f32 value) { mp = value; }
    void setMaxMp(f32 value) { maxMp = value; }
    void addMp(f32 change);

    // Hits in a row
    int getCombo() const { return combo; }
    int getMaxCombo() const { return maxCombo; }
    void SetComboInfo(); // one more has landed

    // The temple makes him stronger with each revive: by all of them at first, later by the last one.
    void addFightPoint(int reviveCount, bool first);

    void addHp(i64 change) override;
    void reset() override;
    void update() override;

private:
    HeroSprite(BattleMapUnits& world, const UnitBaseConf& record, const SkillCodes& skills, SkillCode combo);

    void heroUpdate();
    bool aiSkillAttack(const BattleUnitSprite& target);
    bool aiAttackBegin(const BattleUnitSprite& target);
    const SkillInfo_t* readySkill(int slot) const; // known, rested and paid for

    bool runAIAction(const AiChoice& choice, Company company) override;
    void resetStandby() override;
    void statueAttackValid() override;
    void addcombo() override;
    void attackValidRole() override;
    void unAttackValidRole() override;

    Label* const nameLabel;
    f32 mp = 50, maxMp = 100;
    int secondsSinceRage = 0;
    std::array<int, 4> cooldowns{}; // in seconds
    int comboCooldown = 0;
    int combo = 0, maxCombo = 0;
    i64 comboTime = 0; // of the last hit, in milliseconds
};
