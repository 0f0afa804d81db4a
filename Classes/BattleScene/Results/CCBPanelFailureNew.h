// The hero has fallen, or his time is up. The player leaves, if he likes straight to where he can grow
// stronger, as far as that is open to him; in the tower he may pay to rise again.
#pragma once

#include "BattleScene/ResultPopups.h"
#include "Community/Control/PendingRequest.h"
#include "Community/MenuTag.h"
#include "Controlls/LayoutPanel.h"
#include "engine/control_button.h"
#include "engine/label.h"
#include "engine/sprite.h"

// Puts the ways that are open so far from each other, with their middle at `x`. The town's guide does it too.
void spreadOpenWays(std::initializer_list<Node*> ways, float x, float distance);

class CCBPanelFailureNew : public LayoutPanel<CCBPanelFailureNew, GrayLayer> {
public:
    static constexpr auto layoutFile = "BattleResultNew/PanelFailureNew.ccbi";

    CCBPanelFailureNew();

    Weak<LostBattle> battle;
    Callback<kUIMenuTag> onChoice; // before he gives up: the panel that he wants to see in the town

    void setNeedRevive(bool offered);
    void setTimeIsUp(); // he may be unhurt, and needs no pills

    // Nothing in the game calls these.
    void countDown(int seconds); // and then he leaves
    void shakeSelf();

private:
    CCB_NODES(ControlButton, skillup, discipleup, recharge_package, supreme_welfare)
    CCB_NODES(ControlButton, BtnRenew, BtnReturn, BtnReturn2)
    CCB_NODES(Label, LblAdvice, LblFirstAdvice, lbltext, lblneedGold, LblCountDown)
    CCB_NODES(Sprite, sprGold)
    CCB_SELECTORS(onRenew, onReturn)
    CCB_SELECTOR_AS("SkillUp", onClickSkillUp)
    CCB_SELECTOR_AS("DiscipleUp", onClickDiscilpeUp)
    CCB_SELECTOR_AS("RechargePackage", onClickRechageAndWelfare)
    CCB_SELECTOR_AS("SupremeWelfare", onClickRechageAndWelfare)
    CCB_OBSERVE("GET_AND_BUY_ENERY_COUNT", onShowDialog)

    void loadLayer() override;

    u32 revivePrice() const;
    void onRenew();
    void reviveInBattle();

    void onClickSkillUp() { leaveFor(MenuTag::skills); }
    void onClickDiscilpeUp() { leaveFor(MenuTag::followers); }
    void onClickRechageAndWelfare();
    void onReturn() { leaveFor(MenuTag::none); }
    void leaveFor(kUIMenuTag panel);

    void onShowDialog(const int* purchases);

    PendingRequest reviving;
};
