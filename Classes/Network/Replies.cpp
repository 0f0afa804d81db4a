/*
 * Keeps one program-wide table from command number to route, which the constructor of Replies
 * fills and find() searches. The free functions at the end build routes that leave the body
 * undecoded.
 */
#include "Network/Replies.h"

#include "Utility/LocalLanguage.h"

#include <map>

static std::map<u16, ReplyRoute>& routesByCommand() {
    // Built on the first call, so a static Replies in another source file can register whatever
    // the order of initialization. It is not deleted, so lookups still work while the program
    // exits.
    static auto& all = *new std::map<u16, ReplyRoute>;
    return all;
}

Replies::Replies(std::initializer_list<ReplyRoute> routes) {
    for (const ReplyRoute& route : routes) {
        // emplace() leaves a present entry alone, so the first route for a command stays in force.
        const bool isNew = routesByCommand().emplace(route.command, route).second;
        SOFT_ASSERT(isNew, "a command has two handlers");
    }
}

const ReplyRoute* Replies::find(u16 command) {
    const auto found = routesByCommand().find(command);
    return found == routesByCommand().end() ? nullptr : &found->second;
}

bool Replies::passes(LengthCheck check, const byte_array_t& rest) {
    if (check == unchecked || rest.left() == 0) return true;
    logLine("%s", LocalLanguage::getLocalString("word_length_over").c_str());
    return false;
}

ReplyRoute handled(u16 command, void (*handler)()) {
    return {command, [=](auto&&...) { handler(); }};
}

ReplyRoute signalled(u16 command, const char* name) {
    return {command, [=](auto&&...) { post(name); }};
}

ReplyRoute ignored(u16 command) {
    return {command, [](auto&&...) {}};
}
