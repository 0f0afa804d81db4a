/*
 * Shows the treasure missions as cards and starts their fights and raids. loadLayer makes one Card
 * for each entry of the treasures table and points its two callbacks at the panel. A card decides
 * through opening and fightsLeft what it shows and which buttons answer. The fights left are not
 * stored here but worked out on each call from the VIP allowance and the visits in UserDataEx, to
 * which checkTreasureLevelStateAfterBattleWin adds.
 */
#include "Community/Mission/CCBTreasuresLayer.h"

#include "Community/Control/ItemView.h"
#include "Community/Mission/CCBRaidTimesLayer.h"
#include "Community/Mission/RaidManager.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/MissionRules.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

CCB_PANEL(CCBTreasuresLayer)

namespace {

struct Treasure {
    u32 missionId;
    int step; // of the tutorial, which opens it
    int portrait;
    u32 yield; // an item's id
};

// opening finds an entry by its distance from MissionRules::firstTreasure, so the rows must start
// with that mission and keep their ids in order without gaps. A further row would also need
// another Place, of which the layout has three.
constexpr Treasure treasures[] = {
    {90002, 40, 3001, ItemId::silver},
    {90003, 32, 3002, ItemId::power},
    {90004, 35, 3003, 21001},
};

int vipLevel() { return UserData::sharedInstance()->getVipLevel(); }

} // namespace

std::string CCBTreasuresLayer::opening(u32 missionId) {
    // The index is not checked, so the caller must pass a treasure's id. The second mission has
    // index 1 and so step 32.
    const int step = treasures[missionId - MissionRules::firstTreasure].step;
    return UserDataEx::shareInstance()->isStepEnabled(step)
               ? ""
               : GameData::getTutorialConfByStep(step)->opening();
}

u32 CCBTreasuresLayer::fightsLeft(u32 missionId) {
    if (!MissionRules::isTreasure(missionId)) return 0;
    const int visits = UserDataEx::shareInstance()->getTreasureVisits(missionId);
    // Subtracts in 64 signed bits, as the visits may exceed the allowance: 3 allowed and 5 visits
    // give -2 and so 0, where unsigned arithmetic would give 4294967294.
    return std::max<i64>(i64(GameData::getVipFunction(vipLevel(), vipTreasureFights)) - visits, 0);
}

void CCBTreasuresLayer::checkTreasureLevelStateAfterBattleWin(int missionId, int fights) {
    UserDataEx::shareInstance()->addTreasureVisits(u32(missionId), fights);
}

// One treasure: its place, what it yields, the fights left, and its two buttons.
class CCBTreasuresLayer::Card : public LayoutPanel<Card, Node> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/TreasureCard.ccbi";

    Callback<u32> fights, raids;

    void show(const Treasure& shown) {
        // The buttons and onupdateInfo read this copy, so a card needs show before it is of use;
        // until then its missionId is 0, which is no treasure.
        treasure = shown;
        if (const MissionConf_t* mission = GameData::getBattleMission(treasure.missionId)) {
            LblTitle->text = mission->name;
            LblStory->text = mission->desc;
        }
        Place->setPicture(formatText("SelectMissionResources/treasure_%d.jpg", treasure.missionId));
        Portrait->setPicture(formatText("headicon/headicon_%d.png", treasure.portrait));
        Yield->setItem(treasure.yield, 0);
        // The cards share one layout, so the id in the name tells their buttons apart, as in
        // Fight90002 and Fight90003.
        BtnFight->name = formatText("Fight%d", treasure.missionId);
        BtnRaid->name = formatText("Raid%d", treasure.missionId);

        if (TutorialManager::getInstance()->isCurTutorial(treasure.step, TutorialManager::anySubStep, true))
            ControlTipsEx::create()->bindSiblingTarget(BtnFight, getLocalString("str_click_here"));
    }

private:
    CCB_NODES(Sprite, Place, Portrait, Lock)
    CCB_NODES(Label, LblTitle, LblStory, LblLeft, LblBonus, LblOpening)
    CCB_NODES(ItemView, Yield)
    CCB_NODES(ControlButton, BtnFight, BtnRaid)
    CCB_SELECTORS(onStartBattle, onStartRaid)
    CCB_OBSERVE("BATTLESTART_TREASURE_UPDATE_NOTE", onupdateInfo)
    CCB_RENEW(onupdateInfo())

    // Without fights left the button still answers, for as long as a higher VIP level would bring more.
    void onupdateInfo() {
        // The label's text doubles as the test: an empty one means that the treasure is open. A
        // closed treasure counts as having no fights left, whatever the allowance says.
        LblOpening->text = opening(treasure.missionId);
        const bool open = LblOpening->text.empty();
        const u32 left = open ? fightsLeft(treasure.missionId) : 0;
        // With none left below the highest VIP level, the fight button stays enabled and leads to
        // the box in the panel's onStartBattle, while the raid button is off. At the highest level
        // both are off and the title says completed.
        const bool completed = left == 0 && vipLevel() >= VipConf::maxLevel;

        Place->grey = Portrait->grey = Lock->visible = !open;
        LblLeft->text = formatText("%d", left);
        LblBonus->text = formatLocalString(
            "str_treasure_vip_gift_tip", vipLevel(), MissionRules::treasureBonusPercent(vipLevel()));
        BtnRaid->enabled = left > 0;
        BtnFight->enabled = !completed;
        BtnFight->setTitle(getLocalString(completed ? "str_completed" : "treasure_fight"));
        BtnFight->visible = BtnRaid->visible = open;
    }

    void onStartBattle() { fights(treasure.missionId); }
    void onStartRaid() { raids(treasure.missionId); }

    Treasure treasure{};
};

void CCBTreasuresLayer::loadLayer() {
    for (int number = 1; const Treasure& treasure : treasures) {
        // The number advances even if no card could be made, so the cards after it still get their
        // own places.
        Card* const card = Place[number++]->addChild(Card::create());
        if (!card) continue;
        card->fights = {this, &CCBTreasuresLayer::onStartBattle};
        card->raids = {this, &CCBTreasuresLayer::onStartRaid};
        card->show(treasure);
    }
    touch(Priority::routedPanel, Priority::routedPanel - 5);
}

void CCBTreasuresLayer::showTip() {
    // At the highest level next lies one above maxLevel, and the text says so instead of promising
    // a further bonus.
    const int next = vipLevel() + 1;
    Tips->setText(
        next > VipConf::maxLevel
            ? formatLocalString("max_vip", VipConf::maxLevel)
            : formatLocalString("str_treasure_vip_tip", next, MissionRules::treasureBonusPercent(next)));
}

void CCBTreasuresLayer::onStartBattle(u32 missionId) {
    // A card's fight button can be pressed with nothing left, so the count is tested again here.
    if (fightsLeft(missionId) > 0) fight.send(missionId);
    else
        QzTopLayer::getInstance()->showOKCancelMsgBox(getLocalString("str_eliteboss_vip_add_cnt"),
                                                      Align::centre,
                                                      "",
                                                      getLocalString("bag_sure"),
                                                      "",
                                                      {});
}

void CCBTreasuresLayer::onStartRaid(u32 missionId) {
    // canRaid comes first, so no popup opens while a raid is not possible. Passing this panel as
    // the parent puts the popup in front of it.
    if (RaidManager::sharedInstance()->canRaid()) CCBRaidTimesLayer::showOn(this, missionId);
}

void CCBTreasuresLayer::onClose() {
    TutorialManager& tutorial = *TutorialManager::getInstance();
    for (const Treasure& treasure : treasures) {
        // The same test that made show put up the tip. Closing the panel during such a lesson
        // takes the tip away and moves the tutorial to its confirm status.
        if (!tutorial.isCurTutorial(treasure.step, TutorialManager::anySubStep, true)) continue;
        QzTutorialLayer::getInstance()->removeControlTip();
        tutorial.setNextTutorialStatus(Tutorial_status::confirm);
    }
    removeFromParent();
}
