// The tower's window. The player fights its floors one by one; once a day he may start again from the first,
// and sweep up to his best.
#include "Community/Control/CCBIntroduction.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Mission/CCBRaidTimesLayer.h"
#include "Community/Mission/FightStart.h"
#include "Community/Mission/FloorLayer.h"
#include "Community/Mission/RaidManager.h"
#include "Community/Mission/TowerManager.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/TableSlot.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

namespace {

// What is shown comes from tower, which holds copies of the player's floors, and from resetsUsed.
// The server's news ends in showProgress(), which copies the floors anew and redraws. The buttons
// send a request or open something else, and leave the floors alone until a notification comes;
// turning to the other stage changes only tower's viewState.
class TowerActivityLayer : public LayoutPanel<TowerActivityLayer>, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "tower/TowerActivityLayer.ccbi";

    TowerActivityLayer() : TutorialUIDelegate(1006) {}

private:
    static constexpr int fightLesson = 60;

    CCB_NODES(Sprite, Sky, Cloud, InfoTitle)
    CCB_NODES(Node, TowerPlace)
    CCB_NODES(ItemInfoControl, Currencies)
    CCB_NODES(Label, LblStage, LblBest, LblCurrent, LblStatus, LblIntro, LblPrizes, LblResets)
    CCB_NODES(RewardSlots, Prizes)
    CCB_NODES(QzButton, BtnFight, BtnSweep, BtnReset, BtnStage)
    CCB_SELECTORS(onStartBattle, onAutoBattle, onResetClick, onMoveTo, onIntroductionClick)
    CCB_OBSERVE("GET_TOWER_INFO_NOTE", onTowerInfo)
    CCB_OBSERVE("RESET_TOWER_INFO_NOTE", onReset)
    CCB_OBSERVE("AUTO_TOWER_BATTLE_NOTE", showProgress)
    CCB_RENEW(OnlineManager::sharedManager()->userGetTowerInfo())

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 5);
        Currencies->loadView({ItemId::gold, ItemId::silver, ItemId::power}, getPrority(), false);

        // The cloud drifts to a point one cloud's width past the window's width in ten seconds,
        // then jumps back. In a window 1000 wide, a cloud of 300 ends at x = 1300.
        const Point start = Cloud->position,
                    end{getContentSize().width + Cloud->getContentSize().width, start.y};
        Cloud->runAction(Act::forever(Act::sequence({Act::moveTo(10, end), Act::place(start)})));

        // No floors have been copied yet: currentFloor is -1, which counts as the first stage, and
        // showFloor() raises it to floor 1.
        showFloor();
    }

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo& info) override {
        info.alignment = tipLeft;
        return step == fightLesson && subStep == 1 ? static_cast<Node*>(BtnFight) : nullptr;
    }

    // What the server says

    void onTowerInfo(const cli_user_tower_out* reply) {
        if (!reply) return;
        resetsUsed = reply->resets;
        showProgress();
    }

    void onReset() {
        showLocalTip("starcalc_68");
        // Counted here, because this notification brings no number; the next tower info overwrites
        // it with the server's.
        ++resetsUsed;
        showProgress();
    }

    void showProgress() {
        // Only the floors are copied. viewState stays, so a player who has turned to the other
        // stage still sees it after an update.
        tower.currentFloor = UserDataEx::shareInstance()->towerFloor;
        tower.bestFloor = UserDataEx::shareInstance()->towerBest;
        showFloor();
        refreshTower();
    }

    // What the player sees

    void showFloor() {
        const bool top = tower.state() == 2;
        Sky->setPicture(top ? "tower/bg_top.png" : "tower/bg.jpg");
        coverScreen(Sky);
        InfoTitle->setPicture(top ? "tower/info_title_top.png" : "tower/info_title.png");
        LblStage->text = getLocalString(top ? "tower_stage_2" : "tower_stage_1");
        BtnStage->setLbl(getLocalString(top ? "starcalc_80" : "starcalc_79"));

        TowerPlace->removeAllChildren();
        FloorLayer* const floors = TowerPlace->addChild(FloorLayer::create(tower.state()));
        // FloorLayer gets the number within the stage: floor 125 is shown as 5 of stage 2. The
        // lower bound of 1 catches the -1 that stands for floors not yet known.
        floors->resetFloorLayer(std::max(TowerManager::displayFloor(tower.wishFloor()), 1));
    }

    void refreshTower() {
        // Both numbers follow the stage that is shown. At floor 125 with a best of 130, the second
        // stage reads 10 for the best and 5 for the current floor; turned to the first, both read
        // 120.
        LblBest->text = formatLocalString("starcalc_67", tower.optionMaximum());
        LblCurrent->text = formatLocalString("starcalc_67", TowerManager::displayFloor(tower.wishFloor()));
        loadCurFloorPrize();

        LblResets->text = formatText("%d/%d", resetsLeft(), MissionRules::towerResetsPerDay);
        LblResets->color = resetsLeft() > 0 ? Colors::green : Colors::lightRed;

        using CommonUtility::setButtonGrayBg;
        constexpr auto red = "public/public_btn_red.png", jade = "public/button_jade.png",
                       grey = "public/public_btn_gray.png";
        // These conditions are tested again in the click handlers, which tell the player what is
        // wrong. A change to one place must be made in the other too.
        setButtonGrayBg(BtnFight, tower.clickState() == TowerManager::mayFight, red, grey);
        setButtonGrayBg(BtnSweep, tower.canSweep(), jade, grey);
        setButtonGrayBg(BtnReset, resetsLeft() > 0 && tower.currentFloor > 1, jade, grey);
    }

    void loadCurFloorPrize() {
        const TowerManager::ClickState state = tower.clickState();
        const bool open = state == TowerManager::mayFight;
        LblPrizes->visible = LblStatus->visible = open;
        LblStatus->text = formatLocalString("starcalc_65", TowerManager::displayFloor(tower.wishFloor()));
        LblIntro->text = state == TowerManager::stagePassed    ? getLocalString("starcalc_64")
                         : state == TowerManager::allFloorsWon ? getLocalString("starcalc_81")
                                                               : "";
        Prizes->show(open ? giftsOf(tower.wishFloor()) : QzTopLayer::Items{});
    }

    // The way leads from the floor to its mission, and by that mission's passGiftID to the gift.
    // If either is not found, this is logged and the list is empty. Otherwise the lots of all the
    // gift's groups go into one list before mergeItemUnit().
    static QzTopLayer::Items giftsOf(int floor) {
        const MissionConf_t* const mission = GameData::getBattleMission(MissionRules::missionOfFloor(floor));
        const auto* const gift =
            mission ? GameData::pGiftItemConf->getMissionGift(mission->passGiftID) : nullptr;
        if (!gift) {
            logLine("Floor %d of the tower has no gift", floor);
            return {};
        }
        QzTopLayer::Items items;
        for (const GiftGroup_t& group : gift->groups)
            for (const itemDrop_t& lot : group.items) items.push_back({lot.item_id, u32(lot.count)});
        return QzTopLayer::mergeItemUnit(items);
    }

    u32 resetsLeft() const {
        // The numbers are unsigned, so resetsUsed is capped before the subtraction. With a limit
        // of 1 and 2 used, the plain difference would wrap to 4294967295; so it is 0.
        return MissionRules::towerResetsPerDay - std::min(resetsUsed, MissionRules::towerResetsPerDay);
    }

    // What he does

    void onStartBattle() {
        // Comes before the checks, so the lesson's step is done with even when no fight follows.
        TutorialManager::getInstance()->trySkipStepAndFinish(fightLesson);
        if (tower.currentFloor < 1) return;

        if (const TowerManager::ClickState state = tower.clickState(); state != TowerManager::mayFight) {
            // Indexed by ClickState, so the order must match that enum. The empty first entry
            // stands for mayFight, which does not get here.
            constexpr const char* reasons[] = {"", "starcalc_71", "starcalc_82", "starcalc_81"};
            QzMessageBox::create(QzMessageBox::okOnly, "", getLocalString(reasons[state]))->showMessageBox();
            return;
        }
        // The current floor is also the one shown, since mayFight requires the player's own stage.
        // With a best of 40, a fight on floor 41 counts as a new record; after a reset, one on
        // floor 5 does not.
        fight.send(MissionRules::missionOfFloor(tower.currentFloor),
                   {.type = BattleType::tower, .newRecordInTower = tower.bestFloor < tower.currentFloor});
    }

    void onAutoBattle() {
        // canRaid() comes second because it may itself offer to stop a running raid, which would
        // be out of place when there is nothing to sweep.
        if (!tower.canSweep()) showLocalTip("starcalc_72");
        else if (RaidManager::sharedInstance()->canRaid())
            CCBRaidTimesLayer::showOn(this, MissionRules::missionOfFloor(tower.currentFloor));
    }

    void onResetClick() {
        if (resetsLeft() == 0) showLocalTip("starcalc_70");
        else if (tower.currentFloor <= 1) showLocalTip("tower_at_its_foot");
        else OnlineManager::sharedManager()->userResetTower();
    }

    // The switch between the stages, which the layout keeps hidden.
    void onMoveTo() {
        // Needs no request. A player at floor 30 who turns to the second stage has wishFloor()
        // 121, shown as 1, and clickState() stageNotReached, so the prizes disappear and the fight
        // is refused.
        tower.setStateNegated();
        showFloor();
        refreshTower();
    }

    void onIntroductionClick() {
        if (CCBIntroduction* const rules = addChild(CCBIntroduction::create(), 129))
            rules->setContent(kIntroductionType::tower, getPrority() - 10);
    }

    TowerManager tower;
    u32 resetsUsed = 0; // today
    FightStart fight{this};
};

} // namespace

CCB_PANEL(TowerActivityLayer)
