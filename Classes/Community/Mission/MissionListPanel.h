// What the lists of normal, hard and elite missions share: the tiles, the chosen mission with its prizes, and
// the buttons that fight it or raid it.
#pragma once

#include "Community/Control/ItemView.h"
#include "Community/Mission/FightStart.h"
#include "Community/Mission/MissionPages.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Mission.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "engine/control_button.h"

class MissionListPanel : public LayoutPanel<MissionListPanel, GrayLayer>, public RoutedPanel {
public:
    void selectMissionByMissionID(int missionId) override;

protected:
    static constexpr int none = -1;

    CCB_NODES(Label, lblName)
    CCB_NODES(MissionPages, Pages)
    CCB_NODES(ControlButton, startBtn)

    void loadLayer() override;

    // What each list says for itself. A check that fails tells the player why.
    virtual kBattleType battleType() const = 0;
    virtual void askForMissions() = 0;
    virtual std::string whyClosed(const MissionConf_t& mission) const = 0;
    virtual bool hasFightsLeft() { return true; } // today
    virtual bool isOldEnoughToRaid() { return true; }

    user_mission_t recordOf(u32 missionId) const; // all zero for one that was never won
    bool isSpent(u32 missionId) const;            // a `fancy` mission can be won only once

    void setBottomInfo(int missionId); // chooses it
    void pointAt(Node* control, const char* textKey, int alignment);

    std::vector<user_mission_t> records; // of the missions won, as the server last listed them
    int selected = none;
    bool hinted = false; // somebody has led the player here, so the hand shows him on

private:
    CCB_NODES(Sprite, worldBgSp)
    CCB_NODES(Label, lblMission, lblStory, expNumT, eneryNumT)
    CCB_NUMBERED(Node, Slot, 1, 3)
    CCB_NUMBERED(ItemView, Prize, 1, 3)
    CCB_NUMBERED(Label, PrizeCaption, 1, 3)
    CCB_NUMBERED(Sprite, PrizeMark, 1, 3)
    CCB_NODES(ControlButton, btnRaid)
    CCB_SELECTORS(onAddEnery, onStartFight)
    CCB_SELECTOR_AS("onRaid", onRaids)
    CCB_OBSERVE("LVCHANGE_NOTE", onReLoadMission)
    CCB_RENEW(askForMissions())
    CCB_OBSERVE("RAIDTASK_COMPLETELNOTE", onDeleteArrow)

    void onTile(MissionButton* tile);
    void explainClosed(u32 missionId) const;
    void showPrizes(const MissionConf_t& mission);
    void showPrize(int slot, item_unit_t prize, const char* captionKey, bool won);
    bool isMastered() const;

    void onAddEnery();
    void onStartFight();
    void onRaids();
    void onShowRaids();

    void onReLoadMission();
    void onDeleteArrow() { pointer->unbindTarget(); }

    const Ref<ControlTipsEx> pointer = ControlTipsEx::create();
    FightStart fight{this};
};
