// The form for a new account.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "engine/edit_box.h"

class CCBRegistLayer : public LayoutPanel<CCBRegistLayer>, public EditBoxDelegate {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBRegistLayer.ccbi";

    // The key of the text for the first rule that is broken; null when all hold.
    static const char* findFault(std::string_view name, std::string_view password, std::string_view again);

private:
    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, node_particle)
    CCB_NODES(EditBox, BoxName, BoxPassword, BoxAgain)
    CCB_SELECTORS(onRegist, onBack)
    CCB_OBSERVE("LOGIN_GAMESTART_NOTE", onBack)

    void loadLayer() override;
    void editBoxReturned(EditBox* box) override;
    void onRegist();
    void onBack();
};
