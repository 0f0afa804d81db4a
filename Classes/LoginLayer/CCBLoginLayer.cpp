/*
 * Runs the title screen from the login configuration to the login itself. On the first entry
 * loadLayer() requests the configuration, and onConfigUrlResponse() takes it, asks again or leaves
 * the retry to the player. A tap goes to the channel's login first and otherwise follows the
 * remembered way in. Dialogs are children of this layer and hide the title; closeDialog() shows it
 * again. After an update, updateOK() either loads the new data or has the app closed.
 */
#include "LoginLayer/CCBLoginLayer.h"

#include "AudioResource.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/CCBLoginSelect.h"
#include "LoginLayer/CCBRegistLayer.h"
#include "LoginLayer/CheckResLayer.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LoginSettings.h"
#include "LoginLayer/QzHttpLogin.h"
#include "LoginLayer/ServerConfig.h"
#include "ResourcesManager/GameData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/device.h"
#include "engine/timers.h"
#include "platform/OcProxy.h"
#include "platform/PluginChannel.h"
#include "platform/SDKInterface.h"
#include "platform/ThirdPlatform.h"

CCB_PANEL(CCBLoginLayer)

namespace {

// With the first request this makes four before the player is asked. The count is not reset, so
// after that each failed request leads straight back to the dialog.
constexpr int mostConfigRetries = 3;
constexpr int dialogZ = 129;

} // namespace

void CCBLoginLayer::loadLayer() {
    touch(-5, -6);
    btn_login_with_id->setTouchPriority(-15);
    coverScreen(backdrop);
    LoginLayer::addLoginParticle(node_particle, 0, -150);
    AudioResource::shareAudioResource()->playBgSound("music/logn.mp3");

    LblVersion->text = LocalLanguage::formatLocalString("login_version", ThirdPlatform::getAppVersion());
    // The prompt grows and fades for one second; the second pair takes no time, so it is back at
    // full strength at once and the pulse starts over.
    Action* const away = Act::together({Act::scaleTo(1, 1.05f), Act::fadeOut(1)});
    Action* const back = Act::together({Act::scaleTo(0, 1), Act::fadeIn(0)});
    LblPrompt->runAction(Act::forever(Act::sequence({away, back})));

    showRememberedAccount();
    Ticket->setselect(LoginSettings::savesPassword());
    hideTrialLogin();
    SDKInterface::getInstance()->setLoginState(false); // or the channel's kit would not ask again

    // The flag is static and outlives this layer: whoever comes back to the title keeps the
    // configuration already taken.
    if (ms_bFirstEnter) getConfigInfo();
    else offerOtherAccount(); // he may have logged out to use it
}

void CCBLoginLayer::getConfigInfo() {
    showLoginButtons(false);
    // Each request puts the waiting sign up and each answer takes it down, so a retry has to pass
    // through here again.
    QzTopLayer::getInstance()->ShowWaiting();
    QzHttpBridge::getInstance()->getConfigUrl({this, &CCBLoginLayer::onConfigUrlResponse});
}

void CCBLoginLayer::onConfigUrlResponse(const HttpResponse& response) {
    QzTopLayer::getInstance()->RemoveWaiting();
    if (ServerConfig::takeLoginConfig(response)) {
        ms_bFirstEnter = false;
        showLoginButtons(true);
    } else if (configRetries < mostConfigRetries) {
        ++configRetries;
        getConfigInfo();
    } else {
        QzTopLayer::getInstance()->ShowNetClose({this, &CCBLoginLayer::getConfigInfo});
    }
}

void CCBLoginLayer::showLoginButtons(bool shown) {
    BtnBegin->visible = BtnBegin->enabled = shown;
    BtnRegister->visible = BtnRegister->enabled = shown;
}

// There are no trial accounts: WeChat takes their place.
void CCBLoginLayer::hideTrialLogin() {
    btn_login_with_weixin->position = btn_login_with_try->position;
    weChatCaption->position = trialCaption->position;
    btn_login_with_try->visible = trialCaption->visible = false;
}

void CCBLoginLayer::offerOtherAccount() {
    const bool channelAsksForAccount = PluginChannel::getInstance()->isFunctionSupported("logout");
    // The button is hidden where the channel can log out by itself, and also where the way in is
    // to ask, since a tap on the screen then opens the same panel.
    btn_login_with_id->visible = !channelAsksForAccount && LoginSettings::wayIn() != LoginSettings::Way::ask;
}

void CCBLoginLayer::onScreen() {
    // True means that the channel has taken the login over; the game's own ways must not start
    // beside it.
    if (SDKInterface::getInstance()->sdkLogin()) return;

    QzHttpLogin* const service = QzHttpLogin::getInstance();
    switch (LoginSettings::wayIn()) {
    case LoginSettings::Way::ask:
        return onLoginWithID();
    case LoginSettings::Way::ownAccount:
        return service->login(LoginSettings::userName(), LoginSettings::password());
    case LoginSettings::Way::device:
        return service->loginSDK(Device::description());
    }
}

void CCBLoginLayer::onLoginWithID() { openDialog(CCBLoginSelect::create()); }
void CCBLoginLayer::onRegister() { openDialog(CCBRegistLayer::create()); }

void CCBLoginLayer::openDialog(Node* dialog) {
    // Without a dialog the title has to stay, or the screen would be left with neither.
    if (!dialog) return;
    place(this, dialog, nodeCenter->position)->setZOrder(dialogZ);
    hideTitle();
}

void CCBLoginLayer::closeDialog(Node* dialog) {
    // The parent is asked before the dialog is closed, while it still hangs there. A dialog opened
    // elsewhere has another parent and is simply closed.
    if (auto* const title = dynamic_cast<CCBLoginLayer*>(dialog->getParent())) title->showTitle();
    LoginController::sharedInstance()->close(dialog);
}

void CCBLoginLayer::onBegin() {
    if (!checkFilledIn()) return;
    QzHttpLogin::getInstance()->tryAccount(edit_box_user->text, edit_box_pwd->text, Ticket->getTurnOn());
}

// The open platform takes over from here; should it never answer, the screen is given back.
void CCBLoginLayer::onLoginWithQQ() {
    QzTopLayer::getInstance()->ShowWaiting();
    schedule(
        this, [](CCBLoginLayer*) { QzTopLayer::getInstance()->RemoveWaiting(); }, after(15));
}

void CCBLoginLayer::showUpdate() {
    if (CheckResLayer* const update = addChild(CheckResLayer::create(), dialogZ))
        update->onFinished = {this, &CCBLoginLayer::updateOK};
}

void CCBLoginLayer::updateOK() {
    // No library address means that only resources changed, and these can be used without a
    // restart. The search path is set before the data is loaded, so that loading goes by the new
    // one. The buttons come back even if loading fails, after the message.
    if (Global::_so_url.empty()) {
        CommonUtility::setSearchpath();
        if (!GameData::loadAllConf())
            QzTopLayer::getInstance()->showOKMsgBox(LocalLanguage::getLocalString("update_data_unusable"),
                                                    Align::centre);
        return showLoginButtons(true);
    }

    // A new library counts from the next start.
    const std::string message =
        LocalLanguage::formatLocalString("update_succ_restart", OcProxy::Inst()->getAppName());
    // The app ends from the handler of the message box, not here, so that the player can read why.
    const auto onUpdateClose = [](CCBLoginLayer*) { OcProxy::Inst()->exitApp(); };
    QzTopLayer::getInstance()->showOKMsgBox(message, Align::centre, {}, {}, {this, onUpdateClose});
}
