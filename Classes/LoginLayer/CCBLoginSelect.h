// The account panel: log in with a name and a password, start at once as a guest, or go on to register.
#pragma once

#include "LoginLayer/AccountForm.h"

class CCBLoginSelect : public LayoutPanel<CCBLoginSelect, AccountForm> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBLoginSelect.ccbi";

private:
    CCB_NODES(ControlButton, BtnClose, BtnBegin2) // the second is the quick start
    CCB_NODES(Label, LblOffer)
    CCB_SELECTORS(onBegin, onRegister, onClose)
    CCB_SELECTOR_AS("onBegin2", onQuickStart)
    CCB_OBSERVE("LOGIN_GAMESTART_NOTE", onClose)

    void loadLayer() override;
    void onBegin();
    void onQuickStart();
    void doLoginGuest();
    void onRegister();
    void onClose();
};
