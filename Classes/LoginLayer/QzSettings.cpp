/*
 * Fills the settings panel and answers its buttons. The switches for music and sound keep no state
 * of their own: each tap changes the AudioResource, and showSwitches then draws the icons from it.
 * The way back to the login goes through the platform's SDK if that takes it on, otherwise through
 * a question to the player.
 */
#include "LoginLayer/QzSettings.h"

#include "AudioResource.h"
#include "Community/MenuTag.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "UserData.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"
#include "engine/settings.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"
#include "platform/ThirdPlatform.h"

CCB_PANEL(QzSettings);

static AudioResource* audio() { return AudioResource::shareAudioResource(); }

// Puts the value 6 units behind the caption's right edge, however long the translated caption is:
// a box at 20 that is 50 wide puts the value at 76.
static void showBehind(const Label* caption, Label* value, const std::string& text) {
    const Rect box = caption->getBoundingBox();
    value->position.x = box.x + box.width + 6;
    value->text = text;
}

// The image is the mute mark laid over the button, so "on" means having none.
static void showSwitch(QzButton* button, bool on) {
    if (on) button->removeImage();
    else button->setImage("public/setting_mute_icon.png", 1);
}

void QzSettings::loadLayer() {
    for (QzButton* const button :
         std::initializer_list<QzButton*>{BtnMusic, BtnSound, BtnHelper, BtnLogout}) {
        const auto [width, height] = button->getContentSize();
        // A button of 100 by 40 gets an area from -20, -20 that is 140 wide and 60 high.
        button->setTouchRect({-width / 5, -height / 2, width * 1.4f, height * 1.5f}); // with its word
    }
    BtnMusic->isSwitch = BtnSound->isSwitch = true;
    showBehind(LblIdCaption, LblId, std::to_string(UserData::sharedInstance()->userId));
    showBehind(LblServerCaption, LblServer, Settings::getText("LastLogin"));
    showSwitches();
}

// Both icons are read back from the audio settings, so they cannot drift from what is really set.
void QzSettings::showSwitches() {
    showSwitch(BtnMusic, audio()->getIsBgMusicOpen());
    showSwitch(BtnSound, audio()->getIsSoundEffectOpen());
}

void QzSettings::onMuteMusic() {
    audio()->setIsBgMusicOpen(!audio()->getIsBgMusicOpen());
    showSwitches();
}

void QzSettings::onMuteEffectSound() {
    audio()->setIsSoundEffectOpen(!audio()->getIsSoundEffectOpen());
    showSwitches();
}

void QzSettings::onHelper() {
    GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::helper, ShowSubLayerType::fresh);
}

void QzSettings::onBackGameLogin() {
    if (SDKInterface::getInstance()->sdkLogout()) return; // its answer ends in the logout

    // Reached only when sdkLogout returned false. The answer goes to the GameManager, not to this
    // panel.
    QzMessageBox* const box = QzMessageBox::create(QzMessageBox::okAndCancel,
                                                   {},
                                                   LocalLanguage::getLocalString("setting_doesgobacktologin"),
                                                   {GameManager::sharedInstance(), &GameManager::doLogout});
    box->setMsgAlignment(Align::centre);
    box->showMessageBox();
}

void QzSettings::onBackGame() {
    // The holder goes, and the panel with it; removing the panel alone would leave an empty layer
    // behind.
    if (Node* const holder = getParent()) holder->removeFromParent();
}

void QzSettings::onFeedback() {
    QzTopLayer::getInstance()->ShowWaiting();
    GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::feedback, ShowSubLayerType::fresh);
}

void QzSettings::onUser() { OcProxy::Inst()->enterUserCenter(); }

void QzSettings::onAbout() { OcProxy::Inst()->nativeOpenForum(Deployment::get("forum_url")); }

void QzSettings::onBulletin() {
    QzTopLayer::getInstance()->ShowWaiting();
    ThirdPlatform::getInstance()->onShowBulletin(this, Global::_bulletin_url, false);
}
