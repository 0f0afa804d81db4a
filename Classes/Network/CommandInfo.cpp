#include "Network/CommandInfo.h"

#include "Network/Commands.h"
#include "Network/Messages/All.h"
#include "Utility/record_dump.h"
#include "engine/log.h"

template <class Message>
static constexpr MessageInfo infoOf = {
    .blank = [] { return encoded(Message()); },
    .isWhole =
        [](std::span<const u8> body) {
            Message message;
            return decode(body, message);
        },
    .describe =
        [](std::span<const u8> body) {
            Message message;
            decode(body, message);
            return RecordDump::of(message);
        },
};

#define DESCRIBE_COMMAND(name, id, In, Out) {id, #name, infoOf<In>, infoOf<Out>},
static constexpr CommandInfo commands[] = {ALL_COMMANDS(DESCRIBE_COMMAND)};
static_assert(std::ranges::all_of(commands,
                                  [](const CommandInfo& command) {
                                      return std::ranges::count(commands, command.id, &CommandInfo::id) == 1;
                                  }),
              "two commands have one id");

std::span<const CommandInfo> allCommands() { return commands; }

const CommandInfo* findCommand(u16 id) {
    const auto* found = std::ranges::find(commands, id, &CommandInfo::id);
    return found == std::end(commands) ? nullptr : found;
}

void logMessage(MessageInfo CommandInfo::*side, const Frame& message, const std::string& who) {
    const CommandInfo* const command = findCommand(message.head.cmd);
    if (!command) return;
    const u32 error = message.head.result;
    logLine(
        "%s%s %s %s",
        who.c_str(),
        side == &CommandInfo::request ? "->" : "<-",
        command->name,
        (error ? "refused with " + std::to_string(error) : (command->*side).describe(message.body)).c_str());
}
