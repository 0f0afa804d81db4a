// What the player sees of an error code, of the game server or of the account service.
#pragma once

#include <string>

namespace DealErrorCode {

// Those on which the game acts.
enum : int {
    hasRole = 1113,
    friendAlreadyFought = 1243,
    notLoggedIn = 10003,
    sessionOver = 10005,
    updateNeeded = 10088,
    notInGuild = 10105,
    clientTooOld = 10106,
};

// Two codes ask for an update or end the game. The others show a tip, unless it would tell him what he knows:
// the text if there is one, else the code's own.
void dealErrorFunc(int code, const std::string& text = {});

} // namespace DealErrorCode
