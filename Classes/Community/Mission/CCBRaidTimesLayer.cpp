/*
 * Lets the player choose how many rounds of a mission to raid, and shows what they cost in energy
 * and gold. showOn creates the popup, gives it a touch priority and then hands over the mission,
 * which settles the type, builds the picker and shows the price, in that order. Afterwards a turn
 * of the picker or the toggle runs showPrice again, while the energy notes may rebuild the picker.
 * start ends it: a tower sweep goes to CCBTowerRaidLayer, any other raid to RaidManager, and the
 * popup removes itself.
 */
#include "Community/Mission/CCBRaidTimesLayer.h"

#include "Community/Control/EnergyOffer.h"
#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Community/Mission/CCBTowerRaidLayer.h"
#include "Community/Mission/CCBTreasuresLayer.h"
#include "Community/Mission/RaidManager.h"
#include "Community/Mission/TowerManager.h"
#include "Community/SubLayerManager.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

CCB_PANEL(CCBRaidTimesLayer)

CCBRaidTimesLayer* CCBRaidTimesLayer::showOn(Node* parent, u32 missionId) {
    const MissionConf_t* const mission = GameData::getBattleMission(missionId);
    if (!mission) logLine("There is no mission %u to raid", missionId);
    CCBRaidTimesLayer* const popup = mission ? create() : nullptr;
    if (!popup) return nullptr;

    // Over a panel of priority -30 the popup gets -40 and -41. touch has to come before
    // setMission, because setTimes derives the picker's priority from getPrority().
    const auto* const panel = dynamic_cast<ThirdLayer*>(parent);
    const int priority = panel ? panel->getPrority() - 10 : -100;
    popup->touch(priority, priority - 1);
    popup->setMission(missionId, mission->name);
    return parent->addChild(popup, panel ? 1000 : 0); // there its own questions come before it
}

u32 CCBRaidTimesLayer::fightsLeftToday(u32 missionId) {
    if (MissionRules::isTreasure(missionId)) return CCBTreasuresLayer::fightsLeft(missionId);
    // eliteLeft is signed and the answer is not: without the floor at 0 a value of -1 would turn
    // into 4294967295 fights.
    if (MissionRules::isElite(missionId)) return std::max(UserDataEx::shareInstance()->eliteLeft, 0);
    return MissionRules::mostRounds;
}

void CCBRaidTimesLayer::loadLayer() { touch(-30, -31); }

void CCBRaidTimesLayer::setMission(u32 id, const std::string& missionName) {
    missionId = id;
    lblName->text = formatLocalString("str_mission_in_raid", missionName);

    using enum RAID_TYPE;
    // The type must be settled before setTimes, which reads it to decide about the treasure text.
    // A tower floor gets no picker, so rounds() answers 1 for it and both energy handlers do
    // nothing.
    setRaidType(MissionRules::isTowerFloor(id) ? tower : MissionRules::isTreasure(id) ? treasure : ordinary);
    if (raidType != tower) setTimes(1);
    showPrice();
}

void CCBRaidTimesLayer::setRaidType(RAID_TYPE type) {
    raidType = type;
    const bool ordinary = type == RAID_TYPE::ordinary;
    unTreasure->visible = EneryItem->visible = ordinary;
    IsTreasure->visible = !ordinary;
    TowerPicture->visible = type == RAID_TYPE::tower;

    if (type == RAID_TYPE::tower) {
        const int best = UserDataEx::shareInstance()->towerBest;
        const auto key =
            TowerManager::stageOf(best) == 2 ? "str_battle_raid_tower_top" : "str_battle_raid_tower";
        LblTimes->setText(formatLocalString(key, TowerManager::displayFloor(best)));
        lblName->text = getLocalString("tower_sweep_title");
    }
}

// The count

u32 CCBRaidTimesLayer::mostRounds() const {
    const u32 energy = UserData::sharedInstance()->getEnery();
    return MissionRules::mostRoundsNow(missionId, energy, fightsLeftToday(missionId));
}

void CCBRaidTimesLayer::setTimes(int count) {
    if (picker) picker->removeFromParent();
    // The picker takes its highest number when it is created, so a new maximum needs a new picker.
    // offered keeps that number for onAttributes to compare with.
    offered = mostRounds();
    picker = PickerPlace->addChild(QzNumberView::create(offered, getPrority() - 1));
    picker->setDelegate(this);
    picker->setTimes(count);
    if (raidType == RAID_TYPE::treasure)
        LblTimes->setText(formatLocalString("str_raid_tims_for_treasure", fightsLeftToday(missionId)));
}

// Energy grows all the time, and leaves his choice alone. Who buys some here wants to use it.
void CCBRaidTimesLayer::onAttributes() {
    // The note may come without a change that matters: if the energy grows but still allows the
    // same number of rounds, the picker is left alone. Otherwise it is rebuilt with the number
    // chosen before.
    if (picker && mostRounds() != offered) setTimes(rounds());
}

void CCBRaidTimesLayer::onEnergyBought() {
    // Asks mostRounds() afresh, since offered may still hold the number from before the purchase.
    if (picker) setTimes(mostRounds());
}

// The price

u32 CCBRaidTimesLayer::price() const {
    // A raid is paid by the round: 5 rounds at 2 gold each make 10. A sweep has one price for the
    // way from the current floor to the best one.
    if (raidType != RAID_TYPE::tower) return MissionRules::goldPerRound(missionId) * rounds();
    const UserDataEx& ex = *UserDataEx::shareInstance();
    return MissionRules::towerSweepPrice(ex.towerFloor, ex.towerBest);
}

void CCBRaidTimesLayer::showPrice() {
    // An ordinary raid with the toggle off costs no gold, so costGold shows 0, while the tip below
    // still names what paying would cost. The other two types show their price whatever the toggle
    // says.
    const bool staysFree = raidType == RAID_TYPE::ordinary && !btReward->getTurnOn();
    lblCost->text = formatText("%d", MissionRules::energyFor(missionId) * rounds());
    costGold->text = formatText("%d", staysFree ? 0 : price());

    const auto tip = raidType == RAID_TYPE::tower ? "str_battle_raid_tower_tip" : "str_raid_tip_for_treasure";
    LblTips->setText(formatLocalString(tip, price()));
}

void CCBRaidTimesLayer::start(bool paid) {
    // When checkPrice refuses, the popup stays open with its count unchanged. An unpaid start
    // skips the check, and an unpaid sweep is sent with a price of 0.
    if (paid && !checkPrice({ItemId::gold, price()}, "fund_auto_raid_no_enough_gold")) return;

    if (raidType == RAID_TYPE::tower) CCBTowerRaidLayer::sweep(paid ? price() : 0);
    else RaidManager::sharedInstance()->requestRaid(missionId, rounds(), paid);
    removeFromParent();
}

void CCBRaidTimesLayer::onAddEnery() { offerEnergy(); }

void CCBRaidTimesLayer::onAddGold() {
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::recharge, ShowSubLayerType::push);
    giveWay();
}

// On the top overlay it would stay in front of the shop, to which the box for a lack of gold leads too.
void CCBRaidTimesLayer::giveWay() {
    const Node* const windows = panelHooks().menuNode();
    // Runs after a message box is answered too, whatever the answer was, so the presence of the
    // recharge window decides. A popup that stands on a panel instead of the overlay stays.
    if (getParent() == QzTopLayer::getInstance() && windows && windows->getChildByTag(MenuTag::recharge))
        removeFromParent();
}
