// Where a newcomer picks a kind of hero, sees how it looks and fights, and names it.
#pragma once

#include "LoginLayer/RoleCreationPanel.h"

class CCBCreateRoleLayerNew : public LayoutPanel<CCBCreateRoleLayerNew, RoleCreationPanel> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBCreateRoleLayerNew.ccbi";

private:
    CCB_AT(Node, figurePlace, "210")
    CCB_NODES(Sprite, halfImg, selectFrame)
    CCB_NODES(Label, equipDesc, featureDesc, skillDesc)
    CCB_SELECTORS(selectRole)

    void loadLayer() override;
    void selectRole(Node* button);
    void setTitle();
    void setHeroAnima();
    void setHalfHeroAnima();

    int displayedType = -1; // none until a button is pressed: the layout shows the swordsman
};
