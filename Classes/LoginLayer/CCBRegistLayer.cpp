/*
 * Checks the form for a new account and sends it off. The boxes lead from one to the next, and
 * onRegist() asks findFault() for the first broken rule, shows its text, or registers. Nothing is
 * changed in the settings until the form has passed.
 */
#include "LoginLayer/CCBRegistLayer.h"

#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/CCBLoginLayer.h"
#include "LoginLayer/LoginLayer.h"
#include "LoginLayer/LoginSettings.h"
#include "LoginLayer/QzHttpLogin.h"
#include "Utility/CommonUtility.h"
#include "Utility/Deployment.h"

CCB_PANEL(CCBRegistLayer)

namespace {

constexpr std::string_view nameCharacters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789._";

bool hasFitLength(std::string_view text) {
    // Characters count, not bytes: six Chinese characters fit, though they take 18 bytes.
    const std::size_t length = CommonUtility::getUTF8Length(text);
    return length >= 6 && length <= 12;
}

} // namespace

const char*
CCBRegistLayer::findFault(std::string_view name, std::string_view password, std::string_view again) {
    // The order decides which text appears. With all three boxes empty the first two rules do not
    // apply, and the length check answers "password_error".
    if (name.empty() && !password.empty()) return again.empty() ? "enter_email_password" : "enter_email";
    if (!name.empty() && (password.empty() || again.empty())) return "enter_password";
    if (!hasFitLength(password) || !hasFitLength(again)) return "password_error";
    if (password != again) return "password_different";
    if (name.find_first_not_of(nameCharacters) != name.npos) return "username_illegal";
    if (!hasFitLength(name)) return "username_illegal_length";
    return nullptr;
}

void CCBRegistLayer::loadLayer() {
    touch(-10, -11);
    coverScreen(backdrop);
    LoginLayer::addLoginParticle(node_particle, 0, 0);
    // BoxAgain gets no delegate, so the chain from name to password to repetition ends there; with
    // one it would open itself again.
    BoxName->delegate = BoxPassword->delegate = this;
}

void CCBRegistLayer::editBoxReturned(EditBox* box) { (box == BoxName ? BoxPassword : BoxAgain)->open(); }

void CCBRegistLayer::onRegist() {
    if (const char* const fault = findFault(BoxName->text, BoxPassword->text, BoxAgain->text)) {
        // Compared as text, since two equal literals need not share an address.
        if (fault == std::string_view("password_different")) { // which was mistyped, the dots hide
            BoxPassword->text = BoxAgain->text = "";
            BoxPassword->open();
        }
        return showLocalTip(fault);
    }

    LoginSettings::beginOwnAccount();
    QzHttpLogin::getInstance()->setIsNeedScreenShot(false); // a guest's attempt may have failed before
    QzHttpLogin::getInstance()->regist(BoxName->text, BoxPassword->text, Deployment::get("contact_email"));
}

void CCBRegistLayer::onBack() { CCBLoginLayer::closeDialog(this); }
