/*
 * Reads and writes the few values from which the first screen chooses its way in. beginOwnAccount
 * notes the mode and clears the login mark, which then stays cleared until setLoggedIn(true), so
 * an attempt that breaks off leads back to the question.
 */
#include "LoginLayer/LoginSettings.h"

#include "engine/settings.h"
#include "platform/CredentialStore.h"

namespace LoginSettings {

constexpr int ownAccountMode = 1;

std::string userName() { return Settings::getText("UserName"); }
std::string password() { return CredentialStore::getInstance()->get(CredentialStore::passwordName); }
bool savesPassword() { return Settings::getBool("IsPasswordSave", true); }

void rememberAccount(const std::string& name, const std::string& password) {
    Settings::setText("UserName", name);
    Settings::write(); // the credential store writes at once, and the two belong together
    CredentialStore::getInstance()->set(CredentialStore::passwordName, password);
}

void setSavesPassword(bool saves) { Settings::setBool("IsPasswordSave", saves); }

// With the mark at 1 and the mode at 1, an empty password still gives ask. With the same mark and
// another mode the answer is device, and the password is not looked at.
Way wayIn() {
    if (Settings::getText("LoginOK") != "1") return Way::ask;
    if (Settings::getInt("LoginMode") != ownAccountMode) return Way::device;
    return password().empty() ? Way::ask : Way::ownAccount;
}

void beginOwnAccount() {
    Settings::setInt("LoginMode", ownAccountMode);
    setLoggedIn(false);
}

void setLoggedIn(bool loggedIn) {
    Settings::setText("LoginOK", loggedIn ? "1" : "0");
    Settings::flush();
}

std::string lastZoneName() { return Settings::getText("LastLogin"); }
void setLastZoneName(const std::string& name) { Settings::setText("LastLogin", name); }

} // namespace LoginSettings
