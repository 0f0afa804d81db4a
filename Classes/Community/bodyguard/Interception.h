// Over the road: another player's caravan, with the way to intercept it.
#pragma once

#include "Community/bodyguard/Caravan.h"
#include "Network/Commands.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Escort.h"
#include "engine/control_button.h"

// It has nothing to show until getUserInfo() is called and answered, so whoever creates it must
// make that call.
class CCBBodyguardPlayerLayer : public LayoutPanel<CCBBodyguardPlayerLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBBodyguardPlayerLayer.ccbi";

    void getUserInfo(u32 owner, u32 interceptionsDone);

private:
    CCB_NODES(Sprite, Picture)
    CCB_NODES(Label, lblName, lblLv, lblFightValue, lblKeapTime)
    CCB_NODES(CaravanLoad, Load)
    CCB_NODES(ControlButton, btnIntercept)
    CCB_SELECTORS(onIntercept)
    CCB_OBSERVE("USER_GET_ESCORT_USERINFO_NOTE", showCaravan)
    CCB_OBSERVE("USER_START_KEAP_HORSE_NOTE", beginDuel)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void loadLayer() override { touch(-40, -41); }
    // A null reply changes nothing on the panel.
    void showCaravan(const cli_user_get_escort_user_info_out* caravan);
    void onRefused(const Refusal* refusal);
    void onIntercept();
    void beginDuel(const cli_user_start_arena_battle_out* reply);

    // It is 0 until getUserInfo(); onIntercept() sends it, so the duel is for the owner last asked
    // about.
    u32 ownerId = 0;
    // Worked out once in getUserInfo() from the count passed in; it does not change when a duel
    // starts.
    bool mayIntercept = false; // today
};
