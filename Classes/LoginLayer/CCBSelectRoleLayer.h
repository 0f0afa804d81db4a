// Shows the hero that the player has on the selected zone, before going there. Nothing in the game opens it.
#pragma once

#include "Controlls/LayoutPanel.h"

class CCBSelectRoleLayer : public LayoutPanel<CCBSelectRoleLayer> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBSelectRoleLayer.ccbi";

    void setUser(int roleType, int level, const std::string& nickname);

private:
    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, node_particle)
    CCB_NODES(Sprite, Role, RoleType)
    CCB_NODES(Label, LblLv, LblName, LblServerName)
    CCB_SELECTORS(onBegin, onCreate, onBack)

    void loadLayer() override;
    void onBegin();
    void onCreate();
    void onBack();
};
