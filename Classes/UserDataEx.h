// The second half of the player's state: tasks and missions, what is open to him, followers, his guild, and
// the words behind every red dot (Utility/Bits.h reads them, Rules/RewardTiers.h has their steps). Times
// are seconds since 1970. Main thread only.
#pragma once

#include "FollowerFullInfo.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/StarRewards.h"
#include "Utility/Records.h"
#include "engine/geometry.h"

#include <deque>
#include <map>
#include <optional>

// The `state` of task_info_t and of award_task_info_t.
enum TaskStatus : u8 { taskAccepted = 1, taskOffered = 2 };
enum WantedStatus : u8 { wantedOffered = 0, wantedAccepted = 1, wantedHandedIn = 2 };

// What an NPC has to do with a task.
enum kNpcTaskState : int { npcTaskRunning = 1, npcTaskOffered, npcTaskToHandIn, npcTaskTarget };

struct TaskState {
    i32 taskId = 0;
    kNpcTaskState state = npcTaskRunning;

    bool operator==(const TaskState&) const = default;
};

// The stars of a chapter's missions.
struct StarInfo {
    u32 got = 0, total = 0;
};

// The follower who fights, with what his helpers add.
struct BattleFollower {
    UnitBaseConf unit;
    int skillLevel = 0;
    int quality = 0;
};

class UserDataEx {
public:
    static UserDataEx* shareInstance();

    // The calendar

    u32 serverTime = 0;
    u32 roleCreateTime = 0;
    u32 lastLoginDate = 0; // today, as yyyymmdd
    u32 dayToldAt = 0;     // when the server last told what it has brought
    i32 openDay = 0;       // 1 on the day on which the server opened

    bool getTodayFirstLogin() const; // until the town has greeted the player, once a day
    void setTodayFirstLogin(bool first);

    // Tasks

    std::map<u32, task_info_t> tasks; // by id
    i32 lastMainTask = 0;             // the last one finished of the main line
    i32 curTask = -1;                 // the one that is followed; the setter also tells the town

    int getCurTask() const { return curTask; }
    void setCurTask(int taskId);
    int getCurGotTask() const;  // that one if it is accepted, else -1
    int getOptimalTask() const; // the one to follow next, or -1

    // The task whose story plays before or after this mission's battle, or -1.
    int getTaskClipByMissionID(int missionId, bool beforeBattle) const;

    std::vector<TaskState> getNpcTasks(int npcId) const;               // by cmpTask
    static bool cmpTask(const TaskState& a, const TaskState& b);       // the most urgent first
    static bool cmpTaskDialog(const TaskState& a, const TaskState& b); // the main line first

    // Wanted tasks

    std::map<u32, award_task_info_t> wantedTasks; // today's, by id
    u32 wantedAcceptsLeft = 0;

    int getWantedTask() const { return wantedTask; } // the one that is followed, or -1
    void setWantedTask(int taskId) { wantedTask = taskId; }
    bool getIsWantedTask() const { return isWantedTask; } // whether the hero's walk is for that one
    void setIsWantedTask(bool wanted) { isWantedTask = wanted; }

    void execWantedTask(int finishType, int amount); // counts a deed for the tasks that ask for it
    bool hasFinishWantedTask() const;
    bool hasCanCommitWantedTask() const { return hasFinishWantedTask(); }
    int hasCanAcceptWantedTask() const; // how many

    // What is open, as the tutorial's table decides

    bool isFuncEnabled(u32 funcId, bool showTip = false) const; // the tip says why not
    int checkFuncOpened(u32 funcId) const;                      // a TutorialConfig::OpenState
    bool isStepEnabled(u32 step) const;

    u32 foreshowKnown = 0;                        // the announcements that the player has seen
    bool isForeShowFuncEnabled(u32 funcId) const; // whether the town announces something under this id
    bool isForeshowKnown(u32 id) const;           // by that id, or by the tag of its button
    void setForeshowKnown(u32 id);

    // Levels gained, wherever it was

    u32 celebratedLevel = 0;          // the last that the town has celebrated
    std::string lastHero;             // who has played last, by his settings' key
    bool hasLevelToCelebrate() const; // a higher one is reached
    bool walkDeferred = false;        // until then, the way to the next task

    // Missions and raids

    i32 getMaxMission() const { return maxMission; } // the highest passed
    i32 getMaxHardMission() const { return maxHardMission; }
    i32 getMaxEliteMission() const { return maxEliteMission; }
    void setMaxMission(i32 missionId) { maxMission = missionId; }
    void setMaxHardMission(i32 missionId) { maxHardMission = missionId; }
    void setMaxEliteMission(i32 missionId) { maxEliteMission = missionId; }

    u32 battleTarget = 0; // the mission last started or raided, which counts for wanted tasks
    Point savedPos;       // where the hero stood in town before a battle

    u8 towerFloor = 0, towerBest = 0;
    i32 eliteLeft = 0;      // fights today
    u32 raidRoundsLeft = 0; // as the server last told

    // Today's fights and raids of a treasure. No reply tells how many, so the device keeps count.
    int getTreasureVisits(u32 missionId) const;
    void addTreasureVisits(u32 missionId, i64 visits); // nothing for another mission
    void endRaid();                                    // the rounds that it has not fought are left to him

    std::map<u32, StarInfo> normalStars, hardStars; // by map id
    u32 normalStarClaimed = 0, hardStarClaimed = 0; // bit 3 * (map id - 1) + reward
    bool showStarRewards = false;                   // when the chapter map opens next

    void checkMapStarReward() const; // asks the server for the stars of all maps; the replies fill the tables
    bool hasStarReward(StarMap map) const;                 // reached and not claimed
    std::optional<StarMap> hasCanGetMapStarReward() const; // the first map that has one

    // The boss that is being fought

    u32 bossHp = 0; // 0: there is none
    UnitBaseConf bossUnit;
    std::map<u32, i64> bossRevivals; // by the boss's kind: when he gets up after his last attack
    std::optional<cli_user_world_boss_over_noti_out> bossResult; // once the round is over, until the next one

    // The day's activity

    std::array<u8, 60> activityCounters{}; // position 1 is the first
    u32 helpClaimed = 0;                   // the four chests
    u8 activityFlag = 0;                   // 1 from an activity's announcement to its end

    void setActiveDgreeValue(int position, int amount); // adds
    int getActiveDegreeTotal() const;
    bool hasHelpAward() const;

    // Rewards for coming back

    u32 loginBonus = 0; // days * 10000 + the claimed bits
    u32 weekLogin = 0;  // 0-2: streaks claimed; 8-14: signed in on Monday to Sunday
    u32 bookedBits = 0, bookedClaimed = 0;
    u16 giveVip = 0; // 0-7: days counted; 8: claimed

    bool hasLoginBonus() const;
    bool hasPlatformBonus() const { return hasLoginBonus() || hasLvBonus(); }
    int getContinueMaxDayCountInWeek() const; // the longest run of days signed in
    bool hasSealedLoginBonus() const;
    bool hasBookedBonus() const;
    bool hasCanGetGiveVIP() const;
    bool hasWelfareBonus() const { return false; }
    bool hasUpdateBonus() const { return false; }

    // Rewards for growing

    u32 levelClaimed = 0, fightClaimed = 0;
    u32 giftBoxes = 0;     // waiting in the welfare window; a boss's reward is one of them
    u8 recommendFlags = 0; // the rewards for friends of levels 10, 15, 20 and 30

    bool hasSealedLvBonus() const;
    bool hasLvBonus() const { return hasSealedLvBonus(); }
    bool hasSealedBattleValueBonus() const;
    bool hasSealedBonus() const;
    bool hasSealedTopLevelBonus() const { return u8(levelClaimed) == 1; }
    bool hasSealedTopBattleBonus() const { return u8(fightClaimed) == 1; }

    // The server's opening week

    u32 newTarget = 0; // 0-15: claimed; 16-23: recharges counted
    u32 dayGoals = 0;  // 16-18: today's goals that are met
    std::array<u32, 2> weekTarget{};
    u32 openServer = 0; // 0-4: partners recruited, 7: claimed; 8-10: partner goals claimed;
                        // 12-15: best partner skill; 16-23: best partner level; 24-31: VIP 6 gift claimed
    u32 rechargeActivity = 0; // 0-7: claimed; 8-31: gold bought
    u32 consumeActivity = 0;  // 0-7: claimed; 8-31: gold spent

    bool hasOpenTargetBonus() const;
    bool hasOpenVip6Bonus() const;
    bool hasOpenCountryBonus() const;
    bool hasOpenDoubleBonus() const;
    bool hasOpenServerBonus() const; // any of the four
    bool hasRechargeBonus() const;
    bool hasConsumeBonus() const;
    bool hasActivityBonus() const { return hasRechargeBonus() || hasConsumeBonus(); }

    // Rewards for paying

    u32 rechargeFlags = 0; // 0-15: packages claimed; then those of CommerceRules::Flag
    u8 secondRecharge = 0; // an EventRules::PrizeState, as are the two other prizes
    u16 secondRechargeGold = 0;
    u32 gratitude = 0;      // the daily thanks for a payment. 0: claimed today; 16-31: days left
    u32 vipGiftClaimed = 0; // bit n - 1: the gift of VIP level n
    u32 freshFundTime = 0, freshFundClaimed = 0; // when it was bought; 0: not yet
    u32 levelFund = 0, levelFundClaimed = 0;     // likewise

    void startGratitude(); // after a payment: for a week, unless one is running
    bool hasRechargeFirstBonus() const;
    bool hasRechargeFirstBonusGotYet() const;
    bool hasRechargeTotalBonus() const;
    bool hasDailyRechargeBonus() const;
    bool hasVipLevelBonus() const;
    int getFreshmanFundDays() const; // midnights since the purchase
    bool hasFreshmanFundBonus() const;
    bool hasFreshmanFundBonusAllGotYet() const;
    bool hasLevelFundBonus() const;
    bool hasLevelFundBonusAllGotYet() const;

    // The platform's membership

    enum BlueVipGift { newbieGift, dailyLevelGift, dailyYearGift };
    u8 blueVip = 0, yearBlueVip = 0;
    u32 blueVipLevelGifts = 0;      // claimed, one for every five levels
    std::array<u8, 3> blueVipGot{}; // by BlueVipGift

    bool isBlueVip() const { return blueVip != 0; }
    bool isYearBlueVip() const { return isBlueVip() && yearBlueVip != 0; }
    bool isNewbieBlueVipGiftCanGet() const { return isBlueVip() && !blueVipGot[newbieGift]; }
    bool isDailyBlueVipLvGiftCanGet() const { return isBlueVip() && !blueVipGot[dailyLevelGift]; }
    bool isDailyYearBlueVipGiftCanGet() const { return isYearBlueVip() && !blueVipGot[dailyYearGift]; }
    bool isLevelBlueVipGiftCanGet() const;

    // Shops and pastimes

    u32 limitShop = 0;              // 1: the limited shop has goods
    bool saleAnnounced = false;     // by the server: then the mall is marked for as long
    i32 treasureBowl = -1;          // shakes made
    std::array<i32, 2> moneyTree{}; // shakes made today; the count in its lower box
    u32 prayCount = 0;              // today
    u32 fairy = 0;                  // 0-23: her reward's recipe; 24: worshipped today; 30-31: worships made
    u8 chaosPrize = 0;

    bool hasLimitShopTip() const; // by the hour
    bool isSaleNews() const { return limitShop == 1 && saleAnnounced; }
    bool hasWorshipFairy() const;

    // What the server leaves here, and nothing in the game reads today.
    u32 loginTime = 0; // by the device's clock
    u32 bonusWindow = 0, bonusItem = 0;
    std::array<u32, 7> daily{};
    std::vector<u32> valueList;
    u32 wantedRefresh = 0;
    std::array<u8, 16> wantedBlock{};
    u32 vipSalary = 0, vipShop = 0, hammerCount = 0, luckyDialCount = 0;
    u8 getDailyShare() const { return dailyShare; }
    void setDailyShare(u8 value) { dailyShare = value; }
    u32 getExEventFlag() const { return exEventFlag; }
    void setExEventFlag(u32 flags) { exEventFlag = flags; }

    // The arena's rewards

    u16 arenaRankRewardReached = 0, arenaRankRewardTaken = 0; // bit 0: rank 4000 ... bit 9: rank 1
    i16 arenaPrize2State = 0, arenaPrize3State = 0, arenaPrize4State = 0; // above 0 ready, below 0 claimed

    // Titles

    std::array<u32, 2> titlesOwned{}; // bit index - 1, counted through both
    bool titleAsked = false;
    u8 titlePrize = 0;

    // Star stones that no role wears, each in its square of the star bag; a free square is all zero. None
    // until the server has listed them.
    std::vector<star_ston_info_t> spareStars;

    // Followers

    static constexpr u32 firstExpCard = 69001;

    std::vector<follower_info_t> followers;
    std::array<u32, 3> expCards{};                // how many, from firstExpCard on
    std::array<FollowerFullInfo, 2> qualityCards; // chosen for a promotion: the main card and the second
    UnitBaseConf followerUnit;                    // as partnerUnitConf() last built it

    void initFollowerList(std::vector<follower_info_t> list, const std::vector<item_unit_t>& cardCounts);
    void addFollowerInfo(const follower_info_t& follower) { followers.push_back(follower); }
    void removeFollowerInfo(u32 followerId);
    follower_info_t getFollowerInfo(u32 followerId) const; // all zero when there is none

    // Those of this card who hold no position; and of them the id of the least experienced, or 0.
    std::vector<follower_info_t> getAllUnEquippedCards(u32 itemId) const;
    u32 getWorstUnEquippedCard(u32 itemId) const;

    std::optional<BattleFollower> partnerUnitConf(const std::vector<follower_info_t>& list);

    // The atlas. A partner has five slots: its four cards, and the whole set.
    std::array<u8, 32> collected{}, collectionClaimed{};
    bool isCollect(int partnerId, int slot) const;
    bool isCollectOne(int partnerId) const;
    bool hasAward(int partnerId) const;          // something is collected and not claimed
    bool isAward(int partnerId, int slot) const; // claimed
    void setAward(int partnerId, int slot);

    // Friends and notices

    u32 unreadFriendMessages = 0;
    u32 friendRequests = 0;
    u32 invite = 0;                                            // 0-7: claimed; 16-23: reached
    std::array<std::deque<cli_user_chat_out>, 2> noticeQueues; // the first is shown first
    std::vector<std::string> forcedNotices;                    // for boxes of their own

    bool hasInviteBonus() const;

    // The guild; the membership itself is in UserData

    guild_simpl_t guild;
    std::string guildNotice;
    u32 contribution = 0; // left to spend
    u32 totalContribution = 0;
    u32 warAttacks = 0;                                // today
    u32 warProgress = 0;                               // in percent
    void setGuildDetail(const guild_detail_t& detail); // the six above

    u32 donationsToday = 0;
    std::vector<guild_simpl_t> guildRank, guildApplied;
    u32 guildListTime = 0; // when those two were last asked for
    std::string guildNews; // what others have decided about his membership, and he is yet to be told

    static int getUnionLevelByUnionExp(u32 exp);
    int getUnionLevel() const { return getUnionLevelByUnionExp(guild.exp); }

private:
    friend class UserData;
    UserDataEx() = default;
    UserDataEx& operator=(UserDataEx&&) = default;

    i32 maxMission = 0, maxHardMission = 0, maxEliteMission = 0;
    i32 wantedTask = -1;
    bool isWantedTask = false;
    u8 dailyShare = 0;
    u32 exEventFlag = 0;
};
