// What the player sees of an error code, of the game server or of the account service.
#pragma once

#include <string>

namespace DealErrorCode {

// Those on which the game acts.
enum : int {
    tokenRefused = 1033,
    nameTaken = 1100,
    hasRole = 1113,
    friendAlreadyFought = 1243,
    notLoggedIn = 10003,
    sessionOver = 10005,
    busy = 10024,
    accountStopped = 10087,
    updateNeeded = 10088,
    notInGuild = 10105,
    clientTooOld = 10106,
};

// The text if there is one, else the code's own.
std::string textOf(int code, const std::string& text);

// Two codes ask for an update or end the game. The others show a tip, unless it would tell him what he knows.
void dealErrorFunc(int code, const std::string& text = {});

} // namespace DealErrorCode
