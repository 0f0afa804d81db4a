// The three rewards for the stars of the current map, with a tab for its normal and one for its hard
// missions.
#pragma once

#include "Community/Control/ClaimButton.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Controlls/LayoutPanel.h"
#include "Rules/StarRewards.h"
#include "engine/control_button.h"
#include "engine/progress.h"

// Opens on the normal tab; whoever adds the popup can call selectTab afterwards to show the other
// one.
class CCBCollectStarLayer : public LayoutPanel<CCBCollectStarLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/CCBCollectStarLayer.ccbi";

    enum Tab { normalTab = 1, hardTab = 2 };
    // Anything but hardTab is taken as normal.
    void selectTab(int tab);

private:
    CCB_NODES(ControlButton, btn_Normal, btn_Hard)
    CCB_NODES(Label, labStars)
    CCB_NODES(Progress, StarBar)
    CCB_NUMBERED(Label, Threshold, 1, 3)
    CCB_NUMBERED(RewardSlots, Prizes, 1, 3)
    CCB_NUMBERED(ClaimButton, btnGift, 1, 3)
    CCB_SELECTORS(onNormal, onHard, onGetGift1, onGetGift2, onGetGift3)
    CCB_OBSERVE("GETMISSIONCOMPLETE_NOTE", showStars)
    CCB_RENEW(refreshInfo())

    void loadLayer() override;
    void onNormal() { selectTab(normalTab); }
    void onHard() { selectTab(hardTab); }
    void refreshInfo();
    // Also the answer to GETMISSIONCOMPLETE_NOTE, so it must cope with a tally that is still
    // missing.
    void showStars();

    // The layout's handlers carry no number, so each button has its own, which passes on its
    // reward, counted from 1.
    void onGetGift1() { getGift(1); }
    void onGetGift2() { getGift(2); }
    void onGetGift3() { getGift(3); }
    void getGift(int reward);
    void getStarsPrizeComplete(const PendingClaim::Reply& reply);

    // The map is set once, on loading; selectTab changes only the difficulty.
    StarMap shown;
    PendingClaim claiming;
};
