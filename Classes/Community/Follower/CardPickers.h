// The popup in which the player chooses one of some followers by his card, and what it is used for.
#pragma once

#include "Community/Control/ListBox.h"
#include "Controlls/LayoutPanel.h"
#include "Utility/Records.h"

class CCBFollowerCard;

// With nobody to choose from, it leads to the draws.
class FollowerCardPicker : public LayoutPanel<FollowerCardPicker, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerSelectCard.ccbi";

    Callback<const follower_info_t&> onChosen; // the picker has closed by then

protected:
    void offer(const char* titleKey, std::vector<follower_info_t> followers, u32 chosenFollower = 0);
    virtual void onTouched(const follower_info_t&) {}
    virtual void onNobodyChosen();

private:
    CCB_NODES(Label, LblTitle)
    CCB_NODES(ListBox, Cards)
    CCB_NODES(ControlButton, confirmBtn, btnGotoDailCard)
    CCB_SELECTORS(onConfirm, onGotoDailCard)

    void loadLayer() override;
    void onSelect(Node* card);
    void showChoice();
    void onConfirm();
    void onGotoDailCard();

    std::vector<follower_info_t> candidates;
    std::vector<Weak<CCBFollowerCard>> cells; // likewise
    u32 chosenId = 0;
};

// For an assist slot: anybody but the one who fights.
class CCBFollowerHelperSelectorLayer
    : public LayoutPanel<CCBFollowerHelperSelectorLayer, FollowerCardPicker> {
public:
    void setBattlePos(u8 position);

private:
    void onNobodyChosen() override;
};

// For a promotion.
class CCBFollowerSelectCardLayer : public LayoutPanel<CCBFollowerSelectCardLayer, FollowerCardPicker> {
public:
    // The idle twins of the main card; without one, whoever has a twin.
    void setSelectCardType(const follower_info_t* main);

    static std::optional<follower_info_t>
    findFitfollow(const follower_info_t& main); // the least experienced twin

private:
    void onTouched(const follower_info_t& follower) override;
};

// For a part of a synthesis.
class CCBSelectPartCard : public LayoutPanel<CCBSelectPartCard, FollowerCardPicker> {
public:
    void setSlotAndPartInfo(std::vector<follower_info_t> fitting, u32 proposedId) {
        offer("follower_pick_part", std::move(fitting), proposedId);
    }
};
