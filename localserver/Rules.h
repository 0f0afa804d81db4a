// What the server does for each command. A family of commands is one source file in Rules/: its rules, and at
// the end one table with a line a command. A command without a rule is refused as not open, unless Rules.cpp
// lists it among those for which an empty reply is the truth.
//
//     cli_user_buy_hammer_out buyHammer(World&, Role& role, const cli_user_buy_hammer_in& request) {
//         require(request.count > 0, Error::badData);
//         role.take(ItemId::gold, price);
//         ...
//         return {.gold_cost = price};
//     }
//
//     const Rules rules = {rule(Cmd::buyHammer, buyHammer)};
//
// A rule for a request without a body takes none; one for a reply without a body returns nothing. When a rule
// throws an Error, the asking role is put back as it was and the pushes are dropped; anything else is changed
// only after the last check.
#pragma once

#include "localserver/Errors.h"
#include "localserver/Lists.h"
#include "localserver/World.h"

#include <functional>
#include <utility>

namespace Server {

struct Rule {
    u16 command;
    std::function<std::vector<u8>(World&, Role&, std::span<const u8> body)> apply;
};

// Enters its rules for as long as the program runs.
struct Rules {
    Rules(std::initializer_list<Rule> rules);

    // The reply's body, for a known command and a whole request. Throws the Error with which it is refused.
    static std::vector<u8> apply(World& world, Role& role, u16 command, std::span<const u8> body);
};

template <class Message> Message decoded(std::span<const u8> body) {
    Message message;
    decode(body, message);
    return message;
}

template <class In, class Out, class Reply, class... Request>
Rule rule(Command<In, Out> command, Reply (*answer)(World&, Role&, const Request&...)) {
    static_assert(sizeof...(Request) == !std::is_same_v<In, no_body> && (std::is_same_v<Request, In> && ...));
    static_assert(std::is_same_v<Reply, std::conditional_t<std::is_same_v<Out, no_body>, void, Out>>);

    return {command, [answer](World& world, Role& role, [[maybe_unused]] std::span<const u8> body) {
                if constexpr (std::is_void_v<Reply>) {
                    answer(world, role, decoded<Request>(body)...);
                    return std::vector<u8>();
                } else {
                    return encoded(answer(world, role, decoded<Request>(body)...));
                }
            }};
}

} // namespace Server
