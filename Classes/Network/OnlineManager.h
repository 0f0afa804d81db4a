// The game's one door to its server: a function for each request. Replies change the player's state and come
// back as notifications (see Replies.h); a request that will get none ends in "REFUSED_NOTE".
//
// A request function answers the bytes sent: 0 or less when nothing went out. Nothing is queued, or sent
// again but to a busy server. What its numbers mean stands with its message in Network/Messages. Main thread
// only.
#pragma once

#include "Network/Commands.h"
#include "Network/Frame.h"
#include "Reward.h"
#include "engine/object.h"

#include <any>
#include <functional>

// These are named only in reference parameters here, so a file that calls those functions must
// include the definitions itself.
struct BattleReport;
struct add_friend_info_t;
struct follower_id_t;
struct gold_balance_t;

// Whether the tutorial stands where the hero gets the starting equipment.
constexpr bool isNeedAutoEquip(u32 step, u32 subStep) { return step == 0x6000F && subStep == 1; }

// What is sent while one lives, the player has not asked for: he goes on, and no waiting mark shows for it.
//
//     const Unasked poll;
//     OnlineManager::sharedManager()->userGetWorldBossInfo(kind);
class Unasked {
public:
    // A count rather than a flag, so that scopes can nest: with two alive the count is 2, the end
    // of the inner one leaves 1, and any() still answers true until the outer one ends.
    Unasked() { ++alive; }
    ~Unasked() { --alive; }
    // A copy would not pass through the counting constructor but would still lower the count when
    // destroyed, so copying is forbidden.
    Unasked(const Unasked&) = delete;

    static bool any() { return alive > 0; }

private:
    // A plain int without a lock, so objects of this class belong on the main thread alone.
    static inline int alive = 0;
};

// The request functions turn their arguments into a message and pass it through sendDataToOnline
// to send, which decides whether it may go out. The reply comes back through process_Online_CMD,
// together with the context given at the start. The login flag is shared by all the dialogs about
// the connection and decides whether they appear.
class OnlineManager : public Object {
public:
    static OnlineManager* sharedManager();

    // The context waits with the request and is handed to the handler of its reply.
    template <class In, class Out>
    int sendDataToOnline(Command<In, Out> command,
                         const std::type_identity_t<In>& request,
                         std::any context = {}) {
        // The command alone fixes the message type, so callers can write the request as a braced
        // list. send gets a view of requestBody, which the next request overwrites; whoever keeps
        // the bytes longer must copy them.
        requestBody.clear();
        byte_array_t(&requestBody).write(request);
        return send(command, requestBody, std::move(context));
    }
    // For commands without a body: the frame is the head alone, and the reply's handler gets an
    // empty context.
    template <class Out> int sendDataToOnline(Command<no_body, Out> command) { return send(command, {}, {}); }

    // Result 0 leads to the handler found for the command. Any other result leads to the error
    // display and then to "REFUSED_NOTE", and the handler is not called.
    void process_Online_CMD(const Frame& reply, const std::any& context = {});

    // Ids 0 to 8 raise the player's own values; items are ignored.
    void addItem(u32 kind, i32 amount, bool heroOnly);

    // The login screens speak for themselves: no dialogs about the connection, and no reconnecting.
    void setInLoginUI(bool shown) { inLoginUI = shown; }

    void showOnlineTimeOutUI(); // also after connecting has failed
    void kickUserOfflineCbk();
    void onReconnectOnline();
    // Also turns the login flag on; here only setInLoginUI(false) turns it off again, and until
    // then the dialogs and reconnecting stay off.
    void onEnterLoginLayer();

    u32 getVersion() const { return version; }
    // The version goes into the check word of each frame, so a change applies to the requests sent
    // after it.
    void setVersion(u32 clientVersion) { version = clientVersion; }

    bool logsMessages = false; // every request and reply, field by field

    // While set, it gets the requests in place of the connection: for looking at screens without a server.
    std::function<void(u16 command, std::any context)> serverStandIn;

    // Session. A login with role 0 creates a role.
    int userLoginToOnline(u32 zoneId, u32 roleId, u16 roleType, std::string_view nickname);
    int userLoginExToOnline();
    void beginHeartbeat();
    void heartbeat();
    void answerNotice(); // a system message
    int getUserAttrToOnline();
    int getCreateRoleTime();
    int userAskForChangeUserName(std::string_view nickname);
    int userAddFeedback(u32 clientVersion, std::string_view contact, u32 kind, std::string_view text);
    int userGetFeedback();
    int userBindOpenId(std::string_view first, std::string_view second);

    // Bag
    int userGetPackageToOnline();
    int userGetItemListCountToOnline(const List<u32>& itemIds, int purpose); // which chooses the notification
    int userUseItem(u32 key, u32 itemId, u32 count, const Price& price = {});
    int userSwap(u32 swapId, u32 count);
    int userBuyItemToOnline(u32 itemId, u32 count);
    int userExpandPackageToOnline(u32 capacity);
    int userSellItemToOnline(u32 key, u32 itemId, u32 count);
    // The count is signed, unlike the u32 count of userUseItem, so a negative one arrives as it
    // was given.
    int userCheatItem(u32 itemId, i32 count);

    // Forging
    int equipmentWashToOnline(u32 mode, u32 key, u32 itemId);
    // Here mode comes last, in equipmentWashToOnline and userInlayGem first. All are u32, so the
    // compiler accepts arguments in the wrong order.
    int equipmentChangeToOnline(u32 roleId, u32 key, u32 itemId, u32 mode);
    int equipmentStrengthenToOnline(u32 key, u32 itemId, bool oneKey);
    int equipmentUpgradeToOnline(u32 key, u32 itemId, u32 goldCost);
    int equipmentWearToOnline(u32 itemId);
    int userPunchEquipment(u32 key, u32 itemId, u32 slot);
    int userInlayGem(u32 mode, u32 key, u32 itemId, u32 slot, u32 gemId);
    int userComposeGem(u32 gemId);
    int userComposeGemAll(u32 gemId);
    int userExtractBook(u32 mode, u32 patternId, u32 count);
    int userConvertEquipment(u32 key, u32 itemId);

    // Cultivation
    int userTrainToOnline(u32 roleId, u32 trainKind);
    int userTrainConfirmToOnline();
    int userGetSkillToOnline();
    int userUpgradeSkillToOnline(u32 skillId, u32 level);
    int userChangeSkillToOnline(u32 first, u32 second);
    int userUpgradeForce(bool firstKind, u32 value);
    int nerveUpgradeToOnline(u32 nerveKind, u32 targetLevel, bool oneKey);
    int getCDTimeToOnline(u32 kind);
    int cancelCoolDownToOnline(u32 kind, u32 goldCost);

    // Followers
    int userGetFollowerList();
    int userFollowerDrawCard(u8 drawKind, u8 drawCount, item_unit_t price);
    int userFollowerCollectReward(u32 atlasId, u32 awardIndex);
    // The flag comes first and position is a u8. A number passed by mistake as the flag turns into
    // true, and one above 255 as the position is cut to its low byte.
    int userFollowerOnBattle(bool on, u8 position, u32 followerId, u32 itemId);
    int userFollowerUpgrade(u32 followerId, u32 itemId, const List<follower_id_t>& materials);
    int userFollowerPromote(u32 followerId, u32 itemId, u32 materialFollowerId, u32 materialItemId);
    int userFollowerUpgradeSkill(u32 followerId, u32 skillLevel);
    int userFollowercompose(u32 itemId, bool useWild);
    int userFollowGetAtlasInfo();
    int userFollowerExchange(u32 targetId, u32 goldCost, const List<u32>& followerIds);
    int userDecomposeFollower(u32 first, u32 second);

    // Star stones
    int userGetStarList();
    int userAstrology(u32 drawMode, u32 astrologer);
    int userTransformStar(u32 starKey);
    int userAutoTransformStar(u32 qualityMask);
    int userEquipStar(u32 operation, u32 starKey, u32 slot);
    int userUpgradeStar(u32 starKey);
    int userCallAstrologer();

    // Flying sword, books and titles
    int userProcessSword(u32 operation);
    int uniqueKungFuChangeToOnline(u32 key, u32 itemId, u32 mode);
    int uniqueKungFuDeal(const List<package_book_t>& books, u8 dealMode);
    int getHeroTitle(u8 titleId);

    // Jars, stores and gift boxes
    int getPotListToOnline();
    int potUpgradeToOnline(u32 jarOption);
    int potClickToOnline(u32 jarCode);
    int userBuyHammer(u32 count);
    int userGetMagicStoreToOnline();
    int userBuyMagicItemToOnline(u32 position, u32 price, bool atGuild = false); // for contribution
    int userFlushMagicStoreToOnline();
    int userGetShopInfo(u32 shopKind, u32 page);
    int userBuyGoodsInShop(u32 goodsId, u32 count, const Price& price = {});
    int userGetGiftBoxInfo(u32 boxKind);
    int userRecieveGiftBox(u32 bonusKind, u32 boxId);

    // Battles
    int userBattleStart(u32 missionId, u32 fightPoint, u8 teamMode = 0, u32 friendId = 0);
    int battleOverToOnline(const BattleReport& report);
    int getCardPrizeToOnline(u32 missionId, u32 price, u32 slot);
    int userBallot(u32 ballotId);
    int userGetAllBattlePrize(const List<item_unit_t>& prizes); // that are left
    int userReviveInBattle(u32 silverCost, u32 goldCost);

    // Missions and energy
    int userGetMissionToOnline(u32 mapId, u32 chapterId);
    int userGetHardMissionToOnline(u32 mapId, u32 chapterId);
    int userGetBossMissionInfo(u32 value);
    int userResetBossMission(u32 value);
    int userGetMaxMissionList();
    int userGetMissionRecord(u32 missionId);
    int userBuyEneryToOnline(u32 goldCost);
    int userRecoverEneryToOnline();

    // Raids, tower and temple
    int userStartAutoBattle(u32 missionId, u32 times, int sweepKind);
    int userStopAutoBattle();
    int userGetRoundsBattle();
    int userSpeedAutoBattle(u32 goldCost);
    int userAutoBossBattle(u32 value);
    int userGetTowerInfo();
    int userAutoTowerBattle(u32 goldCost);
    int userResetTower();
    int userGetTempleActivityInfo();
    int userOneWaveEndIn(u32 wave, u32 hpRatio);
    int userGetTempleActivityPrize(u32 prizeKind, u32 prizeId);
    int userReviveInActivity();

    // Tasks
    int userGetTaskList();
    int userAcceptTask(u32 taskId);
    int userSetTask(u32 taskId, u32 progress);
    int userFinishTask(u32 taskId, u32 value);
    int userDropTask(u32 taskId);
    int userGetWantedTaskList();
    int userAcceptWantedTask(u32 taskId);
    int userUpgradeWantedTask(u32 taskId);
    int userSetWantedTaskFinish(u32 taskId);
    int userFinishWantedTask(u32 taskId, u32 value);
    int userRefreshWantedTask();
    // The arguments come to 4 + 4 + 2 + 2 + 12 = 24 bytes, as many as the three words and twelve
    // bytes that the hook loadTutorialValues takes.
    int userSetGuideStep(
        u32 stepWord1, u32 stepWord2, u16 subStep, u16 highHalf, const std::array<u8, 12>& stepBytes);

    // Daily counters and activities
    int getDailyEvent(u32 eventId, bool buyEnergy = false);
    int getEventCountToOnline(u32 eventId, bool buyEnergy = false);
    int userGetActivityInfo(const List<u32>& activityIds);
    int userGetActivityBulletinInfo();
    int userGetOneActivityBulletinInfo(u32 bulletinId);
    int userGetActivityBulletinInfoList(u32 value);
    int userGetActivityMsgLog(u32 value);
    int userSysMsgNoti();
    int userSetReadSysMsg(u32 msgId);
    int userBuyFundWithType(u32 fundType);

    // Bonuses
    int userGetPlatformBonusToOnline(u32 bonusType, u32 bonusId, const Price& price = {});
    int userGetNewbieBlueVipGift();
    int userGetLevelBlueVipGift(u32 level);
    int userGetDailyBlueVipLvGift();
    int userGetDialyYearBlueVipGift();
    int userLoginSignInToOnline(u32 value);
    int userGetCDKeyPrize(std::string_view code);
    int userGetQQVip(u32 value);

    // Farm, money tree and dice
    int userGetVillaInfo(u32 userId);
    // The reply names the land and the plant with the seconds left. Speeding up and harvesting
    // both ask for the plant id and the land id together, plant first, while here the land comes
    // second after the seed.
    int userPlant(u32 seedId, u32 landId);
    // The cost travels both ways: the request states the gold and the reply states it again beside
    // the land.
    int userSpeedPlant(u32 plantId, u32 landId, u32 goldCost);
    // The reply says what was gained as a kind and an amount: kind 3 with amount 20 is 20 power,
    // kind 0 with amount 500 is 500 silver.
    int userHavestPlant(u32 plantId, u32 landId);
    int userExpandLand(u32 landId);
    int userGetVillaState();
    // The reply gives silver and prestige with a multiplier: 1 is an ordinary shake, 2 already a
    // critical one.
    int userShakeMoneyTree(u32 value);
    int userActivityDice(u32 value);

    // Payment
    int userUpdatePayToken(std::string_view account,
                           std::string_view text1,
                           std::string_view text2,
                           std::string_view text3,
                           std::string_view text4);
    int userGetGoldBalance();
    int userGetOrderBillNo(u32 itemId);
    // The price is a float here, while the gold costs in this class are whole u32 values.
    int
    userGetOrderBillNoEx(u32 itemId, std::string_view productText, float price, std::string_view extraText);
    int userCheckPayBillNo(u32 billId, const std::string& billNo);
    int userGetBillNoList();
    int userCheck_Charge();
    int userCheckIAP(u32 billId, const std::string& billNo, const std::string& receipt);
    int getVipShopState();
    // Returns nothing, as the two functions after it do, so a caller cannot learn here whether a
    // request went out.
    void setGoldBalance(const gold_balance_t& gold);
    void queryBillInfos();
    void resetBillInfos();

    // Town and chat
    int userActionToOnline(float x, float y, u32 action, u32 community);
    // The reply pairs each user id it lists with an online flag, so answers can be matched by id
    // rather than by position.
    int userGetUsersOnlineStatus(const List<u32>& userIds);
    // In the reply the ultimate skill is one number, id * 1000 + level: 12005 is skill 12 at level
    // 5, found by dividing by 1000 and taking the remainder.
    int userGetOtherUser(u32 userId);
    int userGetOtherUserInOtherServer(u32 userId);
    int userHidePlayer(bool hidden);
    // What targetId means depends on the channel, a friend or a guild. The text travels in a
    // Str<255> field, so a longer one does not fit.
    int userChatToOnline(u32 channel, u32 targetId, std::string_view text);
    void showWelcomeMessage();

    // Friends
    int userGetFriendListToOnline(u32 listKind);
    int userAddFriendToOnline(u32 zoneId, u32 targetId, bool black);
    int userDelFriendToOnline(u32 zoneId, u32 targetId, bool black);
    int userDealFriendRequestToOnline(u32 userId, bool accept);
    int userRefuseFriendRequest(const List<u32>& userIds);
    int userFindUserFromNickToOnline(std::string_view nick);
    int userInviteInfo();
    int userByInviteCode(u32 inviteId);
    int useraddFriendListCode(const List<add_friend_info_t>& players);
    int userBuyRedHeart();
    int userGetMaxFightRole(std::string_view openId);
    // The account id comes before the user id, as in userTouchFriendForBouns. Both are u32, so a
    // swap compiles and names the wrong player.
    int userStartFriendFight(u32 accountId, u32 userId);
    // Result first, then target, the same order as in userOverArenaBattle and userOverKeapHorse;
    // the functions that start those fights begin with whom to fight.
    int userFinishedFriendFight(u32 result, u32 target);
    int userTouchFriendForBouns(u32 accountId, u32 userId);
    int userSendEnergyToQQFriend(u32 accountId);
    // The parameters narrow silently: a variable holding 256 passed as msgKind arrives as 0, and
    // 65536 as a gift count does too.
    int userGetEnergyByQQFriend(u32 msgId, u8 msgKind, u8 friendKind, u16 platformGifts, u16 gameGifts);
    int userGetFriendMsgCnt();
    int userGetFriendMsgList();
    int userGetSendEnergyList();

    // Arena and rankings
    int userGetArenaInfo();
    int userGetArenaTop100(u32 page);
    int userGetArenaFile();
    int userGetWorshipInfo();
    int userWorshipTop(u32 topIndex);
    int userStartArenaBattle(u32 targetId, u32 fightPoint);
    int userOverArenaBattle(u32 result, u32 target);
    int userGetArenaRankPrize(u32 prizeKind, u32 prizeIndex);
    int userGetRankInfo(u32 rankKind);

    // Teams
    int userGetTeamList(u32 missionId);
    // The reply carries just the new team's id, so the caller must remember which mission it was
    // made for.
    int userCreateTeam(u32 missionId);
    int userRecruitTeamMember();
    // The reply repeats the user id, which tells which member to take off the list.
    int userKickOutTeamMember(u32 userId);
    // The team's id alone is not enough, the message also names the mission. The ids in
    // team_info_t are u16 and widen without loss. The reply brings all members, so no second
    // request is needed to show the room.
    int userJoinTeam(u32 teamId, u32 missionId);
    int userQuitTeam();
    int userTeamStartBattle();
    int userGetPlayerFightInfo(u32 userId);
    int getInviteTeamFriendList();

    // Escorts
    int userChooseHorse();
    int userRefreshHorse(u32 mode);
    int userGetEscortInfo(u32 more);
    int userEscortCombatInfo();
    int userStartKeapHorse(u32 targetId);
    int userOverKeapHorse(u32 result, u32 target);
    int userGetEscortUserInfo(u32 userId);
    int userStartEscort();
    int userEscortGift();
    int userEscortExistsGift();

    // Bosses
    int userGetWorldBossInfo(u32 bossKind);
    // The flag stands between two u32 values and converts silently: a boss kind of 3 passed second
    // would arrive as true.
    int userWorldBossBTLStart(u32 reviveGold, bool inFull, u32 bossKind);
    int userWorldBossBTLOver(u32 result, u32 bossKind);
    int userWorldBossOverNoti();
    int userCheckWorldBoss(u32 bossKind, bool lookOnly);
    int userUnionBossStateAndRank();
    int userUnionBossReward();

    // Guilds
    int userGetUnionRankList();
    int userGetUnionApplyList();
    int userSearchUnionByName(std::string_view name);
    int userCreateUnionWithName(std::string_view name);
    int userApplyToJoinUnionByUnionId(const guild_simpl_t& guild);
    int userGetApplyRequestList();
    // The flag is named for refusing, while that of userDealFriendRequestToOnline is named for
    // accepting, so true has the opposite sense in the two.
    int userDealApplyRequestForOtherUser(u32 userId, bool refuse);
    int userAssignNewPositionForOthers(u32 userId, u32 post);
    int userExpelUnionMemberWithUserId(u32 userId);
    int userDismissOwnUnion();
    int userQuitUnion();
    int userSetNewBulletinForOwnUnion(std::string_view text);
    int userGetUnionDetailInfoWithUnionId(); // always the player's own
    int userGetMembersInfoList();
    int userGetUnionMsgLog(u32 logKind, u32 page);
    int userUnionContribute(u32 donationKind);
    int userLearnNewUnionSkill(u32 skillId);
    int userGuildImpeachLeader();
    int userAskForChangeName(std::string_view name);

private:
    OnlineManager();

    // Both forms of sendDataToOnline end here, so the rule that nothing overtakes the login, the
    // refusal note and the logging hold for whatever they send.
    int send(u16 command, std::span<const u8> body, std::any context);
    void showError(const Frame& reply);

    u32 version;
    // While true, a time-out gives only a tip, a kick opens no box, and onReconnectOnline does
    // nothing.
    bool inLoginUI = false;
    std::vector<u8> requestBody; // kept, so that a short request allocates nothing
};
