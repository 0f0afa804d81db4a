/*
 * Gathers the names of picture sheets in sets, so that a sheet shared by several units is listed
 * once. loadResourcesBeforBattle starts the lists afresh and has to come before the other
 * collecting calls of a battle, whose additions it would wipe out. Monster sheets are also noted
 * in a list of their own, from which the remove methods free them, while a follower's sheets are
 * loaded at once and noted apart to be spared.
 */
#include "BattleScene/BattleCacheManager.h"

#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/ResourcesManager.h"
#include "ResourcesManager/UnitResource.h"
#include "UserData.h"
#include "engine/log.h"
#include "engine/pictures.h"

static constexpr auto explosionSheet = "action/explode.plist", risingSheet = "action/born.plist";

BattleCacheManager* BattleCacheManager::sharedInstance() {
    static auto* const instance = new BattleCacheManager;
    return instance;
}

// Jobs 1, 2 and 3 give 1900, 3900 and 5900; another job gives 0.
u32 BattleCacheManager::comboSkillOf(int job) { return job >= 1 && job <= 3 ? u32(job * 2000 - 100) : 0; }

void BattleCacheManager::loadResourcesBeforBattle(u32 missionId, const SkillCodes& heroSkills) {
    // Only names are forgotten here, no sheet is dropped. Monster sheets of an earlier battle must
    // be removed before this, since the cleared list no longer knows them.
    allFiles = {explosionSheet, risingSheet, "action/AttackHit.plist", "action/AttackFlash.plist"};
    monsterFiles.clear();
    partnerFiles.clear();

    constexpr u32 thiefLook = 1006;
    // Collected as a monster whatever the mission, even for an id without a row, and so freed
    // together with the monsters.
    loadMonsterResource(thiefLook);

    if (const MissionConf_t* const mission = GameData::getBattleMission(missionId)) {
        // Scene sheets go only into allFiles, so the remove methods do not take them for monsters'
        // sheets.
        if (const SceneConf_t* const scene = GameData::getSceneConf(mission->scenesResourceID))
            for (const std::string& sheet : scene->sources) allFiles.insert("BattleScene/" + sheet);
        for (const TrapUnit& trap : mission->traps) loadMonsterResource(trap.resourceId);

        // The temple has too many waves: each is loaded when its turn comes.
        if (mission->missionType != MissionKind::temple)
            for (const MissionStage_t& stage : mission->stages) loadStageResource(stage);
    }

    // The hero must be there by now: his roleId serves both as the id of his look and as the job
    // that picks the combo skill.
    const int job = UserData::sharedInstance()->hero->roleId;
    loadUnitResource(job, heroSkills, comboSkillOf(job));
}

void BattleCacheManager::loadCurrentBornInfo(u32 missionId, int stage, int wave) {
    const MissionConf_t* const mission = GameData::getBattleMission(missionId);
    // The cast turns a negative stage into a huge number, so -1 is refused like one past the end.
    // The wave is checked the same way.
    if (!mission || std::size_t(stage) >= mission->stages.size()) return;
    const auto& waves = mission->stages[stage].waves;
    if (std::size_t(wave) < waves.size()) loadBornInfoResource(waves[wave]);
}

void BattleCacheManager::loadStageResource(const MissionStage_t& stage) {
    for (const auto& wave : stage.waves) loadBornInfoResource(wave);
}

void BattleCacheManager::loadBornInfoResource(const std::vector<MonsterUnit>& wave) {
    for (const MonsterUnit& placement : wave)
        if (const MonsterUnitConf* const monster = GameData::getMonsterConf(placement.ID))
            loadMonsterResource(monster->resourceId);
}

void BattleCacheManager::loadMonsterResource(u32 resourceId) {
    const UnitResource_t* const look = ResourcesManager::getUnitResConf(resourceId);
    if (!look) return;
    allFiles.insert(look->sourceFiles.begin(), look->sourceFiles.end());
    // Noted twice on purpose: allFiles feeds the loading list, monsterFiles says what may be freed
    // between waves.
    monsterFiles.insert(look->sourceFiles.begin(), look->sourceFiles.end());
}

void BattleCacheManager::loadUnitResource(u32 resourceId, const SkillCodes& skills, u32 comboSkill) {
    const UnitResource_t* const look = ResourcesManager::getUnitResConf(resourceId);
    if (!look) return;
    allFiles.insert(look->sourceFiles.begin(), look->sourceFiles.end());
    // Cuts off the level: 1003012 is skill 1003 at level 12. A skill that the look does not have
    // adds nothing.
    for (const u32 code : skills) loadHeroSkillResource(*look, code / 1000);
    loadHeroSkillResource(*look, comboSkill);
}

void BattleCacheManager::loadHeroSkillResource(const UnitResource_t& look, u32 skillId) {
    if (const SkillInfo_t* const skill = look.skills.find(skillId))
        allFiles.insert(skill->sourceFiles.begin(), skill->sourceFiles.end());
}

void BattleCacheManager::loadPartnerResource(u32 resourceId) {
    const UnitResource_t* const look = ResourcesManager::getUnitResConf(resourceId);
    if (!look) return;
    // These stay out of allFiles, as they are loaded right here and need no loading screen.
    for (const std::string& sheet : look->sourceFiles) {
        partnerFiles.insert(sheet);
        logLine("m_ParnterFileNames added one named: %s", sheet.c_str());
        Pictures::loadSheet(sheet); // also one of the list: an earlier wave may have freed it
    }
}

void BattleCacheManager::removeMonsterResource() {
    // Empties the list before the loop, so a second call frees nothing until new monsters are
    // collected. A spared sheet leaves the list too, and comes back only when a later wave names
    // it.
    for (const std::string& sheet : std::exchange(monsterFiles, {})) {
        if (partnerFiles.contains(sheet)) logLine("m_ParnterFileNames has one named: %s", sheet.c_str());
        else Pictures::dropSheet(sheet);
    }
}

void BattleCacheManager::removeMonsterResourceOnlyForBattleEnd() {
    removeMonsterResource();
    // loadResourcesBeforBattle puts these two into allFiles alone, so they outlast the change of
    // waves and have to be dropped by name.
    Pictures::dropSheet(explosionSheet);
    Pictures::dropSheet(risingSheet);
}
