// The title screen. It fetches the login configuration; a tap anywhere then logs in, or asks for an account.
#pragma once

#include "Controlls/QzToggleButton.h"
#include "LoginLayer/AccountForm.h"

struct HttpResponse;

class CCBLoginLayer : public LayoutPanel<CCBLoginLayer, AccountForm> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBLoginLayer.ccbi";
    static inline bool ms_bFirstEnter = true; // until a configuration has arrived

    // The account panel and the registration stand in place of the title, one at a time.
    void openDialog(Node* dialog);
    static void closeDialog(Node* dialog);

    // A tap logs the remembered account in. This shows the way out for who cannot use it, or wants another.
    void offerOtherAccount();

    void showUpdate(); // of the resources

private:
    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, node_particle, nodeCenter)
    CCB_NODES(Node, nodeIOS) // the title and the prompt
    CCB_NODES(Label, LblPrompt, LblVersion)
    CCB_NODES(ControlButton, btn_login_with_id)
    CCB_SELECTORS(onScreen, onLoginWithID)

    // Hidden in this edition, where the channel or the account panel asks.
    CCB_NODES(ControlButton, BtnBegin, BtnRegister, btn_login_with_weixin, btn_login_with_try)
    CCB_AT(Node, weChatCaption, "20/1")
    CCB_AT(Node, trialCaption, "20/3")
    CCB_NODES(QzToggleButton, Ticket) // "remember the password"
    CCB_SELECTORS(onBegin, onRegister, onLoginWithQQ, onLoginWithWX, onLoginWithTry, onLoginOut)

    CCB_OBSERVE("LOG_IN_ERROR", offerOtherAccount)
    CCB_OBSERVE("LOGIN_CANCEL_NOTE", showTitle)
    CCB_OBSERVE("LOGIN_GAMESTART_NOTE", hideTitle)

    void loadLayer() override;
    void getConfigInfo();
    void onConfigUrlResponse(const HttpResponse& response);
    void updateOK();
    void showLoginButtons(bool shown);
    void hideTrialLogin();
    void showTitle() { nodeIOS->visible = true; }
    void hideTitle() { nodeIOS->visible = false; }

    void onScreen();
    void onLoginWithID();
    void onBegin();
    void onRegister();
    void onLoginWithQQ();
    void onLoginWithWX() {}
    void onLoginWithTry() {}
    void onLoginOut() {}

    int configRetries = 0;
};
