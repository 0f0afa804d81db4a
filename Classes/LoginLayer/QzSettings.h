// The town's settings: who and where the player is, music and sound, the helper, and the way back to the
// login. It stands in a SettingsLayer, and closes with that.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Controlls/QzButton.h"

class QzSettings : public LayoutPanel<QzSettings, NinePatch> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/QzSettings.ccbi";

    // Nothing in the game calls these.
    void onFeedback();
    void onUser();
    void onAbout();
    void onBulletin();

private:
    CCB_NODES(Label, LblIdCaption, LblId, LblServerCaption, LblServer)
    CCB_NODES(QzButton, BtnMusic, BtnSound, BtnHelper, BtnLogout)
    CCB_SELECTORS(onMuteMusic, onMuteEffectSound, onHelper, onBackGameLogin, onBackGame)

    void loadLayer() override;
    void showSwitches();

    void onMuteMusic();
    void onMuteEffectSound();
    void onHelper();
    void onBackGameLogin();
    void onBackGame();
};
