/*
 * Loads the game's tables in one run and then answers lookups in them. Each table lives in a
 * static slot, and a list pairs the slots with their files. loadAllConf() walks that list twice,
 * first to read and then to settle all slots with one verdict, so it has to run before the lookups
 * can find anything. The plain getters pass their question on to one slot. Others join tables, as
 * from a tutorial step over its task to a mission, or hold fixed prices and id ranges themselves.
 */
#include "ResourcesManager/GameData.h"

#include "ResourcesManager/AIConfig.h"
#include "ResourcesManager/ActivityConf.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "ResourcesManager/BulletinBoardConf.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/FlySwordConfig.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/HelpConf.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/LVConf.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSkillConf.h"
#include "ResourcesManager/PartnerSynthesisConf.h"
#include "ResourcesManager/PrestigeChallengeConfig.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/ShopConf.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/ThrowAttackConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "ResourcesManager/VipConf.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/log_file.h"

// A slot takes part in loading only through its entry in steps below. A new table therefore needs
// its declaration in the class, a definition here and a step; without the step, loadAllConf()
// neither reads nor settles it.
TableSlot<AIConfig> GameData::pAIConfig;
TableSlot<ActivityConf> GameData::pActivityConf;
TableSlot<AwardTaskConfig> GameData::pAwardTaskConfig;
TableSlot<BattleMissionConf> GameData::pBattleMissionConf;
TableSlot<BattleSceneConf> GameData::pBattleSceneConf;
TableSlot<BulletinBoardConf> GameData::pBulletinBoardConf;
TableSlot<CommunitymapConf> GameData::pCommunitymapConf;
TableSlot<EquipUpgradeConfig> GameData::pEquipUpgradeConfig;
TableSlot<FlySwordConfig> GameData::pFlySwordConfig;
TableSlot<FollowerConfig> GameData::pFollowerConfig;
TableSlot<GiftItemConf> GameData::pGiftItemConf;
TableSlot<GuildLevelConf> GameData::pGuildLevelConf;
TableSlot<GuildSkillConf> GameData::pGuildSkillConf;
TableSlot<HelpConf> GameData::pHelpConf;
TableSlot<HeroTitleConfig> GameData::pHeroTitleConfig;
TableSlot<ItemConfig> GameData::pItemConfig;
TableSlot<LVConf> GameData::pLVConf;
TableSlot<MapConf> GameData::pMapConf;
TableSlot<MonsterConf> GameData::pMonsterConf;
TableSlot<PartnerConfig> GameData::pPartnerConfig;
TableSlot<PartnerSkillConf> GameData::pPartnerSkillConf;
TableSlot<PartnerSynthesisConf> GameData::pPartnerSynthesisConf;
TableSlot<PrestigeChallengeConfig> GameData::pPrestigeChallengeConfig;
TableSlot<RoleAttrConf> GameData::pRoleAttrConf;
TableSlot<RoleNerveConfig> GameData::pRoleNerveConfig;
TableSlot<ShopConf> GameData::pShopConf;
TableSlot<SkillConf> GameData::pSkillConf;
TableSlot<SwapItemConfig> GameData::pSwapItemConfig;
TableSlot<SwordAttrConf> GameData::pSwordAttrConf;
TableSlot<TaskConfig> GameData::pTaskConfig;
TableSlot<ThrowAttackConfig> GameData::pThrowAttackConfig;
TableSlot<TutorialConfig> GameData::pTutorialConfig;
TableSlot<VipConf> GameData::pVipConf;

namespace {

// Two plain function pointers hide the type of the table, so that slots of unlike types fit into
// one array.
struct Slot {
    bool (*read)(const std::string& path);
    // Called after all reading is over, with the verdict on the whole load rather than on this
    // table. It also comes, with false, to slots whose read never ran because an earlier step had
    // failed.
    void (*settle)(bool isGood);
};

struct Step {
    const char* file;
    Slot slot;
};

// Makes the pair of functions for one slot. The slot is a template argument, so the lambdas
// capture nothing, can turn into function pointers, and let steps be constexpr. This needs objects
// of static storage, as the members of GameData are.
template <auto& slot>
constexpr Slot into = {[](const std::string& path) { return slot.read(path); },
                       [](bool isGood) { slot.settle(isGood); }};

// Read from top to bottom; tableFiles() keeps the same order. Moving an entry changes which tables
// have been read by the time another one fails, and which of two bad files the log names.
constexpr Step steps[] = {
    {"config_dat/mission_config.dat", into<GameData::pBattleMissionConf>},
    {"config_dat/throw_attack_config.dat", into<GameData::pThrowAttackConfig>},
    {"config_dat/ai_config.dat", into<GameData::pAIConfig>},
    {"config_dat/level_config.dat", into<GameData::pLVConf>},
    {"config_dat/community_config.dat", into<GameData::pCommunitymapConf>},
    {"config_dat/skill.dat", into<GameData::pSkillConf>},
    {"config_dat/partner_skill.dat", into<GameData::pPartnerSkillConf>},
    {"config_dat/role_attr_config.dat", into<GameData::pRoleAttrConf>},
    {"config_dat/item.dat", into<GameData::pItemConfig>},
    {"config_dat/shop.dat", into<GameData::pShopConf>},
    {"config_dat/swap.dat", into<GameData::pSwapItemConfig>},
    {"config_dat/equip_upgrade.dat", into<GameData::pEquipUpgradeConfig>},
    {"config_dat/nerve_config.dat", into<GameData::pRoleNerveConfig>},
    {"config_dat/monster_config.dat", into<GameData::pMonsterConf>},
    {"config_dat/partner.dat", into<GameData::pPartnerConfig>},
    {"config_dat/scence_config.dat", into<GameData::pBattleSceneConf>},
    {"config_dat/prestige_challenge.dat", into<GameData::pPrestigeChallengeConfig>},
    {"config_dat/tasks.dat", into<GameData::pTaskConfig>},
    {"config_dat/tutorial.dat", into<GameData::pTutorialConfig>},
    {"config_dat/award_tasks.dat", into<GameData::pAwardTaskConfig>},
    {"config_dat/vip_config.dat", into<GameData::pVipConf>},
    {"config_dat/activity_config.dat", into<GameData::pActivityConf>},
    {"config_dat/helper_conf.dat", into<GameData::pHelpConf>},
    {"config_dat/gift_items.dat", into<GameData::pGiftItemConf>},
    {"", into<GameData::pSwordAttrConf>},
    {"config_dat/flysword_config.dat", into<GameData::pFlySwordConfig>},
    {"config_dat/map_config.dat", into<GameData::pMapConf>},
    {"config_dat/bulletin_config.dat", into<GameData::pBulletinBoardConf>},
    {"config_dat/guild_skill.dat", into<GameData::pGuildSkillConf>},
    {"config_dat/guild_level_config.dat", into<GameData::pGuildLevelConf>},
    {"config_dat/follower_config.dat", into<GameData::pFollowerConfig>},
    {"config_dat/partner_synthesis.dat", into<GameData::pPartnerSynthesisConf>},
    {"config_dat/herotitle_config.dat", into<GameData::pHeroTitleConfig>},
};

// The predicate of the search in loadAllConf(): the first false stops it, and the steps after that
// are not read.
bool readTable(const Step& step) { return Files::load(step.file, step.slot.read); }

// The first mission past both id and floor, or null if it lies beyond ceiling. With 100 and 9999,
// an id of 0 is raised to 100, so 101 is the lowest answer there can be. An id of 9999 finds at
// best a mission of a higher range, which the check against ceiling turns down.
const MissionConf_t* nextMission(u32 id, u32 floor, u32 ceiling) {
    const MissionConf_t* next = GameData::pBattleMissionConf->getMissionMap().after(std::max(id, floor));
    return next && next->ID <= ceiling ? next : nullptr;
}

} // namespace

// No slot is settled before the last read is done, and all get the same result. If the tenth step
// fails, the nine tables read before it are settled with false too, and the remaining files are
// not read at all.
bool GameData::loadAllConf() {
    const auto* const failed = std::ranges::find_if_not(steps, readTable);
    const bool isGood = failed == std::end(steps);
    // When every step succeeded, failed points past the end of the array, so it may be looked into
    // only under this condition.
    if (!isGood) logFault("init %s config error", failed->file);
    for (const Step& step : steps) step.slot.settle(isGood);
    return isGood;
}

// A step with an empty path is left out, so the list can be shorter than steps.
std::vector<std::string> GameData::tableFiles() {
    std::vector<std::string> files;
    for (const Step& step : steps)
        if (*step.file) files.push_back(step.file);
    return files;
}

// Levels and VIP

u32 GameData::getLV(u64 exp) { return pLVConf->getLevelFromExp(exp); }

u32 GameData::getLVLimit() { return pLVConf->getLVLimit(); }

u64 GameData::getExpLimit() { return pLVConf->getExpLimit(); }

u64 GameData::getLVExp(int level) { return pLVConf->getLVExp(level); }

f32 GameData::getExpPercent(u64 exp) { return pLVConf->getExpPercent(exp); }

i32 GameData::getVipFunction(int vipLevel, eVipFunc row) { return pVipConf->getVipFunction(vipLevel, row); }

// Roles and their skills

const RoleAttrConf_t* GameData::getRoleAttrConf(int level, int roleType) {
    return pRoleAttrConf->getRoleAttrConf(level, roleType);
}

const RoleNerveConf_t* GameData::getRoleNerve(u32 index) { return pRoleNerveConfig->getRoleNerve(index); }

const SkillConf_t* GameData::getSkillConf(u32 id) { return pSkillConf->getSkill(id); }

// Hands out only the base part of the level's row. The row has to be tested first: a member must
// not be reached through null, and callers expect null for a level that does not exist.
const SkillLevelBase_t* GameData::getSkillConf(u32 id, u32 level) {
    const SkillLevel_t* row = pSkillConf->getSkillLevel(id, level);
    return row ? &row->base : nullptr;
}

const std::vector<const SkillConf_t*>& GameData::getHeroSkillVec(u32 roleType) {
    return pSkillConf->getHeroSkillVec(roleType);
}

// What has been learned is not looked up here: the caller supplies it through levelOf, which takes
// one u32 and answers another.
bool GameData::isEnableUnlockSkill(u32 id, const SkillConf::LearnedLevel& levelOf) {
    return pSkillConf->isEnableUnlockSkill(id, levelOf);
}

const GuildSkill_t* GameData::getGuildSkillData(u32 id) { return pGuildSkillConf->getGuildSkillData(id); }

const FlySwordStrong_t* GameData::getFlySwordStrongInfo(u32 level) {
    return pFlySwordConfig->getFlySwordStrongInfo(level);
}

u32 GameData::getStrongListCount() { return pFlySwordConfig->getStrongListCount(); }

// Titles

const HeroTitleinfo_t* GameData::getHeroTitle(u32 id) { return pHeroTitleConfig->getHeroTitle(id); }

// Indices count from 1 here but from 0 in the table, so 1 asks for entry 0 and 64 for entry 63. An
// index of 0 is turned away first, because 0 - 1 in a u32 wraps to 4294967295.
const HeroTitleinfo_t* GameData::getHTFromIndex(u32 index) {
    return index > 0 ? pHeroTitleConfig->getHeroInfoValue(index - 1) : nullptr;
}

// A missing id is logged, and its negative index is still returned. Test the answer before passing
// it to getHTFromIndex(), whose u32 would make a huge index of -1.
int GameData::getHTindex(u32 id) {
    const int index = pHeroTitleConfig->getIndex(id);
    if (index < 0) logLine("ID %d error! cant found in HeroTitleList!", id);
    return index;
}

std::vector<u32> GameData::getAllHTID() { return pHeroTitleConfig->getAllID(); }

const HeroTitleConfig::Kinds& GameData::getAllHTInfo() { return pHeroTitleConfig->getAllInfo(); }

u32 GameData::getPrestigeChallengeCount() { return pPrestigeChallengeConfig->getPrestigeChallengeCount(); }

const PrestigeChallengeConf_t* GameData::getPrestigeChallenge(u32 number) {
    return pPrestigeChallengeConfig->getPrestigeChallenge(number);
}

const PrestigeChallengeConf_t* GameData::getPrestigeChallengeByMissionID(u32 missionId) {
    return pPrestigeChallengeConfig->getPrestigeChallengeByMissionID(missionId);
}

// Followers

const PartnerConf_t* GameData::getPartnerConf(u32 id) { return pPartnerConfig->getPartnerConf(id); }

const RecordMap<u32, PartnerConf_t>& GameData::getPartnerMap() { return pPartnerConfig->getPartnerMap(); }

const PartnerSkillConf_t* GameData::getPartnerSkillConf(u32 id) {
    return pPartnerSkillConf->getPartnerSkill(id);
}

// The record only proves that the skill exists; nothing in it enters the result. The half is
// rounded down, so 7 gives 3.
u32 GameData::getPartnerSkillHurt(u32 id, u32 value) { return getPartnerSkillConf(id) ? value / 2 : 0; }

// The slot itself is tested because the answer without a table is level 1, not the usual 0. Once
// the table is loaded, a quality outside its range still gives 0.
u32 GameData::getFollowerLevelByExp(u32 exp, int quality) {
    return pFollowerConfig ? pFollowerConfig->getLevelByExp(exp, quality) : 1;
}

u32 GameData::getFollowerMaxLv(int quality) { return pFollowerConfig->getFollowerMaxLv(quality); }

// The price of one part times the number missing. A card's level picks the row and its quality the
// column: level 2 with quality 3 costs 5400 a part, so 4 missing parts make 21600.
u32 GameData::getPartnerSynthesisPartNeedGold(u32 cardId, u32 missing) {
    constexpr u32 fragmentPrice = 150;
    static constexpr u32 priceByLevelAndQuality[2][6] = {
        {0, 300, 900, 2700, 8100, 0},
        {0, 0, 5400, 16200, 48600, 0},
    };
    // Comes before the item lookup, so this price needs no item record: 3 missing fragments cost
    // 450.
    if (cardId == wildFragment) return fragmentPrice * missing;

    const item* card = getItem(cardId);
    if (!card || card->itemClass() != ItemClass::card) return 0;
    // Keeps both indices inside the 2 by 6 table, whose first entry is for level 1 and quality 1.
    // Some pairs inside it cost 0 as well, such as level 2 with quality 2, so an answer of 0 does
    // not tell a refused card from one priced at 0.
    if (card->level < 1 || card->level > 2 || card->quarty < 1 || card->quarty > 6) return 0;
    return priceByLevelAndQuality[card->level - 1][card->quarty - 1] * missing;
}

// Items and trade

const item* GameData::getItem(u32 id) { return pItemConfig->getItem(id); }

// Gives out the table itself, so the caller has to test for null while it is not loaded.
const ItemConfig* GameData::getItemConfig() { return pItemConfig; }

// Tests the slot first, since the address of a map can only be taken from a table that is there.
const ItemConfig::KungFuMap* GameData::getUniqueKungFuMap() {
    return pItemConfig ? &pItemConfig->getUniqueKungFuMap() : nullptr;
}

const std::vector<ItemUnit_t>* GameData::getShopItem(u32 shopId) { return pShopConf->getItemVec(shopId); }

const SwapItem_t* GameData::getSwapItem(u32 id) { return pSwapItemConfig->getSwapItem(id); }

const EquipUpgradeConf_t* GameData::getEquipmentUpgradeConf(u32 equipId) {
    return pEquipUpgradeConfig->getEquipUpgrade(equipId);
}

// The price of ten is stored, not worked out, as it need not be ten times the price of one: box
// 10093 costs 25, but ten of them 249. A box that is not listed gets 0 for both.
GameData::BoxPrice GameData::getOpenBoxNeedGold(u32 boxId) {
    static constexpr std::pair<u32, BoxPrice> prices[] = {
        {10091, {9, 90}},
        {10093, {25, 249}},
        {10095, {50, 500}},
        {10097, {65, 650}},
    };
    for (const auto& [id, price] : prices)
        if (id == boxId) return price;
    return {};
}

// Missions

const MissionConf_t* GameData::getBattleMission(u32 id) { return pBattleMissionConf->getBattleMission(id); }

// Type and number are packed into one group key: a type of value 2 with number 3 asks for group
// 203. The number must stay below 100, or the key runs into the next type's groups, as 2 with 103
// gives 303.
const std::vector<u32>& GameData::getCmtMissionIDVec(MissionType type, u32 number) {
    return pBattleMissionConf->getGroup(static_cast<u32>(type) * 100 + number);
}

// Builds a new list on each call, chapter by chapter, and keeps the order within each group.
std::vector<u32> GameData::getBossMissionIDVec() {
    std::vector<u32> ids;
    for (u32 chapter = 1; chapter <= 5; ++chapter)
        std::ranges::copy(getCmtMissionIDVec(MissionType::elite, chapter), std::back_inserter(ids));
    return ids;
}

const MapConf* GameData::getMapConfig() { return pMapConf; }

const MissionConf_t* GameData::getNextMainMission(u32 id) { return nextMission(id, 100, 9999); }

// The id may be of another kind: a main mission such as 205 lies below the floor, so the search
// starts at 10100 and gives the first elite mission after it. An id past 19999 gives null.
const MissionConf_t* GameData::getNextEliteMission(u32 id) { return nextMission(id, 10100, 19999); }

const MissionConf_t* GameData::getNextHardMission(u32 id) { return nextMission(id, 30100, 39999); }

// Battles

std::vector<MonsterCountInfo_t> GameData::getMonsterCountInfo(u32 missionId) {
    return pBattleMissionConf->getMonsterCountInfo(missionId);
}

const MonsterUnitConf* GameData::getMonsterConf(u32 id) { return pMonsterConf->getMonster(id); }

// The id has 16 bits, so a wider number is cut before the lookup: 65537 would ask for 1.
const AIJudgeTree* GameData::getAiJudgeTree(u16 aiId) { return pAIConfig->getAIFromID(aiId); }

const ThrowAttackConfig_t* GameData::getThrowAttackConf(u16 id) {
    return pThrowAttackConfig->getThrowAttackFromID(id);
}

const SceneConf_t* GameData::getSceneConf(u32 id) { return pBattleSceneConf->getSceneConf(id); }

// Towns

const CommunitymapConf_t* GameData::getCmdMapConf(u32 id) { return pCommunitymapConf->getCmdMapConf(id); }

// The vector belongs to the caller, but the records it points to remain the table's.
std::vector<const CommunitymapConf_t*> GameData::getCmdMapConfByLevel(u32 level) {
    return pCommunitymapConf->getCmdMapConfByLevel(level);
}

const CommunityNPC_t* GameData::getNpcConf(int id) { return pCommunitymapConf->getNpcConf(id); }

const CmtNPCResource_t* GameData::getNpcResourceConf(int id) {
    return pCommunitymapConf->getNpcResourceConf(id);
}

// Tasks and the tutorial

const TaskConfig_t* GameData::getTaskConf(u32 id) { return pTaskConfig->getTaskConfig(id); }

const AwardTaskConfig_t* GameData::getAwardTaskConfig(u32 id) {
    return pAwardTaskConfig->getAwardTaskConfig(id);
}

const TutorialConfig_t* GameData::getTutorialConfWithTaskID(u32 taskId) {
    return pTutorialConfig->getTutorialConfWithTask(taskId);
}

const TutorialConfig_t* GameData::getTutorialConfWithLevel(u32 level) {
    return pTutorialConfig->getTutorialConfWithLevel(level);
}

// Both pointers go on to the table as they come, and they are null when a caller gives only the
// step.
const TutorialConfig_t* GameData::getTutorialConfByStep(u32 step, int* level, bool* fromTask) {
    return pTutorialConfig->getTutorialConfByStep(step, level, fromTask);
}

// A step tied to a task takes its level from that task and leaves fromTask true. Otherwise the
// step's own level counts: 12 gives 12 and false, while 0 gives 0 and true. An unknown step also
// gives 0 and true, so 0 alone does not show whether the step exists.
int GameData::getNeedLevelByStep(u32 step, bool& fromTask) {
    fromTask = true;
    const TutorialConfig_t* conf = getTutorialConfByStep(step);
    if (!conf) return 0;
    if (conf->task_id != 0) {
        const TaskConfig_t* task = getTaskConf(conf->task_id);
        return task ? task->needLevel : 0;
    }
    fromTask = conf->need_level == 0;
    return conf->need_level;
}

// Only a task that is finished by passing a mission has an answer; an unknown task and one of
// another kind both give -1.
int GameData::getMissionIdByTask(int taskId, int* community) {
    const TaskConfig_t* task = getTaskConf(taskId);
    if (!task || task->finishType != TaskConfig_t::passMission) return -1;
    // The mission record is needed for the town alone. If it is missing, community stays untouched
    // while the id is still returned, so the caller should set community beforehand.
    if (const MissionConf_t* mission = getBattleMission(task->needID); mission && community)
        *community = mission->communityID;
    return task->needID;
}

// Goes from the step to its task and from there to the mission. A step that is unknown or has no
// task gives -1 and leaves community as it was.
int GameData::getMissionIdByTutorialStep(int step, int* community) {
    const TutorialConfig_t* conf = getTutorialConfByStep(step);
    return conf && conf->task_id != 0 ? getMissionIdByTask(conf->task_id, community) : -1;
}

// Activities and the guide

const ActivityConf_t* GameData::getActivityConf(u32 id) { return pActivityConf->getActivityByID(id); }

const RecordMap<u32, ActivityConf_t>& GameData::getActivityMap() { return pActivityConf->getActivityMap(); }

const HelpConf* GameData::getHelpConf() { return pHelpConf; }

const HelpConf_t* GameData::getHelpItemVec(u32 id) { return pHelpConf->getHelpItemVec(id); }
