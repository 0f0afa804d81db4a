/*
 * Turns the list of commands into a constant table, so that code which knows only the id in a
 * frame can still make, check or describe its body. For each message class the compiler builds
 * three functions without captures, and the table keeps their addresses for the request and the
 * reply. A line of the log takes this path: the id in the frame's head finds the entry, the
 * caller's pointer to member picks the side, and that side decodes and describes the body.
 */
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
            // The result of decode is not asked for here, so a body that isWhole turns down still
            // gets its line in the log.
            decode(body, message);
            return RecordDump::of(message);
        },
};

// The name is used twice, as text here and as a constant in Cmd: chat becomes {630, "chat",
// infoOf<cli_user_chat_in>, infoOf<cli_user_chat_out>}.
#define DESCRIBE_COMMAND(name, id, In, Out) {id, #name, infoOf<In>, infoOf<Out>},
static constexpr CommandInfo commands[] = {ALL_COMMANDS(DESCRIBE_COMMAND)};

// Two commands with one id do not compile: the compiler shows both their lines.
#define CASE_OF_COMMAND(name, id, In, Out) case id:
[[maybe_unused]] static void eachCommandHasItsOwnId(u16 id) {
    switch (id) { ALL_COMMANDS(CASE_OF_COMMAND) break; }
}

std::span<const CommandInfo> allCommands() { return commands; }

const CommandInfo* findCommand(u16 id) {
    // The search goes from entry to entry because the table follows the groups of the list, not
    // the ids: 955 stands before 501. A binary search would miss entries.
    const auto* found = std::ranges::find(commands, id, &CommandInfo::id);
    return found == std::end(commands) ? nullptr : found;
}

void logMessage(MessageInfo CommandInfo::*side, const Frame& message, const std::string& who) {
    const CommandInfo* const command = findCommand(message.head.cmd);
    if (!command) return;
    const u32 error = message.head.result;
    // An error in the head replaces the description, so the body of a refused message is not
    // decoded. The joined string is a temporary that lives until the call has ended, which is why
    // its c_str() may be passed on here but must not be kept.
    logLine(
        "%s%s %s %s",
        who.c_str(),
        side == &CommandInfo::request ? "->" : "<-",
        command->name,
        (error ? "refused with " + std::to_string(error) : (command->*side).describe(message.body)).c_str());
}
