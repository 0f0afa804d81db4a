// The caravan that the player has drawn, among the five that there are. He may draw again, buy the best, and
// set out.
#pragma once

#include "Community/bodyguard/Caravan.h"
#include "Network/Messages/Escort.h"
#include "Network/OnlineManager.h"
#include "engine/control_button.h"

class CCBBodyguardInfoLayer : public LayoutPanel<CCBBodyguardInfoLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBBodyguardInfoLayer.ccbi";

    enum Hint { rerollHint = 2, startHint }; // sub-steps of the lesson
    Node* guide(int hint); // answers its button; until that is pressed the other is disabled

private:
    CCB_NUMBERED(ControlButton, btnHorse, 1, 5) // tagged with their qualities
    CCB_NODES(Sprite, Glow)
    CCB_NODES(Label, lblAward, lblTip)
    CCB_NODES(CaravanLoad, Load)
    CCB_NODES(ControlButton, btnRefresh, btnBegin)
    CCB_SELECTORS(onHorse, onRefresh, onCall, onBegin, onClose)
    CCB_OBSERVE("USER_CHOOSE_HORSE_NOTE", onChosen)
    CCB_OBSERVE("USER_REFRESH_HORSE_NOTE", onRerolled)
    CCB_OBSERVE("USER_START_ESCORT_NOTE", onStarted)
    CCB_RENEW(OnlineManager::sharedManager()->userChooseHorse())

    void loadLayer() override;
    void onChosen(const cli_user_choose_horse_out* reply);
    void onRerolled(const cli_user_refresh_horse_out* reply);
    void showCaravan(u32 drawn, u32 rerollsDone);

    void onHorse(Node* button);
    void onRefresh();
    void onCall();
    bool canBeBettered() const;
    void onBegin();
    void onStarted();
    void onClose();
    void followHint(Hint hint);

    u32 quality = 0, rerolls = 0;
};
