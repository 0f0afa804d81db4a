// Where the game finds its tables. What a table lacks is null, 0 or empty, and so is everything of a table
// that is not loaded. Once loadAllConf() has returned, nothing here changes until it is called again: any
// thread may read, and nobody keeps a record across a new load.
#pragma once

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
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/ThrowAttackConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "ResourcesManager/VipConf.h"

// A table's place in the registry. As a pointer it is null until a load has begun, but -> is always safe: it
// finds an empty table then.
template <class Table> class TableSlot {
public:
    const Table* operator->() const {
        static const Table none{};
        return table ? table.get() : &none;
    }
    operator const Table*() const { return table.get(); }

    // Into a new table, beside the one in use.
    bool read(const std::string& path) {
        fresh = std::make_unique<Table>();
        return fresh->loadFromFile(path);
    }

    // Puts it to use. Where there is no other, that is done even if it is not good.
    void settle(bool isGood) {
        if (fresh && (isGood || !table)) table = std::move(fresh);
        fresh.reset();
    }

    bool load(const std::string& path) {
        const bool isWhole = read(path);
        settle(true);
        return isWhole;
    }

private:
    std::unique_ptr<Table> table, fresh;
};

class GameData {
public:
    // Builds every table anew. The first that fails is logged and ends the load, and then all old ones stay.
    // A table that has come by download cannot fail: if it is no good, it is set aside for the shipped one.
    static bool loadAllConf();
    static std::vector<std::string> tableFiles(); // what that reads, in its order

    // Levels and VIP
    static u32 getLV(u64 exp);
    static u32 getLVLimit();
    static u64 getExpLimit();
    static u64 getLVExp(int level);
    static f32 getExpPercent(u64 exp);
    static i32 getVipFunction(int vipLevel, eVipFunc row);

    // Roles and their skills
    static const RoleAttrConf_t* getRoleAttrConf(int level, int roleType);
    static const RoleNerveConf_t* getRoleNerve(u32 index); // never null
    static const SkillConf_t* getSkillConf(u32 id);
    static const SkillLevelBase_t* getSkillConf(u32 id, u32 level);
    static const std::vector<const SkillConf_t*>& getHeroSkillVec(u32 roleType);
    static bool isEnableUnlockSkill(u32 id, const SkillConf::LearnedLevel& learned);
    static const GuildSkill_t* getGuildSkillData(u32 id);
    static const FlySwordStrong_t* getFlySwordStrongInfo(u32 level);
    static u32 getStrongListCount();

    // Titles; an index runs from 1 to 64
    static const HeroTitleinfo_t* getHeroTitle(u32 id);
    static const HeroTitleinfo_t* getHTFromIndex(u32 index);
    static int getHTindex(u32 id); // -1 when there is none
    static std::vector<u32> getAllHTID();
    static const HeroTitleConfig::Kinds& getAllHTInfo();
    static u32 getPrestigeChallengeCount();
    static const PrestigeChallengeConf_t* getPrestigeChallenge(u32 number);
    static const PrestigeChallengeConf_t* getPrestigeChallengeByMissionID(u32 missionId);

    // Followers
    static const PartnerConf_t* getPartnerConf(u32 id);
    static const RecordMap<u32, PartnerConf_t>& getPartnerMap();
    static const PartnerSkillConf_t* getPartnerSkillConf(u32 id);
    static u32 getPartnerSkillHurt(u32 id, u32 value);
    static u32 getFollowerLevelByExp(u32 exp, int quality); // 1 without the table
    static u32 getFollowerMaxLv(int quality);
    static u32 getPartnerSynthesisPartNeedGold(u32 cardId, u32 missing); // to buy the missing parts

    // Items and trade
    static const item* getItem(u32 id);
    static const ItemConfig* getItemConfig();
    static const ItemConfig::KungFuMap* getUniqueKungFuMap();
    static const std::vector<ItemUnit_t>* getShopItem(u32 shopId);
    static const SwapItem_t* getSwapItem(u32 id);
    static const EquipUpgradeConf_t* getEquipmentUpgradeConf(u32 equipId);

    struct BoxPrice {
        u32 one = 0, ten = 0;
    };
    static BoxPrice getOpenBoxNeedGold(u32 boxId);

    // Missions
    static const MissionConf_t* getBattleMission(u32 id);
    static const std::vector<u32>& getCmtMissionIDVec(MissionType type, u32 number);
    static std::vector<u32> getBossMissionIDVec(); // the elite missions of all five chapters
    static const MapConf* getMapConfig();

    // The first of its kind after that id; a kind's own first id (100, 10100, 30100) is never answered.
    static const MissionConf_t* getNextMainMission(u32 id);
    static const MissionConf_t* getNextEliteMission(u32 id);
    static const MissionConf_t* getNextHardMission(u32 id);

    // Battles
    static std::vector<MonsterCountInfo_t> getMonsterCountInfo(u32 missionId);
    static const MonsterUnitConf* getMonsterConf(u32 id);
    static const AIJudgeTree* getAiJudgeTree(u16 aiId);
    static const ThrowAttackConfig_t* getThrowAttackConf(u16 id);
    static const SceneConf_t* getSceneConf(u32 id);

    // Towns
    static const CommunitymapConf_t* getCmdMapConf(u32 id);
    static std::vector<const CommunitymapConf_t*> getCmdMapConfByLevel(u32 level);
    static const CommunityNPC_t* getNpcConf(int id);
    static const CmtNPCResource_t* getNpcResourceConf(int id);

    // Tasks and the tutorial
    static const TaskConfig_t* getTaskConf(u32 id);
    static const AwardTaskConfig_t* getAwardTaskConfig(u32 id);
    static const TutorialConfig_t* getTutorialConfWithTaskID(u32 taskId);
    static const TutorialConfig_t* getTutorialConfWithLevel(u32 level);
    static const TutorialConfig_t*
    getTutorialConfByStep(u32 step, int* level = nullptr, bool* fromTask = nullptr);
    static int getNeedLevelByStep(u32 step, bool& fromTask);

    // The mission that a task asks to pass, or -1. `community` gets its town, if there is such a mission.
    static int getMissionIdByTask(int taskId, int* community = nullptr);
    static int getMissionIdByTutorialStep(int step, int* community = nullptr);

    // Activities and the guide
    static const ActivityConf_t* getActivityConf(u32 id);
    static const RecordMap<u32, ActivityConf_t>& getActivityMap();
    static const HelpConf* getHelpConf();
    static const HelpConf_t* getHelpItemVec(u32 id);

    // The tables themselves, for what only they can answer.
    static TableSlot<AIConfig> pAIConfig;
    static TableSlot<ActivityConf> pActivityConf;
    static TableSlot<AwardTaskConfig> pAwardTaskConfig;
    static TableSlot<BattleMissionConf> pBattleMissionConf;
    static TableSlot<BattleSceneConf> pBattleSceneConf;
    static TableSlot<BulletinBoardConf> pBulletinBoardConf;
    static TableSlot<CommunitymapConf> pCommunitymapConf;
    static TableSlot<EquipUpgradeConfig> pEquipUpgradeConfig;
    static TableSlot<FlySwordConfig> pFlySwordConfig;
    static TableSlot<FollowerConfig> pFollowerConfig;
    static TableSlot<GiftItemConf> pGiftItemConf;
    static TableSlot<GuildLevelConf> pGuildLevelConf;
    static TableSlot<GuildSkillConf> pGuildSkillConf;
    static TableSlot<HelpConf> pHelpConf;
    static TableSlot<HeroTitleConfig> pHeroTitleConfig;
    static TableSlot<ItemConfig> pItemConfig;
    static TableSlot<LVConf> pLVConf;
    static TableSlot<MapConf> pMapConf;
    static TableSlot<MonsterConf> pMonsterConf;
    static TableSlot<PartnerConfig> pPartnerConfig;
    static TableSlot<PartnerSkillConf> pPartnerSkillConf;
    static TableSlot<PartnerSynthesisConf> pPartnerSynthesisConf;
    static TableSlot<PrestigeChallengeConfig> pPrestigeChallengeConfig;
    static TableSlot<RoleAttrConf> pRoleAttrConf;
    static TableSlot<RoleNerveConfig> pRoleNerveConfig;
    static TableSlot<ShopConf> pShopConf;
    static TableSlot<SkillConf> pSkillConf;
    static TableSlot<SwapItemConfig> pSwapItemConfig;
    static TableSlot<SwordAttrConf> pSwordAttrConf;
    static TableSlot<TaskConfig> pTaskConfig;
    static TableSlot<ThrowAttackConfig> pThrowAttackConfig;
    static TableSlot<TutorialConfig> pTutorialConfig;
    static TableSlot<VipConf> pVipConf;
};
