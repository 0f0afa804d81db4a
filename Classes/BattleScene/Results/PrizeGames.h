// Two more ways to hand out a battle's prizes: five cards to pick from, and a great wheel. Nothing in the
// game opens them: the victory panel has a dial of its own.
#pragma once

#include "BattleScene/Results/PrizeDial.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Battle.h"
#include "engine/control_button.h"
#include "engine/label.h"
#include "engine/sprite.h"

struct CCBPanelCardSelectNewDelegate {
    virtual ~CCBPanelCardSelectNewDelegate() = default;
    virtual void onPanelCardSelectNewSlotClick(u32 price, u32 turn) = 0; // is to ask the server for a prize
    virtual void onPanelCardSelectNewClose() = 0;
    virtual void onPanelCardSelectNewReturn() = 0;
};

// The prizes are shown, turned over and shuffled. The first pick is free, and each further one dearer.
// Whenever the player hesitates for twenty seconds, the game moves on for him.
class CCBPanelCardSelectNew : public LayoutPanel<CCBPanelCardSelectNew, GrayLayer> {
public:
    static constexpr auto layoutFile = "BattleResultNew/PanelCardSelect.ccbi";

    Weak<CCBPanelCardSelectNewDelegate> delegate;

    void setData(const std::vector<item_unit_t>& prizes);
    void setCardPrize(item_unit_t prize); // what the picked card turns out to be

private:
    CCB_NODES(Node, Bg, NextPrice)
    CCB_NODES(Label, Gold)
    CCB_NODES(DigitLabel, CountDown)
    CCB_NUMBERED(ControlButton, Slot, 0, 4)
    CCB_NODES(ControlButton, BtnStart, BtnClose, BtnRenew, BtnReturn)
    CCB_SELECTORS(onStart, onSlotClick, onRenew, onClose, onReturn)

    void loadLayer() override { touch(-10, -11); }
    void onStart();
    void allowPicks();
    void onSlotClick(Node* slot);
    void pickFirst();
    void onRenew();
    void onClose();
    void onReturn();

    int cardsLeft() const;
    u32 nextPrice() const;
    void countDownTo(Callback<> end);
    void tick();

    std::array<Sprite*, 5> cards{}; // by place; null once it is turned up for good
    int picked = 0;
    bool mayPick = false;
    int secondsLeft = 0;
    Callback<> onTimeUp;
};

// Fourteen prizes and three turns, for 0, 5 and 10 gold; or all that is left for what remains of the price.
class CCBPanelDialSelect : public LayoutPanel<CCBPanelDialSelect, GrayLayer> {
public:
    static constexpr auto layoutFile = "BattleResultNew/PanelDialSelect.ccbi";

    Weak<CCBPanelCardSelectNewDelegate> delegate;

    void setData(const std::vector<item_unit_t>& prizes, u32 price);
    void setPrize(item_unit_t prize, bool bagFull);

private:
    CCB_NUMBERED(Sprite, Item, 0, 13)
    CCB_NODES(ControlButton, BtnDial, BtnGold, BtnReturn)
    CCB_NODES(Label, LblDesc, LblGoldTotal)
    CCB_SELECTORS(onDial, onGold, onReturn)
    CCB_OBSERVE("USER_GET_ALL_BATTLE_PRIZE_NOTE", getAllBattlePrize)

    void loadLayer() override;
    void onDial();
    void onWheelStopped(const PrizeDial::Prize& prize);
    void onGold();
    void getAllBattlePrize(const cli_user_get_all_battle_prize_out* reply);
    void onReturn();

    PrizeDial* wheel = nullptr;
    u32 priceLeft = 0;
    u32 turnsMade = 0;
    bool bagFull = false;
};
