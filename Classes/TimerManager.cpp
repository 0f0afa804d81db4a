/*
 * Drives the town's clocks from one tick a second: update() works out the time passed and feeds it
 * to the bonuses, the label count-downs, the server time, the farm and then the delegates. An
 * absence runs from recordLeaveTime() to calculateTime(), which shortens the count-downs at once
 * and leaves the seconds in secondsAway, for the next tick to pass to the server time and the
 * delegates. A sleep of the machine shows as growth of lead, the distance between the calendar and
 * the engine's clock.
 */
#include "TimerManager.h"

#include "GameHooks.h"
#include "ResourcesManager/Functions.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "Utility/Saturating.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/timers.h"

#include <cmath>

namespace {

// Stops at 0, however large the step, so a long absence cannot leave a negative timer.
void countDown(int& timer, int seconds) { timer = timer > seconds ? timer - seconds : 0; }

// Milliseconds, which grow while the whole machine sleeps: the calendar goes on, but no frame's time step.
i64 calendarsLead() { return Clock::milliseconds() - std::llround(Clock::elapsed() * 1000); }

// A lead grown from 5000 to 65000 means 60 seconds asleep; a calendar that was set back counts as
// 0.
i64 secondsSlept(i64 leadBefore) { return std::max<i64>(calendarsLead() - leadBefore, 0) / 1000; }

// A panel that was closed in this frame is still among the delegates.
bool isListening(TimerDelegate* delegate) {
    // A delegate need not be an Object: the cast then gives null, and it counts as listening.
    const auto* object = dynamic_cast<Object*>(delegate);
    return !object || !object->isClosed();
}

} // namespace

TimerManager* TimerManager::getInstance() {
    static auto* const instance = forever(new TimerManager);
    return instance;
}

void TimerManager::onEnter() {
    Node::onEnter();
    // Comes after the base class has entered, because calculateTime() makes up for an absence only
    // while isOnStage().
    calculateTime();
    schedule(this, &TimerManager::update, every(1));
    villaObserver.emplace("GET_VILLA_INFO_NOTE", this, &TimerManager::synchFarmlandTimeCbk);
}

void TimerManager::onExit() {
    villaObserver.reset();
    unschedule(this, &TimerManager::update);
    recordLeaveTime();
    Node::onExit();
}

// The tick

void TimerManager::update(float seconds) {
    seconds += float(secondsSlept(lead)); // a laptop's lid was closed
    lead = calendarsLead();
    // Taken before the absence replaces seconds, since calculateTime() has already charged that to
    // the count-downs. After 90 seconds away, an ordinary tick gives them 1, but the server time
    // and the delegates 90.
    const int passed = truncated<int>(seconds);
    if (const int away = std::exchange(secondsAway, 0); away > 1) seconds = float(away);

    updateOnlineBonusTimer(passed);
    updateCountDowns(passed);
    updateServerTime(truncated<int>(seconds));
    updateFarm(passed);

    // By index: a delegate may add or remove others.
    for (std::size_t i = 0; i < delegates.size(); ++i) {
        TimerDelegate* const delegate = delegates[i];
        if (delegate->getRun() && isListening(delegate)) contained([&] { delegate->updateTimer(seconds); });
    }
}

void TimerManager::updateOnlineBonusTimer(int seconds) {
    countDown(onlineBonusTimer, seconds);
    countDown(doubleExpTimer, seconds);
}

void TimerManager::updateCountDowns(int seconds) {
    // Only entries with removeSelf leave after finishing; the others stay at -1, where
    // setTimerCount() can start them again.
    std::erase_if(countDowns, [](const TimerNode* entry) {
        return entry->isOrphaned() || (entry->getTimerCount() < 0 && entry->getRemoveSelf());
    });

    // A copy, since whoever is told of an end may add and remove entries.
    for (const Ref<TimerNode>& entry : std::vector(countDowns)) {
        Node* const parent = entry->getTimerParent();
        Label* const label = entry->getTimerLabel();
        const int count = entry->getTimerCount();
        // An overTimer() earlier in this loop may have removed the entry; the copy still holds it,
        // but it must not be shown or announced.
        const bool wasRemoved = std::ranges::find(countDowns, entry) == countDowns.end();
        if (!parent || !label || count < 0 || wasRemoved) continue;

        const int left = std::max(count - seconds, 0);
        // Zero is shown for one tick before the end is told: 1 becomes 0, and the next tick turns
        // 0 into -1 and calls noticeUI(). The count is stored first, so that overTimer() can set a
        // new one.
        entry->setTimerCount(count > 0 ? left : -1);
        showTimeWithFormat(label, entry->getTimerFormat(), entry->getTimerFormatType(), left);
        if (count == 0) noticeUI(parent, label);
    }
}

// The server's time

void TimerManager::synchServerTime(u32 time) {
    UserDataEx::shareInstance()->serverTime = time;
    synchedAt = Clock::now();
}

// After 90 seconds away, with the server's time told 10 seconds ago, only those 10 are added. The
// note of when it was told is used up by each tick, also by an ordinary one.
void TimerManager::updateServerTime(int seconds) {
    // Keep-alives go on during a battle: what they have counted already must not count again.
    if (const auto told = std::exchange(synchedAt, {}); told && seconds > 1)
        seconds = int(std::clamp<i64>(Clock::now() - *told, 0, seconds));

    UserDataEx* const ex = UserDataEx::shareInstance();
    ex->serverTime += u32(seconds);
    if (activityTime != 0 && ex->serverTime >= u32(activityTime)) {
        // Cleared so that the end is posted once.
        activityTime = 0;
        ex->activityFlag = 0;
        post("HAS_DAILY_NOTE");
    }
}

// Delegates

TimerDelegate::~TimerDelegate() { std::erase(TimerManager::getInstance()->delegates, this); }

void TimerManager::addTimerDelegate(TimerDelegate* delegate, Node* parent) {
    if (!delegate) return logLine("%s : %s", "addTimerDelegate", "Time Delegate is Null!");
    delegate->setTimerParent(parent);
    delegates.push_back(delegate);
}

// Takes out one entry, and ignores a delegate that is not in the list.
void TimerManager::removeTimerDelegate(TimerDelegate* delegate) {
    if (const auto found = std::ranges::find(delegates, delegate); found != delegates.end())
        delegates.erase(found);
}

void TimerManager::noticeUI(Node* parent, Label* label) {
    // Parents are compared, not labels, and only the first delegate registered with this parent is
    // told.
    const auto found = std::ranges::find(delegates, parent, &TimerDelegate::getTimerParent);
    if (found != delegates.end() && isListening(*found))
        contained([&] { (*found)->overTimer(parent, label); });
}

// Count-downs

void TimerManager::setCountDownLabel(Node* parent, Label* label, const std::string& format, int seconds) {
    // The entry keeps its default format type, so a format given here needs places for hours,
    // minutes and seconds. It also stays listed after its end, until its parent goes or
    // removeCountDownLabel() is called.
    TimerNode* const entry = TimerNode::create();
    entry->setTimerParent(parent);
    entry->setTimerLabel(label);
    entry->setTimerFormat(format);
    entry->setTimerCount(seconds);
    setTimerNode(entry);
}

void TimerManager::setTimerNode(TimerNode* entry) {
    // An entry listed twice would lose two seconds each tick.
    if (entry && std::ranges::find(countDowns, Ref(entry)) == countDowns.end())
        countDowns.emplace_back(entry);
}

void TimerManager::removeCountDownLabel(const Node* parent) {
    std::erase_if(countDowns, [&](const TimerNode* entry) {
        return entry->getTimerParent() == parent || entry->isOrphaned();
    });
}

void TimerManager::showTimeWithFormat(Label* label,
                                      const std::string& format,
                                      kTime_Format type,
                                      int seconds) {
    // 3725 seconds give 1, 2 and 5; the type without hours shows just the 2 and the 5.
    const int h = seconds / 3600, m = seconds % 3600 / 60, s = seconds % 60;
    if (format.empty()) label->text = formatText("%02d:%02d:%02d", h, m, s);
    else if (type == kTimeHoursMinutesSeconds) label->text = formatText(format, h, m, s);
    else if (type == kTimeMinutesSeconds) label->text = formatText(format, m, s);
}

// Bonuses

void TimerManager::synchTime(int bonusSeconds, int bonusId, int dialId, int doubleExpSeconds) {
    onlineBonusTimer = bonusSeconds;
    onlineBonusId = bonusId;
    luckyDialId = dialId;
    doubleExpTimer = doubleExpSeconds;
    // Only moved if an absence is being measured; otherwise calculateTime() would take the time
    // before this message off the new values as well.
    if (leaveTime) leaveTime = Clock::now(); // these values know of the time before
    lead = calendarsLead();                  // and of a sleep
}

int TimerManager::getOnlineTimerByID(int id) {
    // Indexed by the gift's number, so 7 waits 1800 seconds; a number outside the table waits 0.
    static constexpr int waits[] = {0, 0, 300, 600, 900, 900, 900, 1800};
    return id >= 0 && id < std::ssize(waits) ? waits[id] : 0;
}

// The farm

void TimerManager::setFarmlandTimer(int seconds) {
    // 0 stands for no timer and gives way to any value. After 300, a call with 120 sets 120, and a
    // later 200 changes nothing.
    if (farmlandTimer <= 0 || seconds < farmlandTimer) farmlandTimer = seconds;
}

void TimerManager::synchFarmlandTime() {
    const UserData* const player = UserData::sharedInstance();
    if (player->ex->isFuncEnabled(Function::farm)) return gameHooks().requestVillaInfo(player->userId);
    hasHarvest = false; // it was another player's
    farmlandTimer = 0;
}

void TimerManager::synchFarmlandTimeCbk(const cli_user_get_villa_info_out* villa) {
    if (!villa) return;

    hasHarvest = false;
    // Has to be reset before the loop, because setFarmlandTimer() would keep an older, shorter
    // wait.
    farmlandTimer = 0;
    for (const villa_land_info_t& plot : villa->lands) {
        if (plot.plant_id == 0) continue;
        if (plot.seconds_left == 0) hasHarvest = true;
        else setFarmlandTimer(int(plot.seconds_left));
    }
    post("HAS_DAILY_NOTE");
}

// The harvest is announced with one second to go, or as soon as that moment has passed.
void TimerManager::updateFarm(int seconds) {
    if (farmlandTimer <= 0) return;
    // Read before counting down: the step from 2 to 1 posts, and the one from 1 to 0 then stays
    // silent. A jump from 40 straight to 0 still posts.
    const bool wasAnnounced = farmlandTimer == 1 && hasHarvest;
    countDown(farmlandTimer, seconds);
    if (farmlandTimer > 1 || wasAnnounced) return;
    hasHarvest = true;
    post("HAS_DAILY_NOTE");
}

// Being away

void TimerManager::recordLeaveTime() {
    // The first call counts: going into the background and then leaving the stage is one absence.
    if (leaveTime) return;
    leaveTime = Clock::now();
    if (lead != 0) *leaveTime -= secondsSlept(lead); // since the last tick, if there was a town
}

void TimerManager::calculateTime() {
    Director::timeScale = 1;
    // Renewed here so that the next tick does not count a sleep within the absence again.
    lead = calendarsLead();
    if (!leaveTime || !isOnStage()) return;

    // The upper limit keeps the sum in secondsAway within an int, and a calendar set back gives 0.
    const int away = int(std::clamp<i64>(Clock::now() - *leaveTime, 0, INT32_MAX - secondsAway));
    leaveTime.reset();
    secondsAway += away;

    for (TimerNode* const entry : countDowns) {
        const int count = entry->getTimerCount();
        // A count cut to 0 here is announced by the next tick; those at 0 or -1 already are left
        // alone.
        if (count > 0) entry->setTimerCount(std::max(count - away, 0));
    }

    // These stay a little behind, so that nothing is offered before the server would grant it.
    constexpr int margin = 5;
    // 60 seconds away take off 55, and 3 take off nothing.
    updateOnlineBonusTimer(std::max(away - margin, 0));
    updateFarm(std::max(away - margin, 0));
}
