/*
 * Fills the name and password from the stored login, names what is missing, and leads the player
 * from the first box to the second.
 */
#include "LoginLayer/AccountForm.h"

#include "Controlls/QzTopLayer.h"
#include "LoginLayer/LoginSettings.h"

void AccountForm::showRememberedAccount() {
    edit_box_user->text = LoginSettings::userName();
    edit_box_pwd->text = LoginSettings::password();
    // Only the name box reports back, so finishing the password does not open its box again.
    edit_box_user->delegate = this;
}

bool AccountForm::checkFilledIn() const {
    const bool hasName = !edit_box_user->text.empty(), hasPassword = !edit_box_pwd->text.empty();
    if (hasName && hasPassword) return true;

    // At least one box is empty here, so the last case means both.
    const char* const missing = hasName       ? "enter_password"
                                : hasPassword ? "enter_account"
                                              : "enter_account_password";
    showLocalTip(missing);
    return false;
}

void AccountForm::editBoxReturned(EditBox*) { edit_box_pwd->open(); }
