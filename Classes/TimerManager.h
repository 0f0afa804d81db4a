// The town's one-second clock: it moves the server time, counts down bonuses, the farm and labels, and ticks
// its delegates. It runs while it is on stage, as a child of the town; the time spent in a battle or in the
// background is made up for when it returns. Main thread only.
#pragma once

#include "TimerDelegate.h"
#include "TimerNode.h"
#include "engine/notifications.h"

struct cli_user_get_villa_info_out;

class TimerManager : public Node {
public:
    static TimerManager* getInstance();

    void addTimerDelegate(TimerDelegate* delegate, Node* parent = nullptr);
    void removeTimerDelegate(TimerDelegate* delegate);

    // Count-downs. One whose parent is gone goes too.
    void setCountDownLabel(Node* parent, Label* label, const std::string& format, int seconds);
    void setTimerNode(TimerNode* entry);
    void removeCountDownLabel(const Node* parent); // all of that parent

    // Without a format it shows 01:02:03.
    static void showTimeWithFormat(Label* label, const std::string& format, kTime_Format type, int seconds);

    void synchServerTime(std::uint32_t time); // as the server has just told it

    // What the login brings.
    void synchTime(int bonusSeconds, int bonusId, int dialId, int doubleExpSeconds);

    // The gifts for staying online: the next one's number (0: none is left), and the seconds until it is due.
    int getOnlineBonusID() const { return onlineBonusId; }
    void setOnlineBonusID(int id) { onlineBonusId = id; }
    int getOlineBonusTimer() const { return onlineBonusTimer; }
    void setOlineBonusTimer(int seconds) { onlineBonusTimer = seconds; }
    static int getOnlineTimerByID(int id); // the whole wait for that gift

    int getDoubleExpTimer() const { return doubleExpTimer; }
    void setDoubleExpTimer(int seconds) { doubleExpTimer = seconds; }
    int getLuckyDialID() const { return luckyDialId; }
    void setLuckyDialID(int id) { luckyDialId = id; }
    int getActivityTime() const { return activityTime; } // the server time of its end; 0: none runs
    void setActivityTime(int time) { activityTime = time; }

    // The farm: the seconds until the next plot is ripe, 0 when none grows.
    int getFarmlandTimer() const { return farmlandTimer; }
    void setFarmlandTimer(int seconds); // keeps the earlier one
    bool getHasHarvest() const { return hasHarvest; }
    void setHasHarvest(bool ripe) { hasHarvest = ripe; }
    void synchFarmlandTime(); // asks the server, if the player has a farm

    // For the way into the background, and back.
    void recordLeaveTime();
    void calculateTime();

private:
    friend class TimerDelegate;
    TimerManager() = default;

    void onEnter() override;
    void onExit() override;

    void update(float seconds);
    void updateOnlineBonusTimer(int seconds);
    void updateCountDowns(int seconds);
    void updateServerTime(int seconds);
    void updateFarm(int seconds);
    void noticeUI(Node* parent, Label* label);
    void synchFarmlandTimeCbk(const cli_user_get_villa_info_out* villa);

    std::vector<TimerDelegate*> delegates;
    std::vector<Ref<TimerNode>> countDowns;
    std::optional<Observer> villaObserver; // while on stage

    int onlineBonusId = 0, onlineBonusTimer = 0;
    int doubleExpTimer = 0;
    int luckyDialId = 0;
    int activityTime = 0;
    int farmlandTimer = 0;
    bool hasHarvest = false;

    std::optional<std::int64_t> leaveTime; // since when the clock stands
    int secondsAway = 0;                   // which the next tick hands on
    std::int64_t lead = 0;                 // of the calendar, as it last ticked or returned
    std::optional<std::int64_t> synchedAt; // when the server last told its time, if since the last tick
};
