// What the player sees of an error code, of the game server or of the account service.
#pragma once

#include <string>

namespace DealErrorCode {

// Two codes ask for an update or end the game. The others show a tip: the text if there is one, else the
// code's own.
void dealErrorFunc(int code, const std::string& text = {});

} // namespace DealErrorCode
