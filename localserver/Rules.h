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
//     const Rules bagRules = {
//         rule(Cmd::buyHammer, buyHammer),
//         at(Occasion::newDay, forgetPurchases),
//     };
//
// A rule for a request without a body takes none; one for a reply without a body returns nothing. When a rule
// throws an Error, the asking role is put back as it was and the rule's pushes are dropped; anything else is
// changed only after the last check. Other roles and guilds are only looked at, until World::edit() hands one
// out; all that has changed is saved before the reply leaves. No rule counts its command for the bounties or
// the day's activity: Network/Deeds.cpp has the table by which that is done.
//
// The family's claims and counters are lines of the same table (Rules/Claims.h). What it must remember is a
// State (State.h).
#pragma once

#include "localserver/Errors.h"
#include "localserver/Lists.h"
#include "localserver/World.h"

#include <functional>
#include <utility>

namespace Server {

// When a family has something to do unasked. None of it may refuse, nor count on the order of the families.
enum class Occasion {
    creation, // of a player's role, before its first day
    newDay,   // at his first visit of a day; progress.last_login_date is still that of the last, or 0
    request,  // before each rule and each login, and before a new day: what has ended meanwhile, at its time
    login,    // he is on line, and the reply is about to be made from the role
    removal,  // he never came back, and makes way: nobody is to remember him
};

// A line of a family's table.
struct Rule {
    std::function<void()> enter;
};

// Enters its lines for as long as the program runs.
struct Rules {
    Rules(std::initializer_list<Rule> lines);

    // The reply's body, for a known command and a whole request. Throws the Error with which it is refused.
    static std::vector<u8> apply(World& world, Role& role, u16 command, std::span<const u8> body);

    static void start(World& world);
    static void mark(Occasion occasion, World& world, Role& role);
    static void completeLogin(World& world, Role& role, cli_user_login_ex_out& reply);
};

Rule at(Occasion occasion, void (*work)(World&, Role&));
Rule atStart(void (*work)(World&)); // of the server: the world is loaded, and has its residents

// Adds to the login's extension what is not kept as it travels. What it pushes follows that reply.
Rule inLogin(void (*fill)(World&, Role&, cli_user_login_ex_out&));

template <class Message> Message decoded(std::span<const u8> body) {
    Message message;
    decode(body, message);
    return message;
}

using BodyRule = std::function<std::vector<u8>(World&, Role&, std::span<const u8> body)>;
Rule bodyRule(u16 command, BodyRule answer);

template <class In, class Out, class Reply, class... Request>
Rule rule(Command<In, Out> command, Reply (*answer)(World&, Role&, const Request&...)) {
    static_assert(sizeof...(Request) == !std::is_same_v<In, no_body> && (std::is_same_v<Request, In> && ...));
    static_assert(std::is_same_v<Reply, std::conditional_t<std::is_same_v<Out, no_body>, void, Out>>);

    return bodyRule(command, [answer](World& world, Role& role, [[maybe_unused]] std::span<const u8> body) {
        if constexpr (std::is_void_v<Reply>) {
            answer(world, role, decoded<Request>(body)...);
            return std::vector<u8>();
        } else {
            return encoded(answer(world, role, decoded<Request>(body)...));
        }
    });
}

} // namespace Server
