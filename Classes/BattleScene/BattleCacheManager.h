// Which sheets a battle needs: collected for its loading screen, and freed between the temple's waves and at
// the end. Units are named by their looks (`resourceId`); what the tables lack needs no sheet.
#pragma once

#include "BattleScene/BattleConfig.h"

#include <set>

struct MissionStage_t;
struct MonsterUnit;
struct UnitResource_t;

class BattleCacheManager {
public:
    using Files = std::set<std::string>;

    static BattleCacheManager* sharedInstance();

    // These only collect. The first begins anew, with the mission and the hero who has these skills.
    void loadResourcesBeforBattle(u32 missionId, const SkillCodes& heroSkills);
    void loadUnitResource(u32 resourceId, const SkillCodes& skills, u32 comboSkill = 0);
    void loadCurrentBornInfo(u32 missionId, int stage, int wave);

    std::vector<std::string> getResourcesVec() const { return {allFiles.begin(), allFiles.end()}; }
    const Files& getMonsterFiles() const { return monsterFiles; }

    void loadPartnerResource(u32 resourceId); // at once: a follower may join in the middle of a fight

    // Both spare the sheets that a follower shares with the monsters.
    void removeMonsterResource();
    void removeMonsterResourceOnlyForBattleEnd(); // and the effects of dying and rising

    static u32 comboSkillOf(int job); // the key of its attacks in the hero's look

private:
    void loadStageResource(const MissionStage_t& stage);
    void loadBornInfoResource(const std::vector<MonsterUnit>& wave);
    void loadMonsterResource(u32 resourceId);
    void loadHeroSkillResource(const UnitResource_t& look, u32 skillId);

    Files allFiles, monsterFiles, partnerFiles;
};
