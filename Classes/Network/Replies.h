// What becomes of each reply. Its handler settles the deed: it pays, credits and marks as claimed, whether or
// not a panel is left to show it. What only the sender knows waits with the request; a Price
// (Reward.h) is paid with pay(). A family of commands is one source file in Network/Commands: its
// request functions, its handlers, and at the end one table with a line a command:
//
//     int OnlineManager::userExpandPackageToOnline(u32 capacity) {
//         return sendDataToOnline(Cmd::expandPackage, {.capacity = capacity}, capacity);
//     }
//
//     static void userExpandPackageToOnlineCbk(const cli_user_expand_package_out& reply, u32 capacity) {
//         ...
//     }
//
//     static const Replies bagReplies = {
//         handled(Cmd::expandPackage, userExpandPackageToOnlineCbk),
//         handled(Cmd::useItem, userUseItemCbk).onError(fetchBag),
//         posted(Cmd::getFeedback, "USER_GET_FEEDBACK_NOTE", checked),
//         signalled(Cmd::removeFriend, "DEL_FRIEND_NOTE"),
//         ignored(Cmd::hidePlayers),
//     };
#pragma once

#include "Network/Messages/Shared.h"
#include "Network/OnlineManager.h"
#include "engine/notifications.h"

// A reply that ends early is used as far as it goes. One that is `checked` is dropped when bytes are left
// over.
enum LengthCheck { unchecked, checked };

struct ReplyRoute {
    u16 command;
    std::function<void(std::span<const u8> body, const std::any& context)> handle;
    void (*handleError)() = nullptr;

    // For the few commands that have work to do after an error that came without a text.
    ReplyRoute onError(void (*handler)()) const { return {command, handle, handler}; }
};

// Enters its routes for as long as the program runs.
struct Replies {
    Replies(std::initializer_list<ReplyRoute> routes);

    static const ReplyRoute* find(u16 command); // null: nobody handles it
    static bool passes(LengthCheck check, const byte_array_t& rest);
};

// The reply is decoded and given to `use`, together with the request's context.
template <class Out, class Use> ReplyRoute decodedFor(u16 command, LengthCheck check, Use use) {
    return {command, [=](std::span<const u8> body, const std::any& context) {
                Out reply;
                byte_array_t bytes(body);
                bytes.read(reply);
                if (Replies::passes(check, bytes)) use(reply, context);
            }};
}

// The handler takes the reply as a reference, const or not.
template <class In, class Out, class Reply>
ReplyRoute handled(Command<In, Out> command, void (*handler)(Reply&), LengthCheck check = unchecked) {
    return decodedFor<Out>(command, check, [=](Out& reply, const std::any&) { handler(reply); });
}

// The handler also takes what its request was sent with, as that very type; for a reply that nobody has asked
// for, zero or empty.
template <class In, class Out, class Reply, class Context>
ReplyRoute
handled(Command<In, Out> command, void (*handler)(Reply&, Context), LengthCheck check = unchecked) {
    return decodedFor<Out>(command, check, [=](Out& reply, const std::any& context) {
        using Value = std::remove_cvref_t<Context>;
        const auto* value = std::any_cast<Value>(&context);
        SOFT_ASSERT(value || !context.has_value(), "request and handler differ on the type of the context");
        handler(reply, value ? *value : Value());
    });
}

// The handler takes nothing, and the body is not looked at.
ReplyRoute handled(u16 command, void (*handler)());

// The reply is posted under this name.
template <class In, class Out>
ReplyRoute posted(Command<In, Out> command, const char* name, LengthCheck check = unchecked) {
    return decodedFor<Out>(command, check, [=](const Out& reply, const std::any&) { post(name, reply); });
}

// The name is posted alone.
ReplyRoute signalled(u16 command, const char* name);

ReplyRoute ignored(u16 command);
