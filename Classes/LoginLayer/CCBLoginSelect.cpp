/*
 * Gathers an account in one of three ways and hands it to QzHttpLogin: typed in, remembered or
 * made up for a guest. The quick start uses the remembered password if there is one and otherwise
 * asks before it registers a guest. Registration replaces this panel on the title screen, while
 * closing brings the title back.
 */
#include "LoginLayer/CCBLoginSelect.h"

#include "Controlls/QzTopLayer.h"
#include "LoginLayer/CCBLoginLayer.h"
#include "LoginLayer/CCBRegistLayer.h"
#include "LoginLayer/LoginSettings.h"
#include "LoginLayer/QzHttpLogin.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"

#include <algorithm>
#include <random>

CCB_PANEL(CCBLoginSelect)

namespace {

// Mixed, but for the last digit. By the system's chance: the game's own can be guessed.
std::string randomWord(int letters, int digits) {
    std::random_device chance;
    std::string word;
    while (letters-- > 0) word += char(std::uniform_int_distribution<int>('a', 'z')(chance));
    while (digits-- > 0) word += char(std::uniform_int_distribution<int>('0', '9')(chance));
    // The last character stays out of the shuffle and so remains a digit: six letters and three
    // digits may give "k4qz7bmx2". At least one character must be asked for, as end() - 1 needs
    // one.
    std::shuffle(word.begin(), word.end() - 1, chance);
    return word;
}

} // namespace

void CCBLoginSelect::loadLayer() {
    touch(-30, -31);
    BtnClose->setTouchPriority(-40);
    showRememberedAccount();
    if (LoginSettings::password().empty()) return;
    LblOffer->text = LocalLanguage::getLocalString("login_or");
    BtnBegin2->setTitle(LocalLanguage::getLocalString("login_play_on"));
}

void CCBLoginSelect::onBegin() {
    if (!checkFilledIn()) return;
    LoginSettings::beginOwnAccount();
    // There is no Ticket on this panel, so the flag that CCBLoginLayer reads from it is fixed
    // here.
    QzHttpLogin::getInstance()->tryAccount(edit_box_user->text, edit_box_pwd->text, true);
}

void CCBLoginSelect::onQuickStart() {
    if (const std::string password = LoginSettings::password(); !password.empty())
        return QzHttpLogin::getInstance()->login(LoginSettings::userName(), password);

    QzTopLayer::getInstance()->showOKCancelMsgBox(LocalLanguage::getLocalString("guest_login"),
                                                  Align::centre,
                                                  {},
                                                  {},
                                                  {},
                                                  {this, &CCBLoginSelect::doLoginGuest});
}

void CCBLoginSelect::doLoginGuest() {
    LoginSettings::beginOwnAccount();
    QzHttpLogin::getInstance()->setIsNeedScreenShot(true);
    // Nine characters for the name and six for the password keep to the 6 to 12 that
    // CCBRegistLayer demands.
    QzHttpLogin::getInstance()->regist(randomWord(6, 3), randomWord(0, 6), Deployment::get("contact_email"));
}

void CCBLoginSelect::onRegister() {
    if (auto* const title = dynamic_cast<CCBLoginLayer*>(getParent()))
        title->openDialog(CCBRegistLayer::create());
    // Not closeDialog(), which would show the title behind the registration just opened.
    removeFromParent();
}

void CCBLoginSelect::onClose() { CCBLoginLayer::closeDialog(this); }
