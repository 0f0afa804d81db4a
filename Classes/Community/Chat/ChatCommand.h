// The commands that the makers' staff can type into the chat. Each begins with the deployment's
// "chat_command_prefix"; where that is empty there are none.
#pragma once

#include <string_view>

// False for a text that is no command, and may be sent.
bool runChatCommand(std::string_view text);
