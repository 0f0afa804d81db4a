// Where the game finds its tables. What a table lacks is null, 0 or empty, and so is everything of a table
// that is not loaded. Once loadAllConf() has returned, nothing here changes until it is called again: any
// thread may read, and nobody keeps a record across a new load.
//
// Who looks into a record includes its header too.
#pragma once

#include "Utility/ConfReader.h"

class ActivityConf;
struct ActivityConf_t;
class AIConfig;
struct AIJudgeTreeNode_t;
class AwardTaskConfig;
struct AwardTaskConfig_t;
class BattleMissionConf;
class BattleSceneConf;
class BulletinBoardConf;
struct CmtNPCResource_t;
class CommunitymapConf;
struct CommunitymapConf_t;
struct CommunityNPC_t;
struct EquipUpgradeConf_t;
class EquipUpgradeConfig;
class FlySwordConfig;
struct FlySwordStrong_t;
class FollowerConfig;
class GiftItemConf;
class GuildLevelConf;
struct GuildSkill_t;
class GuildSkillConf;
class HelpConf;
struct HelpConf_t;
class HeroTitleConfig;
struct HeroTitleinfo_t;
struct item;
struct item_unit_t;
class ItemConfig;
class LVConf;
class MapConf;
struct MissionConf_t;
class MonsterConf;
struct MonsterCountInfo_t;
struct MonsterUnitConf;
struct PartnerConf_t;
class PartnerConfig;
class PartnerSkillConf;
struct PartnerSkillConf_t;
class PartnerSynthesisConf;
struct PrestigeChallengeConf_t;
class PrestigeChallengeConfig;
class RoleAttrConf;
struct RoleAttrConf_t;
struct RoleNerveConf_t;
class RoleNerveConfig;
struct SceneConf_t;
class ShopConf;
class SkillConf;
struct SkillConf_t;
struct SkillLevelBase_t;
struct SwapItem_t;
class SwapItemConfig;
class SwordAttrConf;
class TaskConfig;
struct TaskConfig_t;
class ThrowAttackConfig;
struct ThrowAttackConfig_t;
class TutorialConfig;
struct TutorialConfig_t;
class VipConf;
enum eVipFunc : int;
enum class MissionType : u32;
template <class Table> class TableSlot;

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
    static bool isEnableUnlockSkill(u32 id, const std::function<u32(u32)>& levelOf);
    static const GuildSkill_t* getGuildSkillData(u32 id);
    static const FlySwordStrong_t* getFlySwordStrongInfo(u32 level);
    static u32 getStrongListCount();

    // Titles; an index runs from 1 to 64
    static const HeroTitleinfo_t* getHeroTitle(u32 id);
    static const HeroTitleinfo_t* getHTFromIndex(u32 index);
    static int getHTindex(u32 id); // -1 when there is none
    static std::vector<u32> getAllHTID();
    static const std::map<u32, std::vector<HeroTitleinfo_t>>& getAllHTInfo();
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
    static const std::map<u32, const item*>* getUniqueKungFuMap();
    static const std::vector<item_unit_t>* getShopItem(u32 shopId);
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
    static const std::vector<AIJudgeTreeNode_t>* getAiJudgeTree(u16 aiId);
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

    // The tables themselves, for what only they can answer: with TableSlot.h and the table's own header.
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
