// What the login remembers from one start of the game to the next. The password lives in the credential
// store, the rest in the settings.
#pragma once

#include <string>

namespace LoginSettings {

std::string userName();
std::string password();
bool savesPassword();
void rememberAccount(const std::string& name, const std::string& password);
void setSavesPassword(bool saves);

// What a tap on the first screen does: it asks, until an account has logged in and its password is kept.
enum class Way { ask, ownAccount, device };
Way wayIn();
void beginOwnAccount(); // which has yet to prove itself
void setLoggedIn(bool loggedIn);

std::string lastZoneName();
void setLastZoneName(const std::string& name);

} // namespace LoginSettings
