// A row of a list of rewards, as wide as a TabWindow's page allows: an emblem with a number on it, what must
// be reached, what that gives, and the button. The page holds the PendingClaim, and fills its list anew.
//
//     ClaimRow* row = ClaimRow::create();
//     row->setGoal("BonusNew/goal_level.png", "25", formatLocalString("goal_level", 25));
//     row->Rewards->showRecipe(recipe);
//     row->setState(claimStateOf(claimed, reached), {this, [id](Page* self) { self->claim(id); }});
#pragma once

#include "Community/Control/ClaimButton.h"
#include "Community/Control/RewardSlots.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"

constexpr ClaimState claimStateOf(bool claimed, bool reached) {
    return claimed ? ClaimState::claimed : reached ? ClaimState::claimable : ClaimState::notYet;
}

class ClaimRow : public LayoutPanel<ClaimRow, Node> {
public:
    static constexpr auto layoutFile = "BonusNew/ClaimRow.ccbi";

    // In the goal's text, what stands between two "$" is yellow.
    void setGoal(const std::string& emblem, const std::string& number, const std::string& text);

    // A row that is not yet earned has a button only if that has something to say.
    void setState(ClaimState state, Callback<> claim, const std::string& tipWhileNotYet = {});

    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ClaimButton, BtnGet)

private:
    CCB_NODES(Sprite, Title)
    CCB_NODES(Label, LblNumber)
    CCB_NODES(ColorLabelTTF, LblDesc)
    CCB_SELECTORS(onGet)

    void onGet() { claimed(); }

    Callback<> claimed;
};

// Fills the list, and brings the first row that can be claimed into sight. Null rows are left out.
void showClaimRows(class ListBox* list, std::vector<ClaimRow*> rows);
