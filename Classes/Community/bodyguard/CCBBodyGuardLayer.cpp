// The caravan road. The landscape rolls by, and each caravan stands on it by the seconds that it still needs:
// it sets out at the left edge, and arrives at the right one.

#include "BattleScene/ResultPopups.h"
#include "Community/Control/CCBIntroduction.h"
#include "Community/Control/CommonNoticeNode.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/RoutedPanel.h"
#include "Community/bodyguard/BodyGuardData.h"
#include "Community/bodyguard/CCBBodyguardInfoLayer.h"
#include "Community/bodyguard/Interception.h"
#include "Controlls/Placement.h"
#include "Controlls/QzToggleButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"
#include "engine/clock.h"
#include "engine/timers.h"

namespace {

// One caravan, with its owner's name under the horse. Its tag is his id.
class BodyguardHorse : public QzBaseTouchSprite {
public:
    BodyguardHorse(BodyguardHorseData* entry, int lane) : data(entry), lane(lane) {
        const escort_info& info = data->info;
        // removeCaravan, showOwnCaravan and onCaravan find the owner by this tag.
        tag = i32(info.user_id);
        anchor = Anchor::bottom;
        setPicture(caravanPicture(info.quality));

        const Size size = getContentSize();
        addOutlinedLabel(this,
                         fitToShow(info.nick),
                         18,
                         size.at({0.86f, 0.08f}),
                         isOwn() ? Colors::lightRed : Colors::white);
        if (isOwn()) place(this, Sprite::create(caravanGlow(info.quality)), size.centre())->setZOrder(-1);
        if (Sprite* const dust = place(
                this, Sprite::create("Bodyguard/bodyguard_smoke.png"), {size.width / 2, -10}, Anchor::bottom))
            dust->runAction(Act::forever(Act::sequence({Act::fadeTo(0.5, 120), Act::fadeTo(0.5, 225)})));
    }

    bool isOwn() const { return data->info.user_id == UserData::sharedInstance()->userId; }
    bool isEnemy() const { return data->info.is_enemy == 1; }

    // From where it is now to where it will be in a second.
    void travel(float roadLength) {
        const float perSecond = roadLength / EscortRules::roadSeconds;
        // Worked out afresh from the seconds left, so no error adds up: with all of roadSeconds
        // left x is 0, with half of them mid-road, with none the full length.
        position.x = roadLength - perSecond * float(data->info.seconds_left);
        // The last second's move may still be running and would add to the new one. The dust runs
        // on a child and is not stopped.
        stopAllActions();
        runAction(Act::moveBy(1, {perSecond, 0}));
    }

    // Shared with BodyGuardData, whose countdown is seen here without a copy. The Ref keeps the
    // record alive after it has been erased from the list there.
    const Ref<BodyguardHorseData> data;
    const int lane; // from the back
};

// Keeps no list of its own: the children of Road are the caravans shown, and BodyGuardData holds
// their records. A reply to ask goes to takeRoad, which rebuilds Road from those records rather
// than from the reply, so they must be up to date by then. Between replies the add and remove
// notes change single caravans, and updateTimer moves them all each second. Whether his own
// caravan stands on Road decides if the escort button or the award is shown.
class CCBBodyGuardLayer : public LayoutPanel<CCBBodyGuardLayer, GrayLayer>,
                          public RoutedPanel,
                          public TutorialUIDelegate,
                          public CCBBodyguardCompleteLayerDelegate {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBBodyGuardLayer.ccbi";

    void showPage(Page page) override {
        if (page == Page::report) onReport();
    }

private:
    CCB_NODES(Node, sprBg, Strip, Road, nodeAward)
    CCB_NODES(ItemInfoControl, Currencies)
    CCB_NODES(Label, lblBodyguard, lblIntercept, lblTime)
    CCB_NODES(CaravanLoad, Load)
    CCB_NODES(ControlButton, btnBodyguard)
    CCB_NODES(QzToggleButton, EnemiesOnly)
    CCB_SELECTORS(onBodyguard, onRefresh, onReport, onRules, onFilter, onClose)
    CCB_OBSERVE("USER_GET_ESCORT_INFO_NOTE", takeRoad)
    CCB_OBSERVE("USER_ESCORT_EXISTS_GIFT_NOTE", takeGiftState)
    CCB_OBSERVE("USER_SYS_MSG_NOTE", onNews)
    CCB_OBSERVE("LAYER_ESCORT_NOTE", onSetOut)
    CCB_OBSERVE("LAYER_ADD_HORSE_NOTE", addCaravan)
    CCB_OBSERVE("LAYER_REMOVE_HORSE_NOTE", removeCaravan)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)
    CCB_RENEW(ask())

    static constexpr std::size_t fullRoad = 20;

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 5);
        Currencies->loadView({ItemId::gold, ItemId::silver}, getPrority(), false);

        constexpr float tileWidth = 1024, pointsPerSecond = 120;
        sprBg->setScale(getContentSize().height / sprBg->getContentSize().height);
        // 1024 points at 120 a second take about 8.5 seconds. Then the strip jumps back by a whole
        // tile, which goes unseen only if its picture repeats every 1024 points.
        Strip->runAction(Act::forever(
            Act::sequence({Act::moveBy(tileWidth / pointsPerSecond, {-tileWidth, 0}), Act::place({})})));
    }

    // The road

    void onRefresh() {
        // Before the reply, since each caravan added runs onFilter and would be hidden by the
        // switch if it is not an enemy's.
        EnemiesOnly->setselect(false);
        ask();
    }

    void ask() { online.userGetEscortInfo(0); }

    void takeRoad(const cli_user_get_escort_info_out* road) {
        if (!road) return;
        showCounts(road->escorts_done, road->intercepts_done);
        // Set before showRoad, which passes it on to Load through showOwnCaravan.
        ownLosses = road->own_taken;
        showRoad();
        if (!road->completed_rewards.empty()) offerReward(road->completed_rewards);
    }

    void showCounts(u32 escorts, u32 interceptions) {
        using namespace EscortRules;
        escortsDone = escorts;
        interceptionsDone = interceptions;
        // The counts are unsigned, so the cap keeps the difference from wrapping: with a limit of
        // 3, a count of 4 shows 0/3.
        lblBodyguard->text = formatText("%d/%d", escortsADay - std::min(escorts, escortsADay), escortsADay);
        lblIntercept->text = formatText(
            "%d/%d", interceptionsADay - std::min(interceptions, interceptionsADay), interceptionsADay);
    }

    void showRoad() {
        Road->removeAllChildren();
        for (BodyguardHorseData* entry : BodyGuardData::sharedInstance()->getHorses()) addCaravan(entry);
        schedule(this, &CCBBodyGuardLayer::updateTimer, every(1));
        updateTimer();
    }

    std::vector<BodyguardHorse*> caravans() const {
        std::vector<BodyguardHorse*> all;
        // Holds only as long as nothing but BodyguardHorse is put under Road.
        for (Node* child : Road->getChildren()) all.push_back(static_cast<BodyguardHorse*>(child));
        return all;
    }

    // Where the nearest caravan is farthest from that place of the road.
    int emptiestLane(u32 secondsLeft) const {
        // For each lane, the seconds between the newcomer and its nearest neighbour, an empty lane
        // counting as the whole road. If lane 0 has a caravan 10 seconds off, lane 1 one 200 off
        // and the others none, lane 2 is taken, the first of the equal best.
        std::array<u32, 5> room;
        room.fill(EscortRules::roadSeconds);
        for (const BodyguardHorse* horse : caravans()) {
            // Ordered first, because the difference of unsigned numbers must not fall below 0.
            const auto [nearer, farther] = std::minmax(horse->data->info.seconds_left, secondsLeft);
            room[horse->lane] = std::min(room[horse->lane], farther - nearer);
        }
        return int(std::ranges::max_element(room) - room.begin());
    }

    void addCaravan(BodyguardHorseData* entry) {
        if (!entry) return;
        const int lane = emptiestLane(entry->info.seconds_left);
        BodyguardHorse* const horse = Road->addChild(new BodyguardHorse(entry, lane), lane);
        // Lane 0 lies at 270 and lane 4 at 30. The lane is also the drawing order, so nearer
        // caravans cover those behind.
        horse->position.y = 270 - 60 * float(lane);
        horse->travel(getContentSize().width);
        horse->setProirity(getPrority() - 1);
        horse->setTouchEnabled(!horse->isOwn());
        horse->onTouchEnd = {this, &CCBBodyGuardLayer::onCaravan};
        onFilter();
        showOwnCaravan();
    }

    void removeCaravan(const int* owner) {
        if (!owner) return;
        while (Road->getChildByTag(*owner)) Road->removeChildByTag(*owner);
        showOwnCaravan();
        // His own caravan is home: the reply goes to takeGiftState, which offers the reward if one
        // waits.
        if (u32(*owner) == user.userId) online.userEscortExistsGift();
    }

    void updateTimer() {
        for (BodyguardHorse* horse : caravans()) horse->travel(getContentSize().width);
        showOwnCaravan();
        // One wait of 30 seconds runs at a time. This comes every second, and without the test
        // would set it anew each time.
        if (caravans().size() < fullRoad && !isScheduled(this, &CCBBodyGuardLayer::topUp))
            schedule(this, &CCBBodyGuardLayer::topUp, after(30));
    }

    void topUp() {
        // The road may have filled during the 30 seconds.
        if (caravans().size() >= fullRoad) return;
        const Unasked poll;
        online.userGetEscortInfo(1);
    }

    // His own count may end before the server's: then only the news of the arrival brings the reward.
    void onNews(const cli_user_sys_msg_noti_out* news) {
        // A robbery renews the road in any case, since own_taken may have changed. An arrival does
        // not while a reward is already on show.
        const auto isNew = [this](const sys_noti_info_t& message) {
            return message.msg_type == SysMsg::escortRobbed ||
                   (message.msg_type == SysMsg::escortArrived && !rewardPopup);
        };
        if (!news || std::ranges::none_of(news->messages, isNew)) return;
        const Unasked renewal;
        ask();
    }

    // A caravan may have arrived meanwhile, or his own be on the road already.
    void onRefused(const Refusal* refusal) {
        if (refusal && (refusal->denies(Cmd::getEscortOwner) || refusal->denies(Cmd::startInterception) ||
                        refusal->denies(Cmd::startEscort)))
            ask();
    }

    void onFilter() {
        // Hidden caravans stay on Road, so they still take up a lane and count towards fullRoad.
        for (BodyguardHorse* horse : caravans())
            horse->visible = horse->isEnemy() || !EnemiesOnly->getTurnOn();
    }

    void onCaravan(Node* horse) {
        if (CCBBodyguardPlayerLayer* const detail = addChild(CCBBodyguardPlayerLayer::create()))
            detail->getUserInfo(horse->tag, interceptionsDone);
    }

    // His own caravan

    void onBodyguard() {
        TutorialManager* const tutorial = TutorialManager::getInstance();
        if (escortsDone < EscortRules::escortsADay) {
            // Kept for the tutorial, which asks it for the next button through
            // getTutorialNodeWhenNoneStatus.
            choice = addChild(CCBBodyguardInfoLayer::create());
            tutorial->trySkipShowStepAndFinish(escortLesson, 1, true);
        } else {
            showLocalTip("txt_arena_nochance_for_sliver");
            // No escort is left today, so the lesson cannot go on and is ended.
            tutorial->trySkipStepAndFinish(escortLesson);
        }
    }

    void onSetOut() {
        // Counted here without asking; the next reply replaces it.
        showCounts(escortsDone + 1, interceptionsDone);
        ownLosses = 0;
        // addHorse has already had the caravan drawn by its note, but with the old losses.
        showOwnCaravan();
    }

    void showOwnCaravan() {
        const auto* const own = Road->getChildByTag<BodyguardHorse>(i32(user.userId));
        nodeAward->visible = own != nullptr;
        btnBodyguard->visible = own == nullptr;
        if (!own) return;

        const u32 seconds = own->data->info.seconds_left;
        // 3725 seconds are shown as 01:02:05. From a whole day on the label keeps its last text.
        if (seconds < Clock::secondsADay)
            lblTime->text = formatText("%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
        Load->show(user.hero->getLV(), own->data->info.quality, ownLosses);
    }

    void takeGiftState(const cli_user_escort_exists_gift_out* state) {
        if (!state) return;
        showCounts(state->escorts_done, state->intercepts_done);
        if (state->reward_waits) offerReward(state->gains);
    }

    void offerReward(const List<item_unit_t>& rewards) {
        // takeRoad and takeGiftState can both bring the same reward. The weak handle empties once
        // the popup is gone, and the next may come.
        if (rewardPopup) return;
        rewardPopup = addChild(CCBDefine::createCCBNode("CCBBodyguardCompleteLayer"));
        auto* const popup = dynamic_cast<RewardResultPopup*>(static_cast<Node*>(rewardPopup));
        if (!popup) return;
        popup->setAward(RewardResultPopup::Occasion::escortArrived, rewards);
        popup->setDelegate(this);
    }

    void onBodyguardCompleteLayerGetBonus() override { online.userEscortGift(); }

    // The other buttons

    void onReport() { addChild(CCBDefine::createCCBNode("CCBBodyguardReportLayer")); }

    void onRules() {
        CCBIntroduction* const rules = addChild(CCBIntroduction::create());
        if (!rules) return;
        centre(rules);
        rules->setContent(kIntroductionType::escort, getPrority() - 10);
    }

    void onClose() {
        TutorialManager::getInstance()->trySkipStepAndFinish(escortLesson);
        removeFromParent();
    }

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override {
        if (step != escortLesson) return nullptr;
        if (subStep == 1) return btnBodyguard;
        // After the first step the lesson goes on in the choice panel. Its guide also locks the
        // button that is not meant, and without the panel there is nothing to point at.
        return choice ? choice->guide(subStep) : nullptr;
    }

    UserData& user = *UserData::sharedInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    u32 escortsDone = 0, interceptionsDone = 0; // today
    u32 ownLosses = 0;
    Weak<CCBBodyguardInfoLayer> choice;
    Weak<Node> rewardPopup;
};

} // namespace

CCB_PANEL(CCBBodyGuardLayer);
