/*
 * Receives what happens on the connection and the server's replies, and hands them to whoever
 * shows them. Replies for a battle go straight to the running battle and are dropped when there is
 * none. Replies for panels become named notifications, mostly with a list of ints, so the panels
 * need not be known here. After a connection the chosen role is logged in, and loginToOnlineSucc()
 * then picks the scene from the community the player was in.
 */
#include "LoginLayer/LogicManager.h"

#include "Community/CommunityLayer.h"
#include "Controlls/QzTopLayer.h"
#include "GameHooks.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/GameManager.h"
#include "Network/CMDProcessor.h"
#include "Network/Messages/Battle.h"
#include "Network/Messages/Cultivation.h"
#include "Network/Messages/Forging.h"
#include "Network/Messages/Session.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "Rules/CostFormulas.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "engine/clock.h"
#include "engine/notifications.h"
#include "engine/random.h"

namespace {

using BattleOutcome::lost, BattleOutcome::won, BattleOutcome::wonOutright;
enum WantedDeed { wantedMission = 2, wantedElite = 13 };

RunningBattle* runningBattle() { return GameManager::sharedInstance()->getBattleLayer(); }

void countVictory(WantedDeed deed, int missionId) {
    UserDataEx::shareInstance()->execWantedTask(deed, 1);
    UserDataEx::shareInstance()->setActiveDgreeValue(MissionRules::activityOf(missionId), 1);
}

template <class... Numbers> void postNumbers(const char* name, Numbers... numbers) {
    // The casts are needed because braces refuse a narrowing from u32 to int. Listeners get bare
    // numbers, so the order of the arguments is a contract with them.
    post(name, std::vector<int>{int(numbers)...});
}

} // namespace

LogicManager* LogicManager::shareLogicManager() {
    static auto* const instance = forever(new LogicManager);
    return instance;
}

LogicManager::LogicManager() { Random::seed(Clock::milliseconds()); }

// The session

void LogicManager::connectOnlineSuccess() {
    const UserData* const user = UserData::sharedInstance();
    // Without a chosen role, as after GameManager::leaveServer(), a new connection logs nobody in.
    if (user->loginRoleId >= 1)
        OnlineManager::sharedManager()->userLoginToOnline(user->zoneId, user->loginRoleId, 0, "");
}

void LogicManager::disconnectOnlineOnBattle() {
    if (RunningBattle* const battle = runningBattle()) battle->status.disconnected = true;
}

void LogicManager::loginToOnlineSucc() {
    OnlineManager* const online = OnlineManager::sharedManager();
    const CommunityLayer* const town = GameManager::sharedInstance()->getCommunityLayer();
    // Taken before enterCommunity() below, which builds a town in any case. Asked afterwards, even
    // a first login would show the tip about the lost line.
    const bool wasPlaying = town || runningBattle();
    const u32 community = UserData::sharedInstance()->getCurCommunityID();
    switch (community) {
    case UserData::worldBossMap:
        // At a boss the scene is not chosen here: the server is first asked about the boss, and a
        // refusal comes back through onRefusal().
        online->userCheckWorldBoss(UserData::atWorldBoss, false);
        break;
    case UserData::guildBossMap:
        online->userCheckWorldBoss(UserData::atGuildBoss, false);
        break;
    default:
        // A town that already shows this community is left standing. From the login, or from a
        // battle, there is no town, so one is entered.
        if (!town || town->communityId != community) GameManager::sharedInstance()->enterCommunity();
        if (wasPlaying) showLocalTip("line_was_lost");
    }
}

// Whoever was at a boss when he left has no scene until he is told that it still stands, or not told.
void LogicManager::onRefusal(const Refusal* refusal) {
    GameManager* const game = GameManager::sharedInstance();
    const UserData* const user = UserData::sharedInstance();
    // Takes in every community numbered from worldBossMap upwards. The test for the login scene
    // keeps a refusal from moving a player who already has a town or battle.
    const bool waits = game->getSceneType() == SceneType::login && user->loginRoleId != -1 &&
                       user->getCurCommunityID() >= UserData::worldBossMap;
    if (waits && refusal && refusal->command == Cmd::checkBoss) game->exitWorldBossCommunity(false);
}

void LogicManager::enterForeground() {
    const UserData* const user = UserData::sharedInstance();
    // Without a role nothing follows, not even the notification at the end.
    if (user->loginRoleId == -1) return;

    // A battle that is still being fought needs no server, and is not disturbed.
    const RunningBattle* const battle = runningBattle();
    // Once its result is in, a battle needs the server just as the town does.
    const bool needsServer =
        GameManager::sharedInstance()->getCommunityLayer() || (battle && battle->status.resultReceived);

    CMDProcessor* const processor = CMDProcessor::sharedInstance();
    const bool isOnline = isConnected(processor->getConnectStatus());
    if (isOnline) OnlineManager::sharedManager()->heartbeat(); // it may be another day
    if (needsServer && !isOnline) {
        QzTopLayer* const overlay = QzTopLayer::getInstance();
        // The sending is itself the test: a result above 0 counts as sent. Otherwise a connection
        // is asked for, unless a box is already up, which is then left alone.
        const bool sent = OnlineManager::sharedManager()->sendDataToOnline(Cmd::keepAlive) > 0;
        if (!sent && !overlay->HasShowAnyKindOfBox()) {
            processor->setConnectStatus(ConnectStatus::connectWanted);
            overlay->ShowWaiting();
        }
    } else if (needsServer && user->getEnery() < user->getMaxEnery()) {
        // Reached only while connected; without a connection the branch above has been taken.
        gameHooks().requestEnergyRecovery(); // it has grown while its count-down stood still
    }
    post("ENTERFOREGROUND_NOTE");
}

// Replies for the battle

void LogicManager::battleOverToOnlineSucc(const cli_user_battle_over_out& reply) {
    RunningBattle* const battle = runningBattle();
    if (!battle) return;
    // Set for every outcome, a defeat included; enterForeground() reads it.
    battle->status.resultReceived = true;

    const u32 type = reply.mission_kind, outcome = reply.outcome;
    // An outcome that is neither a win nor a loss calls no end of battle for the mission kinds
    // that test this; they only ask for the attributes. Temple, team and guild war instead treat
    // everything but a loss as a win.
    const bool isWon = outcome == won || outcome == wonOutright;
    // The scene's value is the mission that enterBattleLayer() was given, so it must be read while
    // the battle scene still stands.
    const int missionId = GameManager::sharedInstance()->getSceneValue();
    const auto requestAttributes = [] { OnlineManager::sharedManager()->getUserAttrToOnline(); };

    switch (type) {
    case MissionKind::normal:
    case MissionKind::hard:
    case MissionKind::treasure:
        requestAttributes();
        if (outcome == lost) battle->onBattleLose(type);
        if (!isWon) break;
        battle->onBattleWin(reply);
        countVictory(wantedMission, missionId);
        break;

    case MissionKind::elite:
        requestAttributes();
        if (outcome == lost) battle->onBattleLose(type);
        if (!isWon) break;
        countVictory(wantedElite, missionId);
        // The count and the news of the highest elite mission go out before the battle is told of
        // its victory.
        featureHooks().maxEliteMissionChange(UserDataEx::shareInstance()->getMaxEliteMission());
        battle->onBattleWin(reply);
        break;

    case MissionKind::tower:
        requestAttributes();
        if (outcome == lost) battle->onTowerBattleLose();
        // Stricter than the other kinds: a plain win neither reaches the battle nor counts as a
        // victory here.
        if (outcome != wonOutright) break;
        battle->onBattleWin(reply);
        countVictory(wantedMission, missionId);
        break;

    case MissionKind::temple:
        requestAttributes();
        if (outcome == lost) battle->onBattleLose(type);
        else battle->onTempleWin();
        break;

    case MissionKind::team:
        // Has one call for both results: the flag is false only for a loss, and the rewards are
        // passed along either way.
        battle->onTeamBattleEnd(outcome != lost, reply.rewards);
        requestAttributes();
        break;

    case MissionKind::guildWar:
        requestAttributes();
        if (outcome == lost) battle->onBattleLose(type);
        else battle->onBattleWin(reply);
        break;
    }
}

void LogicManager::getCardPrizeToOnlineSucc(const item_unit_t& prize, bool bagFull) {
    if (RunningBattle* const battle = runningBattle()) battle->onGetCardPrize(prize, bagFull);
}

// Replies for panels

void LogicManager::equipmentWashToOnlineSucc(const package_equipment_t& piece) {
    // Flattens the pairs into one list: kinds 3 and 7 with the values 50 and 20 become 3, 50, 7,
    // 20, to be read in steps of two. A piece without attributes still posts, with an empty list.
    std::vector<int> kindsAndValues;
    for (const auto& [kind, value] : piece.attach_attrs) {
        kindsAndValues.push_back(kind);
        kindsAndValues.push_back(value);
    }
    post("EQUIPMENT_WASH_SUCC_NOTE", kindsAndValues);
    post("ATTRBITECHANGE_NOTE");
}

void LogicManager::equipmentUpgradeToOnlineSucc(const cli_user_upgrade_equipment_out& reply) {
    postNumbers("EQUIPMENT_UPGRADE_SUCC_NOTE", reply.new_key, reply.new_item_id, reply.strengthen_level);
}

void LogicManager::nerveUpgradeToOnlineSucc(const cli_user_upgrade_nerve_out& reply) {
    postNumbers("NERVE_UPGRADE_SUCC_NOTE",
                reply.nerve_cost,
                reply.gold_cost,
                reply.level_gain,
                reply.cd_seconds,
                reply.success);
}

void LogicManager::getCDTimeToOnlineSucc(u32 kind, u32 locked, u32 seconds) {
    // Each kind of cooldown has a notification of its own, with the lock first and the seconds
    // second. Other kinds are ignored.
    if (kind == LIB_FORMULA::strengthenCooldown)
        postNumbers("GET_EQUIPMENT_STRENGTHEN_CD_SUCC_NOTE", locked, seconds);
    if (kind == LIB_FORMULA::nerveCooldown) postNumbers("GET_NERVE_UNGRADE_CD_SUCC_NOTE", locked, seconds);
}

void LogicManager::cancelCoolDownToOnlineSucc(u32 kind) {
    // Carries no numbers: the name alone says which cooldown was cancelled. As above, other kinds
    // post nothing.
    if (kind == LIB_FORMULA::strengthenCooldown) post("EQUIPMENT_STRENGTHEN_COOL_DOWN_SUCC_NOTE");
    if (kind == LIB_FORMULA::nerveCooldown) post("NERVE_UPGRADE_COOL_DOWN_SUCC_NOTE");
}

void LogicManager::equipmentStrengthenToOnlineSucc(u32 first, u32 second, u32 third) {
    postNumbers("EQUIPMENT_STRENGTHEN_SUCC_NOTE", first, second, third);
}

void LogicManager::userCheatItemSucc() { post("CHEAT_ITEM_NOTE"); }
