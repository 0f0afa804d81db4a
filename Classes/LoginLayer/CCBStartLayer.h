// What a player sees who has logged in: the zone last played on, and the button that goes there.
#pragma once

#include "Controlls/LayoutPanel.h"

class CCBStartLayer : public LayoutPanel<CCBStartLayer> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBStartLayer.ccbi";

private:
    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, node_particle, StartGlow)
    CCB_NODES(Sprite, spr_icon, spr_lasted_sver) // the title; the band behind the zone's name
    CCB_NODES(ColorLayer, Curtain)
    CCB_SELECTORS(onStart, onBack)
    CCB_OBSERVE("START_GAME_NOTE", startGameCbk)

    void loadLayer() override;
    void onEnter() override;
    void onSelectSvr();
    void onStart();
    void onBack();
    void startGameCbk(); // fades out, and connects to the zone that is selected already
    void startNetWork();
};
