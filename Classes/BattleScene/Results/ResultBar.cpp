/*
 * Decides which ways out the player is offered after a battle, by the mission's kind and the
 * hero's level. setMission() has to run before a button is pressed, as it keeps the kind that
 * onReturn() and onOther() turn into a panel to open.
 */
#include "BattleScene/Results/ResultBar.h"

#include "BattleScene/BattleEntry.h"
#include "Community/Control/EnergyOffer.h"
#include "Community/MenuTag.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

CCB_PANEL(ResultBar);

static kUIMenuTag panelOfMissions(int kind) {
    switch (kind) {
    case MissionKind::normal:
        return MenuTag::missions;
    case MissionKind::elite:
        return MenuTag::eliteBosses;
    case MissionKind::tower:
        return MenuTag::tower;
    case MissionKind::hard:
        return MenuTag::hardMissions;
    case MissionKind::treasure:
        return MenuTag::treasureMissions;
    case MissionKind::guildWar:
        return MenuTag::guildWarField;
    default:
        return MenuTag::none;
    }
}

void ResultBar::setMission(const MissionConf_t& mission) {
    const int kind = missionKind = mission.missionType;
    const UserData& user = *UserData::sharedInstance();
    const u32 level = user.hero->getLV();
    const bool isSeasoned = level >= 20, isDuel = kind == 3;

    // What cannot be fought again from here: the tower, a guild war, a normal mission with fancy
    // set, and an elite one once eliteLeft is down to 0. A hero of level 19 sees neither button,
    // whatever the kind.
    const bool isOver = kind == MissionKind::tower || kind == MissionKind::guildWar ||
                        (kind == MissionKind::normal && mission.fancy != 0) ||
                        (kind == MissionKind::elite && user.ex->eliteLeft <= 0);
    BtnRetry->visible = isSeasoned && !isOver;
    BtnOther->visible = isSeasoned && kind != MissionKind::treasure && kind != 13 && !isDuel;
    if (isSeasoned && isDuel) BtnReturn->setLbl(getLocalString("str_back"));

    if (level <= 3)
        ControlTipsEx::create()->bindSiblingTarget(BtnReturn, getLocalString("str_back_community"));
}

void ResultBar::onReturn() {
    // Treasure missions show no BtnOther, so the way back itself opens their panel.
    const bool goesOn = missionKind == MissionKind::tower || missionKind == MissionKind::treasure;
    returnToTown(goesOn ? panelOfMissions(missionKind) : MenuTag::none);
}

void ResultBar::onOther() { returnToTown(panelOfMissions(missionKind)); }

void ResultBar::onRetry() { GameManager::sharedInstance()->restartBattle(); }

void ResultBar::onEnergyWanted() { offerEnergy(); }
