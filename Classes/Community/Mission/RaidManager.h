// The one raid that can run at a time: the server fights a mission for the player, a round a minute or, for
// gold, all at once. This counts its time down, asks for each round when it is due, keeps what the rounds
// have brought, and posts "RAIDSTATUE" with whether it runs.
//
//     if (!RaidManager::sharedInstance()->canRaid()) return;        before any other raid; fights: mayFight()
#pragma once

#include "Network/Messages/Raid.h"
#include "TimerDelegate.h"
#include "engine/notifications.h"

class CCBRaidsLayer;
struct Refusal;

class RaidManager : public Object, public TimerDelegate {
public:
    static RaidManager* sharedInstance();

    bool canRaid(); // while one runs, it offers to stop that instead

    bool requestRaid(u32 missionId, u32 rounds, bool paid); // false when nothing was sent
    void onStopRaid();                                      // asks the server; its reply ends the raid
    void onShowPrize(); // opens the panel of the rounds, unless it is open

    // The state, as the server tells it
    void startRaid(int seconds, int roundsLeft, int currentRound);
    void stopRaid();

    u32 getMapID() const { return missionId; } // the mission that is raided, or was last
    int getCounter() const { return counter; } // seconds until the end; 0: none runs
    int getNum() const { return num; }         // rounds left
    int getCurRound() const { return curRound; }

    void updateTimer(float seconds) override;

private:
    using Rounds = std::vector<auto_battle_t>;

    RaidManager();
    void forget();

    void askForRounds();
    void onRefusal(const Refusal* refusal);
    void askAgain();

    void onStartPrize(const cli_user_start_auto_battle_out* reply);
    void onEliteStartRaids(const cli_user_auto_boss_battle_out* reply);
    void onGetPrize(const cli_user_get_rounds_battle_out* reply);
    void onSpeedGetPrize(const cli_user_speed_auto_battle_out* reply);
    void onStopped();
    void begin(bool timed, const Rounds& rounds);
    void take(const Rounds& rounds);
    void askForBossFights();

    u32 missionId = 0;
    int counter = 0, num = 0, curRound = 0;
    Rounds prizes;
    Weak<CCBRaidsLayer> raidsLayer;

    Observer starts, bossSweeps, finishedRounds, speedUps, stops, refusals, playerGone;
};
