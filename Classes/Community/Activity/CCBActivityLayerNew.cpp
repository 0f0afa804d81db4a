// The hub of the day's activities, with its pages for the dice and the world boss. It asks the server when
// each activity runs, and tells the page that is shown.

#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/SkillHero.h"
#include "Community/Control/TabWindow.h"
#include "Community/MenuTag.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Boss.h"
#include "Network/Messages/Villa.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ActivityConf.h"
#include "ResourcesManager/GameData.h"
#include "Rules/BossRules.h"
#include "Rules/PastimeRules.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/clock.h"
#include "engine/random.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Negative once the time has passed, which callers rely on. It is widened first because unsigned
// 32-bit arithmetic would turn 100 - 130 into 4294967266.
i64 secondsUntil(u32 time) { return i64(time) - UserDataEx::shareInstance()->serverTime; }

// A page whose activity has its hours.
struct TimedPage {
    virtual ~TimedPage() = default;
    // Comes when the page is made and again with each reply about the hours, so a page must bear
    // repeated calls.
    virtual void setTimeCountDown(const activity_time_t& window) = 0;
};

// A throw runs through four steps: onLottery sends it and shakes the box, prestigeLottery takes
// the answer, a pause of two seconds follows, and onLotterySharkOver shows the dice. calmBox is
// the way back to rest from any of them.
class CCBDiceLayer : public LayoutPanel<CCBDiceLayer, Node>, public TimedPage {
public:
    static constexpr auto layoutFile = "CCBPrestigeResource/CCBDiceLayer.ccbi";

    void setTimeCountDown(const activity_time_t& window) override {
        // Hours that are over, or about to be, leave the label as it is.
        if (secondsUntil(window.end_time) < 2) return;
        const bool hasBegun = secondsUntil(window.start_time) <= 0;
        lbl_time_countdown->format =
            getLocalString(hasBegun ? "txt_new_how_time_end_to_activity" : "txt_new_how_time_to_activity");
        // Counts to the end when the activity runs, otherwise to its start: a start 600 seconds
        // away counts 601. The extra second makes sure that the moment has passed on the server's
        // clock when askAgain asks.
        lbl_time_countdown->start(secondsUntil(hasBegun ? window.end_time : window.start_time) + 1,
                                  {this, &CCBDiceLayer::askAgain});
    }

private:
    CCB_NODES(Label, lblLotteryTimes)
    CCB_NODES(CountdownLabel, lbl_time_countdown)
    CCB_NODES(Node, spriteDiceBox, Result)
    CCB_NUMBERED(Sprite, Die, 0, 2)
    CCB_NODES(ControlButton, btnLottery)
    CCB_SELECTORS(onLottery, onAddGold, onAddMoney)
    CCB_OBSERVE("ACTIVITY_DICE_COUNT_NOTE", getPrestigeChallengeCount)
    CCB_RENEW(online.getEventCountToOnline(DailyEvent::diceThrows, false))

    void loadLayer() override { restingPlace = spriteDiceBox->position; }

    void askAgain() {
        // The answer goes to the hub, which calls setTimeCountDown again and so starts the next
        // countdown. The throws are asked for as well, since a new round may have changed them.
        online.userGetActivityInfo({Pastimes::diceActivity});
        online.getEventCountToOnline(DailyEvent::diceThrows, false);
    }

    void getPrestigeChallengeCount(const int* count) {
        // No count is taken as none left, and anything outside 0 to `diceThrows` is brought back
        // into that range.
        throwsLeft = std::clamp<int>(count ? *count : 0, 0, Pastimes::diceThrows);
        showThrowsLeft();
    }

    void showThrowsLeft() {
        lblLotteryTimes->text = formatText("%d/%d", throwsLeft, Pastimes::diceThrows);
        lblLotteryTimes->color = throwsLeft > 0 ? Colors::green : Colors::lightRed;
        // Grey is only a look. The button can still be pressed, and onLottery then explains why
        // nothing happens.
        CommonUtility::setNodeGrayState(btnLottery->getBackground(), throwsLeft == 0);
    }

    void onLottery() {
        // The last result goes before anything else is decided, so it disappears even when no
        // throw is left.
        Result->removeAllChildren();
        calmBox();
        if (throwsLeft == 0)
            return QzTopLayer::getInstance()->ShowTip(getLocalString("txt_new_no_chance_for_sliver_tip"));
        // When send answers false the box stays still and the button stays usable.
        if (!throwing.send([this] { return online.userActivityDice(0); },
                           {this, &CCBDiceLayer::prestigeLottery},
                           {this, &CCBDiceLayer::calmBox}))
            return;
        // Must come after calmBox, which enables the button again. It stays locked until calmBox
        // runs the next time.
        btnLottery->enabled = false;
        spriteDiceBox->runAction(
            Act::forever(Act::sequence({Act::moveBy(0.1, {30, 0}), Act::moveBy(0.1, {-30, 0})})));
    }

    // The shaking is made of relative moves and may be stopped halfway, so the box is put back by
    // hand. Hiding the dice belongs to it too, so a result must be shown after this call and not
    // before.
    void calmBox() {
        spriteDiceBox->stopAllActions();
        spriteDiceBox->position = restingPlace;
        for (Sprite* die : Die) die->visible = false;
        btnLottery->enabled = true;
    }

    void prestigeLottery(const Payload& news) {
        const auto* const reply = news.as<cli_user_activity_dice_out>();
        if (!reply) return calmBox();
        // Counted down here without asking the server. The label follows later, together with the
        // dice, so that it does not give the result away early.
        throwsLeft = std::max(throwsLeft - 1, 0);
        if (throwsLeft == 0) {
            // The flag is cleared before the note goes out, so whoever hears it finds the new
            // value.
            UserDataEx::shareInstance()->activityFlag = 0;
            post("HAS_DAILY_NOTE");
        }
        // Any other amount is shown as a small throw.
        const bool big = reply->energy == Pastimes::bigThrow;
        runAction(Act::sequence(
            {Act::delay(2), Act::call(this, [big](CCBDiceLayer* self) { self->onLotterySharkOver(big); })}));
    }

    void onLotterySharkOver(bool big) {
        // First, because it stops the box's actions and hides the dice. The move aside then starts
        // from the resting place, and the next throw's calmBox brings the box back.
        calmBox();
        spriteDiceBox->runAction(Act::moveBy(0.1, {-210, 80}));
        showThrowsLeft();
        lblLotteryTimes->runAction(Act::blink(1, 3));
        showDiceResult(big);

        Label* const badge = addOutlinedLabel(Result,
                                              getLocalString(big ? "dice_big" : "dice_small"),
                                              36,
                                              {140, 200},
                                              big ? Colors::title : Colors::white);
        // Starts at a tenth of its size and grows to double while it sinks 50 points.
        badge->setScale(0.1f);
        badge->runAction(
            Act::together({Act::fadeIn(1.5), Act::moveTo(1.5, {140, 150}), Act::scaleTo(1.5, 2)}));

        // `big` is captured by value because this runs a second later, when the method has long
        // returned.
        const auto showTips = [big](CCBDiceLayer*) {
            const u32 energy = big ? Pastimes::bigThrow : Pastimes::smallThrow;
            QzTopLayer::getInstance()->ShowSimpleTip({formatLocalString("txt_new_current_pow_tip", energy)},
                                                     Colors::green);
        };
        // The tip hangs on the light's actions: without the picture there is neither light nor
        // tip. It comes before removeSelf, while the light still exists.
        if (Sprite* const light = Result->addChild(Sprite::create("public/light.png"), -1)) {
            light->setScale(0.2f);
            light->runAction(
                Act::sequence({Act::scaleTo(1, 2), Act::call(this, showTips), Act::removeSelf()}));
        }
    }

    // All three show the result, or all but one.
    void showDiceResult(bool big) {
        // Six ways for three dice to lie, as offsets from the middle of the result, spread by 1.3
        // when used.
        constexpr Point places[6][3] = {{{-50, 0}, {20, 10}, {5, -25}},
                                        {{30, 25}, {-35, 5}, {20, -20}},
                                        {{-5, 19}, {-23, -8}, {38, -10}},
                                        {{-6, 9}, {-21, -23}, {50, -19}},
                                        {{-6, 23}, {27, -6}, {-25, -15}},
                                        {{-20, 32}, {45, 7}, {-3, -10}}};
        // One number decides three things. Of 4321 the thousands pick arrangement 4, 4321 % 20 = 1
        // is below 10 so one die differs, and 4321 % 3 = 1 says which. Half of all draws have a
        // die that differs.
        const int draw = Random::below(6000);
        for (int index = 0; index < 3; ++index) {
            const bool differs = draw % 20 < 10 && index == draw % 3;
            // The two flags cancel out for the odd die: in a big throw it shows small, and in a
            // small throw big. At least two dice agree with the result.
            Die[index]->setPicture(big != differs ? "CCBPrestigeResource/dice_big.png"
                                                  : "CCBPrestigeResource/dice_small.png");
            Die[index]->position = Result->position + places[draw / 1000][index] * 1.3f;
            Die[index]->visible = true;
        }
    }

    void onAddGold() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::recharge, ShowSubLayerType::push);
    }
    void onAddMoney() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::worldMap, ShowSubLayerType::push);
    }

    OnlineManager& online = *OnlineManager::sharedManager();
    // Taken from the layout when it loads, before anything has moved the box.
    Point restingPlace;
    // Zero until the server's count arrives, so an early press gets the tip that no throw is left.
    int throwsLeft = 0;
    PendingRequest throwing{Cmd::throwDice, "ACTIVITY_DICE_NOTE"};
};

// Brings together two answers that may come in either order: the hours, which the hub passes on,
// and the boss's condition, which the server reports. Both end in showState, which draws the
// button and the countdown from `state` and `start` alone.
class CCBBossInfo : public LayoutPanel<CCBBossInfo, Node>, public TimedPage {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBBossInfo.ccbi";

    void setTimeCountDown(const activity_time_t& window) override {
        if (secondsUntil(window.end_time) < 2) return;
        start = window.start_time;
        // Hours still ahead start a countdown that ends in begin. Hours already running go there
        // at once.
        if (secondsUntil(start) > 0) showState();
        else begin();
    }

private:
    using enum BossRules::BossState;

    CCB_NODES(ControlButton, btnGoFight, btnRewardShow)
    CCB_NODES(ColorLabelTTF, labBossInfo)
    CCB_NODES(Label, labMyRank, labMyHurt)
    CCB_NODES(CountdownLabel, labNextTime)
    CCB_NODES(Node, FigurePlace)
    CCB_NODES(ListBox, Ranks)
    CCB_SELECTORS(onGoFight, onRewardShow)
    CCB_OBSERVE("USER_CHECK_WORLD_BOSS_NOTE", onCheckWorldBoss)
    CCB_OBSERVE("USER_WORLD_BOSS_OVER_NOTI_NOTE", renew)
    CCB_RENEW(OnlineManager::sharedManager()->userCheckWorldBoss(BossKind::world, true))

    void loadLayer() override {
        if (SkillHero* const boss = FigurePlace->addChild(SkillHero::create(3000))) boss->playstand();
        // Locked until the first reply, because until then nobody knows whether the boss can be
        // fought.
        btnGoFight->enabled = false;
    }

    void begin() {
        // Only a boss that was waiting becomes ready. One that is over stays over, even when a
        // countdown ends or the hours are told again.
        if (state == notNow) state = canBeFought;
        showState();
    }

    void onCheckWorldBoss(const cli_user_check_world_boss_out* reply) {
        if (!reply) return;
        int place = 0;
        // The rows are numbered by their order in the reply, while the player's own place below
        // comes from the entry's `rank`.
        Ranks->fill(reply->ranks,
                    [&](const rank_info_t& entry) { return createScrollCellNode(++place, entry); });
        const auto own =
            std::ranges::find(reply->ranks, UserData::sharedInstance()->userId, &rank_info_t::user_id);
        // A player who is not listed and one beyond place 100 get the same text.
        labMyRank->text = own != reply->ranks.end() && own->rank <= 100 ? std::to_string(own->rank) : "100+";
        labMyHurt->text = std::to_string(reply->own_harm);

        // A larger number from the server counts as over, so `state` stays within what showState
        // can draw.
        state = std::min<u32>(reply->closed, isOver);
        const std::tm killed = Clock::local(reply->killed_at);
        const std::string time = formatText("%02d:%02d:%02d", killed.tm_hour, killed.tm_min, killed.tm_sec);
        // Three cases: the boss can be fought, it is gone without a time of death, or it was
        // killed and the text names the time and the killer. The time worked out above is used in
        // the last one alone.
        labBossInfo->setText(
            state == canBeFought ? getLocalString("txt_world_boss_last_info1")
            : reply->killed_at == 0
                ? getLocalString("txt_world_boss_last_info2")
                : formatLocalString("txt_world_boss_last_info", time, fitToShow(reply->killer)));
        // Enabled even when the boss cannot be fought. It is then grey, and a press tells the
        // reason.
        btnGoFight->enabled = true;
        showState();
    }

    void showState() {
        btnGoFight->setTitle(
            getLocalString(state == isOver ? "txt_world_boss_is_over" : "txt_world_boss_go_to_kill"));
        CommonUtility::setNodeGrayState(btnGoFight->getBackground(), state != canBeFought);
        // A countdown is shown for a boss that is over as well, if the hours are still ahead. One
        // that can be fought needs none.
        if (const i64 wait = secondsUntil(start); wait > 0 && state != canBeFought)
            return labNextTime->start(wait, {this, &CCBBossInfo::begin});
        // Stopped before the text is set, or a countdown still running would write over it.
        labNextTime->stop();
        labNextTime->text = state == notNow   ? ""
                            : state == isOver ? getLocalString("txt_world_boss_is_killed")
                                              : getLocalString("txt_world_boss_is_start");
    }

    static Node* createScrollCellNode(int rank, const rank_info_t& entry) {
        constexpr Color podium[] = {{245, 220, 40}, {235, 114, 23}, {134, 172, 235}};
        // `rank` starts at 1: places 1 to 3 take entries 0 to 2, and the rest are white.
        const Color color = rank <= 3 ? podium[rank - 1] : Colors::white;
        Node* const row = Node::create();
        row->setContentSize({320, 36});
        addNinePatch(row, "public/row.png", 12, {160, 18}, {320, 36});
        addLabel(row, std::to_string(rank), 20, {24, 18}, color);
        // A long name is shrunk to 150 points so that it keeps clear of the score on the right.
        shrinkInto(addLabel(row, fitToShow(entry.nick), 18, {52, 18}, color, Anchor::left), {150, 36});
        addLabel(row, std::to_string(entry.score), 18, {310, 18}, color, Anchor::right);
        return row;
    }

    void onGoFight() {
        QzTopLayer& overlay = *QzTopLayer::getInstance();
        // The level is asked first, so a player below it gets this message whatever the boss is
        // doing.
        if (UserData::sharedInstance()->hero->getLV() < BossRules::worldBossLevel) {
            overlay.showOKMsgBox(formatLocalString("txt_world_boss_lever_is_low", BossRules::worldBossLevel),
                                 Align::centre,
                                 {},
                                 getLocalString("str_known"));
        } else if (state == canBeFought) {
            OnlineManager::sharedManager()->userCheckWorldBoss(BossKind::world, false);
        } else {
            overlay.ShowTip(getLocalString(state == notNow ? "txt_world_boss_is_close_plzWait"
                                                           : "txt_world_boss_wait_next"));
            renew(); // it may have come again
        }
    }

    void onRewardShow() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::bossRewards, ShowSubLayerType::push);
    }

    u32 state = notNow;
    // Zero reads as long past, so there is no countdown until the hub has passed on the hours.
    u32 start = 0; // of its hours; it may also come at another time
};

// A picture with one button.
template <kUIMenuTag goal> class Advertisement : public LayoutPanel<Advertisement<goal>, Node> {
public:
    // `goal` picks both the picture and where its button leads, so the two cannot drift apart. Any
    // goal but recharge gets the second layout.
    static constexpr auto layoutFile = goal == MenuTag::recharge
                                           ? "CCBAcitveResource/CCBRechargeActivity.ccbi"
                                           : "CCBAcitveResource/CCBVipActivity.ccbi";

private:
    using Self = Advertisement;
    CCB_SELECTORS(onRecharge)

    void onRecharge() { GameManager::sharedInstance()->showLayerWithMenuType(goal, ShowSubLayerType::fresh); }
};

using CCBRechargeActivityLayer = Advertisement<MenuTag::recharge>;
using CCBVIPActivityLayer = Advertisement<MenuTag::mallGifts>;

// Keeps the hours of the activities in `windows` and the pages come and go around them. A reply is
// stored and told to the page that is shown, and a page made later gets the stored hours from
// makePage, so it does not matter which comes first.
class CCBActivityLayerNew : public LayoutPanel<CCBActivityLayerNew, TabWindow> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBActivityLayerNew.ccbi";

    void onRouted(kUIMenuTag tag, int stepClosed) override {
        constexpr int templeLesson = 76;
        // The closed lesson step outweighs the tag. With neither, the wanted tab is the one
        // already shown, and nothing is built anew.
        const int wanted = stepClosed == templeLesson       ? temple
                           : tag == MenuTag::keptActivities ? dice
                                                            : getShownTab();
        if (wanted != getShownTab()) showTab(wanted);
    }

private:
    enum TabId { boss = 1, dice = 2, recharge = 3, vip = 4, bowl = 6, temple = 7 };

    CCB_SELECTOR_AS("onClose", onCloseHub)
    CCB_OBSERVE("USER_GET_ACTIVITY_INFO_NOTE", getActivityInfoNote)
    CCB_RENEW(loadActivityList())

    void loadLayer() override {
        // The test reads `windows`, so its answer can change with each reply and the marks must be
        // refreshed then.
        addTab({dice, "hub_dice", "CCBDiceLayer", [this] { return endsSoon(Pastimes::diceActivity); }});
        addTab({temple, "hub_temple", "CCBDharmaInfo"});
        addTab({boss, nullptr, "CCBBossInfo"});
        addTab({recharge, nullptr, "CCBRechargeActivityLayer"});
        addTab({vip, nullptr, "CCBVIPActivityLayer"});
        addTab({bowl, nullptr, "CCBTreasureBowl"});
        // Comes after all the tabs are added, since the remembered one may be any of them.
        showFirstTab(Global::_activity_tab_index, dice);
    }

    static void loadActivityList() {
        List<u32> ids;
        // Activities numbered 10000 and up are left out of the question.
        for (const auto& [id, activity] : GameData::getActivityMap())
            if (i32(id) <= 9999) ids.push_back(id);
        OnlineManager::sharedManager()->userGetActivityInfo(ids);
    }

    void getActivityInfoNote(const cli_user_get_activity_info_out* reply) {
        if (!reply) return;
        // Merged entry by entry: the dice page asks about its own activity alone, and that answer
        // must not wipe out the hours of the others.
        for (const activity_time_t& window : reply->activities) windows[window.activity_id] = window;
        tellTime(getPage(), getShownTab());
        refreshMarks();
    }

    bool endsSoon(u32 activity) const {
        // An end 1200 seconds away counts as soon and one 3600 away does not. An end already past
        // counts too, as its difference is negative. Unknown hours give false, and the check comes
        // first because `at` throws on a missing key.
        return windows.contains(activity) && secondsUntil(windows.at(activity).end_time) < 1800;
    }

    Node* makePage(const Tab& tab) override {
        // Remembered outside the hub, so that one built later opens on the same tab.
        Global::_activity_tab_index = tab.id;
        return tellTime(TabWindow::makePage(tab), tab.id);
    }

    Node* tellTime(Node* page, int tab) const {
        // Every tab but the boss's looks up the dice hours. That does no harm, because the cast
        // below lets through timed pages alone, and a null page fails it as well.
        const auto window = windows.find(tab == boss ? Pastimes::bossActivity : Pastimes::diceActivity);
        if (auto* const timed = dynamic_cast<TimedPage*>(page); timed && window != windows.end())
            timed->setTimeCountDown(window->second);
        return page;
    }

    void onCloseHub() {
        // Closing with the button forgets the tab, and the next hub starts with the dice.
        Global::_activity_tab_index = dice;
        removeFromParent();
    }

    std::map<u32, activity_time_t> windows; // by activity
};

} // namespace

// addTab refers to its pages by these class names as strings, so a class renamed here must be
// renamed there too.
CCB_PANEL(CCBDiceLayer)
CCB_PANEL(CCBBossInfo)
CCB_PANEL(CCBRechargeActivityLayer)
CCB_PANEL(CCBVIPActivityLayer)
CCB_PANEL(CCBActivityLayerNew)
