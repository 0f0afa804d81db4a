// Another way to pick a hero: the three stand on a carousel, and the one in front is chosen. No route opens
// it.
#pragma once

#include "LoginLayer/RoleCreationPanel.h"

class CCBCreateRoleLayer : public LayoutPanel<CCBCreateRoleLayer, RoleCreationPanel> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBCreateRoleLayer.ccbi";

private:
    CCB_NUMBERED(Sprite, Role, 0, 2) // by type, about their parent's origin
    CCB_NODES(Sprite, spr_role_desc)
    CCB_NODES(ControlButton, BtnLeft, BtnRight)
    CCB_SELECTORS(onLeft, onRight)

    void loadLayer() override;
    void onLeft() { turn(-1); }
    void onRight() { turn(+1); }
    void turn(int steps);
    void update();
    void arrange();

    int direction = 0;
    int turnLeft = 0; // of a quarter turn, in degrees
};
