#include "BattleScene/Results/ResultBar.h"

#include "BattleScene/BattleEntry.h"
#include "Community/MenuTag.h"
#include "Controlls/QzMessageBox.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "Rules/MissionRules.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString, MissionRules::energyPerFight;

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
    const u32 level = UserData::sharedInstance()->hero->getLV();
    const bool isSeasoned = level >= 20, isDuel = kind == 3;

    const bool repeats = kind == MissionKind::normal
                             ? mission.fancy == 0
                             : kind != MissionKind::tower && kind != MissionKind::guildWar;
    BtnRetry->visible = isSeasoned && repeats;
    BtnOther->visible = isSeasoned && kind != MissionKind::treasure && kind != 13 && !isDuel;
    if (isSeasoned && isDuel) BtnReturn->setLbl(getLocalString("str_back"));

    if (level <= 3)
        ControlTipsEx::create()->bindSiblingTarget(BtnReturn, getLocalString("str_back_community"));
}

void ResultBar::onReturn() {
    const bool goesOn = missionKind == MissionKind::tower || missionKind == MissionKind::treasure;
    returnToTown(goesOn ? panelOfMissions(missionKind) : MenuTag::none);
}

void ResultBar::onOther() { returnToTown(panelOfMissions(missionKind)); }

void ResultBar::onRetry() {
    const UserData& user = *UserData::sharedInstance();
    const u32 energy = user.getEnery();

    if (missionKind == MissionKind::elite && (energy < energyPerFight || user.ex->eliteLeft <= 0))
        return showLackMessageBox(getLocalString("str_no_spirit_or_count1"));

    // With less than this for a hard mission he is sent back to its list, whatever the fight itself costs.
    constexpr u32 energyForHardRetry = 10;
    const u32 needed = missionKind == MissionKind::hard ? energyForHardRetry : energyPerFight;
    if ((missionKind == MissionKind::normal || missionKind == MissionKind::hard) && energy < needed)
        return showLackMessageBox(formatLocalString("str_no_spirit", needed));
    if (user.isBagFull()) return showLackMessageBox(getLocalString("bag_full_tip"));

    GameManager::sharedInstance()->restartBattle();
}

void ResultBar::showLackMessageBox(const std::string& message) {
    QzMessageBox* const box =
        QzMessageBox::create(QzMessageBox::okOnly, {}, message, {this, &ResultBar::onOther});
    box->setMsgAlignment(Align::centre);
    box->showMessageBox();
}
