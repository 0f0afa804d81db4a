// A battle is won: the stars land, the counters roll up, the spoils lie in a row, and the dial offers one of
// six prizes for nothing, or all of them for gold.
#pragma once

#include "BattleScene/Results/PrizeDial.h"
#include "BattleScene/Results/VictoryResult.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Commands.h"
#include "Network/Messages/Battle.h"
#include "engine/control_button.h"
#include "engine/label.h"
#include "engine/random.h"
#include "engine/sprite.h"

class ControlTipsEx;

struct CCBPanelVictoryDelegate {
    virtual ~CCBPanelVictoryDelegate() = default;
    virtual void onPanelVictoryDial(u32 price, int slot) = 0; // is to lead to setPrize()
    virtual void onPanelVictoryReturn() = 0;
    virtual void onPanelVictoryClose() = 0;
};

class CCBPanelVictoryNew1 : public LayoutPanel<CCBPanelVictoryNew1, GrayLayer> {
public:
    static constexpr auto layoutFile = "BattleResultNew/PanelVictoryNew1.ccbi";

    Weak<CCBPanelVictoryDelegate> delegate;

    void setResult(const VictoryResult& victory);
    void setPrize(item_unit_t prize, bool bagFull); // the server's answer to the free turn

    // Nothing in the game calls these.
    void setUnion_WarVisibel(bool shown); // the offer of all prizes for gold
    void selectItem(int place);           // of the dial: its prize turns grey, and is announced

private:
    CCB_NODES(Node, Board, Rays, LblGoldDesc, Dismiss, MainDeed)
    CCB_NODES(Sprite, Hero)
    CCB_NUMBERED(Sprite, Star, 0, 2)
    CCB_NODES(
        Label, Word, LblCombo, LblTopCombo, LblSpendTime, LblTotalTime, LblExp, LblYxb, LblDesc, LblGold)
    CCB_NUMBERED(Sprite, Item, 0, 5)  // the dial's places
    CCB_NUMBERED(Sprite, Bonus, 0, 8) // those of the spoils
    CCB_NODES(ControlButton, BtnDial, BtnOk, BtnClose)
    CCB_SELECTORS(onDial, onOk, onClose)
    CCB_OBSERVE("USER_GET_ALL_BATTLE_PRIZE_NOTE", getAllBattlePrize)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void loadLayer() override;
    void landStars();
    void update();

    void onDial();
    void onDialStopped(const PrizeDial::Prize& prize);
    void onOk();
    void getAllBattlePrize(const cli_user_get_all_battle_prize_out* reply);
    void onRefused(const Refusal* refusal);
    void onClose();

    void showOffers();
    void pointAt(Node* button);
    void flyToBonus(Node* icon);

    VictoryResult result;
    PrizeDial* dial = nullptr;
    ControlTipsEx* hand = nullptr; // for a new player
    int bonusCount = 0;            // places taken

    bool turned = false, allTaken = false;
    bool busy = false; // with the server, or until the dial stands
    bool bagFull = false;

    int rolledFrames = 0;
    Dice dice{1};
};
