/*
 * Follows the one raid that the server runs for the player. A reply to a start goes through
 * begin(), which stores the first rounds and opens their panel; a timed raid then asks for its
 * state, and onGetPrize() starts the local clock from the answer. Whenever the clock passes the
 * end of a round, updateTimer() stops it and asks again, until a reply with no fights left ends
 * the raid. The prizes outlast that end, and are cleared by the next raid or when the player is
 * gone.
 */
#include "Community/Mission/RaidManager.h"

#include "Community/Mission/CCBRaidsLayer.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "Rules/MissionRules.h"
#include "TimerManager.h"
#include "Utility/LocalLanguage.h"
#include "engine/timers.h"

#include <cmath>

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

RaidManager* RaidManager::sharedInstance() {
    static auto* const instance = forever(new RaidManager);
    return instance;
}

RaidManager::RaidManager()
    : starts("AUTOBATTLESTART_NOTE", this, &RaidManager::onStartPrize),
      bossSweeps("AUTO_BATTLE_BOSS_NOTE", this, &RaidManager::onEliteStartRaids),
      finishedRounds("GETROUNDSBATTLE_NOTE", this, &RaidManager::onGetPrize),
      speedUps("SPEEDBATTLE_NOTE", this, &RaidManager::onSpeedGetPrize),
      stops("AUTOBATTLEEND_NOTE", this, &RaidManager::onStopped),
      refusals("REFUSED_NOTE", this, &RaidManager::onRefusal),
      playerGone("PLAYER_GONE_NOTE", this, &RaidManager::forget) {
    TimerManager::getInstance()->addTimerDelegate(this);
    setRun(false);
}

// What the player does

bool RaidManager::canRaid() {
    // More than a question: during a raid it also offers the player to stop it, so call it only in
    // answer to something he did.
    if (counter == 0) return true;

    if (const MissionConf_t* mission = GameData::getBattleMission(missionId)) {
        QzTopLayer::getInstance()->showOKCancelMsgBox(
            formatLocalString("str_stop_raid_confirm", mission->name, curRound, num),
            Align::centre,
            formatLocalString("str_in_raid", mission->name),
            getLocalString("default_ok_text"),
            getLocalString("default_cancel_text"),
            {this, &RaidManager::onStopRaid});
    }
    return false;
}

bool RaidManager::requestRaid(u32 mission, u32 rounds, bool paid) {
    if (!canRaid() || OnlineManager::sharedManager()->userStartAutoBattle(mission, rounds, paid) <= 0)
        return false;
    // Changed only once the request is out, because until then it names the mission of the raid
    // before, which onShowPrize() still shows. True means asked, not yet granted.
    missionId = mission;
    return true;
}

void RaidManager::onStopRaid() { OnlineManager::sharedManager()->userStopAutoBattle(); }

void RaidManager::onShowPrize() {
    const MissionConf_t* const mission = GameData::getBattleMission(missionId);
    if (raidsLayer || !mission) return;

    raidsLayer = QzTopLayer::getInstance()->showPopup<CCBRaidsLayer>();
    // Hands over all rounds so far, so a panel opened late still shows the early ones. Later
    // rounds reach it through take().
    if (raidsLayer) raidsLayer->setBattleResult(*mission, prizes);
}

// The count-down

void RaidManager::startRaid(int seconds, int roundsLeft, int currentRound) {
    counter = seconds;
    num = roundsLeft;
    curRound = currentRound;
    setRun(true);
    post("RAIDSTATUE", true);
}

void RaidManager::stopRaid() {
    counter = num = curRound = 0;
    setRun(false);
    // An askAgain() still pending would ask about a raid that is over.
    unschedule(this, &RaidManager::askAgain);
    post("RAIDSTATUE", false);
}

void RaidManager::forget() {
    prizes.clear();
    stopRaid();
}

void RaidManager::updateTimer(float seconds) {
    constexpr int round = MissionRules::secondsPerRound;
    counter = std::max(counter - int(std::lround(seconds)), 0);
    // The time left, in rounds and rounded up, must match the rounds left. If a round took 60
    // seconds and 3 were left, 121 seconds would still give 3, but 120 gives 2, so a round is over
    // and its prizes are fetched.
    if ((counter + round - 1) / round != num) askForRounds();
}

// The clock stands until the reply brings the server's own count.
void RaidManager::askForRounds() {
    // `num` stays as it is until the reply, so a running clock would find the same mismatch at
    // each tick and ask again each time.
    setRun(false);
    OnlineManager::sharedManager()->userGetRoundsBattle();
}

// Without that reply the raid would never end, and bar every fight. After a lost line the login asks.
void RaidManager::onRefusal(const Refusal* refusal) {
    if (refusal && refusal->denies(Cmd::getRaidRounds)) scheduleFree(this, &RaidManager::askAgain, after(5));
}

void RaidManager::askAgain() {
    if (GameManager::sharedInstance()->getSceneType() != SceneType::login) askForRounds();
}

// Replies

void RaidManager::onStartPrize(const cli_user_start_auto_battle_out* reply) {
    if (reply) begin(reply->state == 1, reply->fights);
}

void RaidManager::onEliteStartRaids(const cli_user_auto_boss_battle_out* reply) {
    if (reply) begin(reply->state == 1, reply->fights);
}

void RaidManager::begin(bool timed, const Rounds& rounds) {
    // The old panel has to go first, since onShowPrize() opens none while one is there. The rounds
    // are taken before it opens, so that it starts with them.
    if (raidsLayer) raidsLayer->removeFromParent();
    prizes.clear();
    take(rounds);
    onShowPrize();
    if (timed) askForRounds();
    else askForBossFights();
}

void RaidManager::onGetPrize(const cli_user_get_rounds_battle_out* reply) {
    if (!reply) return;
    // Gives the mission of a raid that was already running at login. It comes before
    // askForBossFights(), which looks at missionId; 0 leaves the known one in place.
    if (reply->mission_id != 0) missionId = reply->mission_id;
    take(reply->fights);
    askForBossFights();

    // Keeps the numbers positive as int, with room for the sum in updateTimer(). 3000000000
    // becomes 1073741824.
    const auto counted = [](u32 number) { return int(std::min(number, 1u << 30)); }; // whatever a server says
    if (reply->fights_left != 0)
        return startRaid(
            counted(reply->seconds_left), counted(reply->fights_left), counted(reply->current_fight));
    stopRaid();
    // An open panel already shows the last rounds, so the tip is for a player who has closed it.
    if (!raidsLayer) showLocalTip("str_raid_finished");
}

void RaidManager::onSpeedGetPrize(const cli_user_speed_auto_battle_out* reply) {
    if (!reply) return;
    take(reply->fights);
    askForBossFights();
    stopRaid();
}

// Each login without a raid says so too.
void RaidManager::onStopped() {
    // Must look at `num` before stopRaid() sets it to 0.
    if (num > 0) askForBossFights();
    stopRaid();
}

void RaidManager::take(const Rounds& rounds) {
    if (rounds.empty()) return;
    prizes.insert(prizes.end(), rounds.begin(), rounds.end());
    if (raidsLayer) raidsLayer->addBattlePrize(rounds);
}

// How many are left today: a server may count them as the raid begins, or by its rounds.
void RaidManager::askForBossFights() {
    if (MissionRules::isElite(missionId)) OnlineManager::sharedManager()->userGetBossMissionInfo(1);
}

namespace {

// The town's sign of a running raid: it shows the time left, and opens the panel of the rounds.
class RaidsNode : public LayoutPanel<RaidsNode, Node> {
public:
    static constexpr auto layoutFile = "CCBRaidsResource/RaidsNode.ccbi";

private:
    CCB_NODES(Label, LblRaidTime)
    CCB_SELECTORS(onShowPrize)
    CCB_OBSERVE("RAIDSTATUE", update)

    void loadLayer() override {
        setButtonPriorities(this, -8);
        update();
        // RAIDSTATUE is posted only when a raid starts or stops, so the time has to be renewed by
        // this.
        schedule(this, &RaidsNode::update, every(1));
    }

    void update() {
        const RaidManager& raid = *RaidManager::sharedInstance();
        // Goes by the rounds left, not the seconds, so the sign stays while the clock stands at 0
        // and waits for the server.
        visible = raid.getNum() > 0;
        // 754 seconds give 12 and 34.
        LblRaidTime->text =
            formatLocalString("str_raid_time", raid.getCounter() / 60 % 60, raid.getCounter() % 60);
    }

    void onShowPrize() { RaidManager::sharedInstance()->onShowPrize(); }
};

} // namespace

CCB_PANEL(RaidsNode)
