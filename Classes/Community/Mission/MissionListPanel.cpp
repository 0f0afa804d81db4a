/*
 * Turns a tap on a tile into a chosen mission, shows its details, and guards the way to a fight or
 * a raid. `selected` ties this together: setBottomInfo() sets it, and the fight and raid buttons
 * read it when they are tapped. `records` decides the stars, the marks on prizes already won and
 * whether a raid is allowed, so it has to be up to date before setBottomInfo() runs. The derived
 * lists fetch the missions and supply the checks that differ between them.
 */
#include "Community/Mission/MissionListPanel.h"

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Mission/CCBRaidTimesLayer.h"
#include "Community/Mission/RaidManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

// Grey is only a look. The button stays enabled, so that a tap on it still reaches its handler,
// which tells the player what is missing.
static void lightUp(ControlButton* button, bool ready, const char* picture, const char* pressed) {
    constexpr auto grey = "public/public_btn_gray.png";
    button->setBackground(ready ? picture : grey);
    button->setBackground(ready ? pressed : grey, ControlButton::State::highlighted);
    button->enabled = true;
}

// Hero experience comes from two sources, the foes and those pass prizes that are experience
// items. Prizes of other kinds add nothing.
static u32 experienceOf(const MissionConf_t& mission) {
    u32 sum = MissionRules::experienceOfFoes(mission);
    for (const itemDrop_t& prize : mission.passPrize)
        sum += prize.item_id == ItemId::heroExp ? prize.count : 0;
    return sum;
}

void MissionListPanel::loadLayer() {
    touch(Priority::routedPanel, Priority::routedPanel - 5);
    coverScreen(worldBgSp);
    Pages->onTap = {this, &MissionListPanel::onTile};
}

void MissionListPanel::selectMissionByMissionID(int missionId) {
    hinted = true;
    // Set even without a tile, so that the choice is still known when the tiles arrive.
    selected = missionId; // its tile may be yet to come
    if (Pages->getTile(missionId)) setBottomInfo(missionId);
}

// A new level may have opened a mission.
void MissionListPanel::onReLoadMission() {
    hinted = false;
    askForMissions();
}

void MissionListPanel::pointAt(Node* control, const char* textKey, int alignment) {
    pointer->bindSiblingTarget(control, getLocalString(textKey), {.alignment = alignment});
}

user_mission_t MissionListPanel::recordOf(u32 missionId) const {
    const auto found = std::ranges::find(records, missionId, &user_mission_t::mission_id);
    return found == records.end() ? user_mission_t{} : *found;
}

bool MissionListPanel::isSpent(u32 missionId) const {
    const MissionConf_t* const mission = GameData::getBattleMission(missionId);
    return mission && mission->fancy && recordOf(missionId).wins != 0;
}

// The condition for a raid: all stars won, and the mission can still be fought. A `fancy` mission
// that was won once fails here, however many stars it has.
bool MissionListPanel::isMastered() const {
    return recordOf(selected).stars == MissionRules::fullStars && !isSpent(selected);
}

// Choosing

void MissionListPanel::onTile(MissionButton* tile) {
    if (!tile->isUnlocked()) explainClosed(tile->tag);
    else if (tile->tag != selected) setBottomInfo(tile->tag);
}

void MissionListPanel::explainClosed(u32 missionId) const {
    if (const MissionConf_t* mission = GameData::getBattleMission(missionId))
        QzTopLayer::getInstance()->ShowTip(whyClosed(*mission));
}

// Without a tile for the mission the choice falls back to `none`. select() then finds no tile
// either and just takes the marker away, while the texts below keep their last content.
void MissionListPanel::setBottomInfo(int missionId) {
    const MissionButton* const tile = Pages->getTile(missionId);
    selected = tile ? missionId : none;
    Pages->select(selected);
    if (!tile) return;

    const MissionConf_t& mission = *GameData::getBattleMission(missionId);
    OnlineManager::sharedManager()->userGetMissionRecord(missionId);
    lblMission->text = mission.name;
    lblStory->text = mission.desc;
    expNumT->text = formatText("%d", experienceOf(mission));
    eneryNumT->text = formatText("%d", MissionRules::energyFor(missionId));
    showPrizes(mission);
    lightUp(startBtn, tile->isUnlocked(), "public/public_btn_red.png", "public/public_btn_red_light.png");
    lightUp(btnRaid, isMastered(), "public/button_jade.png", "public/button_jade_light.png");
}

// Two slots for what the first victory brings and what each brings, and the last for three stars. Where each
// brings more than these can name, what he will not win again gives way.
void MissionListPanel::showPrizes(const MissionConf_t& mission) {
    for (Node* slot : Slot) slot->visible = false;
    const u32 stars = recordOf(mission.ID).stars;
    // Slots count from 1 and the last is kept for the stars, so two are free here. With three
    // common prizes and a mission already won, the first-victory prizes are left out and the first
    // two common ones fill both slots. Before the first victory the first-victory prizes come
    // first, and common ones take what remains.
    const bool givesWay = stars > 0 && std::ssize(mission.commonPrize) >= Slot.size();

    int slot = 1;
    for (const itemDrop_t& prize : mission.firstPrize)
        if (slot < Slot.size() && !givesWay)
            showPrize(slot++, {prize.item_id, u32(prize.count)}, "mission_tip11", stars > 0);
    for (const itemDrop_t& prize : mission.commonPrize)
        if (slot < Slot.size()) showPrize(slot++, {prize.item_id, u32(prize.count)}, "mission_tip12", false);

    // Goes straight to the last slot, whatever the loops above have filled. If there is no such
    // prize, the slot stays hidden.
    if (const auto prize = MissionRules::fullStarsPrize(mission.ID))
        showPrize(Slot.size(), *prize, "mission_tip18", stars == MissionRules::fullStars);
}

void MissionListPanel::showPrize(int slot, item_unit_t prize, const char* captionKey, bool won) {
    Slot[slot]->visible = true;
    Prize[slot]->setItem(prize.item_id, int(prize.count));
    PrizeCaption[slot]->text = getLocalString(captionKey);
    PrizeMark[slot]->visible = won;
}

// Fighting and raiding

void MissionListPanel::onAddEnery() {
    OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::energyPurchases, true);
}

// One raid runs at a time. On its own mission both buttons show its rounds.
static bool isRaiding(int selected) {
    // True means that a raid is in the way and the player has been shown something: the rounds if
    // it is this mission's raid, or else the question of canRaid() whether to stop it. With the
    // counter at 0, canRaid() agrees silently and the answer is false.
    RaidManager& raid = *RaidManager::sharedInstance();
    if (raid.getCounter() == 0 || raid.getMapID() != u32(selected)) return !raid.canRaid();
    raid.onShowPrize();
    return true;
}

// The list may have chosen the next mission before the hero's level allows it.
void MissionListPanel::onStartFight() {
    const MissionButton* const tile = Pages->getTile(selected);
    // Nothing is chosen, or the chosen mission has no tile yet.
    if (!tile) return;

    // Each check speaks for itself when it fails, so they are chained to let only the first one do
    // so. Energy and room in the bag are left to fight.send(), which checks them through
    // mayFight().
    if (!tile->isUnlocked()) explainClosed(selected);
    else if (!isRaiding(selected) && hasFightsLeft()) fight.send(selected, {.type = battleType()});
}

void MissionListPanel::onRaids() {
    if (!isMastered()) return showLocalTip("mission_tip13");
    if (!isOldEnoughToRaid() || isRaiding(selected) || !hasFightsLeft()) return;

    const UserData& user = *UserData::sharedInstance();
    // Asks for the energy of a single fight, since the number of rounds is not yet known here.
    if (user.getEnery() < MissionRules::energyPerFight)
        return CCBGetGuideLayer::showGetGuideLayer(GuideType::energy, getLocalString("mission_tip4"));
    onDeleteArrow();

    // Wants at least two free places: with 50 in all, 48 used passes and 49 does not. A fuller bag
    // only brings a question, and confirming it goes on to the same onShowRaids().
    if (user.bagUsed + 1 < user.bagCapacity) return onShowRaids();
    QzTopLayer::getInstance()->showOKCancelMsgBox(getLocalString("mission_tip5"),
                                                  Align::centre,
                                                  getLocalString("default_title"),
                                                  getLocalString("mission_tip6"),
                                                  getLocalString("default_cancel_text"),
                                                  {this, &MissionListPanel::onShowRaids});
}

void MissionListPanel::onShowRaids() { CCBRaidTimesLayer::showOn(this, selected); }
