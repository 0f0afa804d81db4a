// What a panel means to do once the server has agreed. It is done by the request's own reply, and forgotten
// when the request is refused or lost, or the panel is gone. While it waits, a second tap sends nothing.
//
//     PendingRequest selling{Cmd::sellItem, "BAGSIZECHANGE_NOTE"};        a member of the panel
//     selling.send([&] { return online->userSellItemToOnline(key, id, 1); }, {this, &Bag::onSold});
#pragma once

#include "Network/Messages/Bonus.h"
#include "Network/SwapResult.h"

class PendingRequest {
public:
    using IsOwn = std::function<bool(const Payload&)>;

    PendingRequest(std::uint16_t command, std::string replyNote);
    ~PendingRequest();
    PendingRequest(const PendingRequest&) = delete;

    // `request` answers the bytes sent. It is not called while anybody waits for this command: a refusal
    // would not tell whose it is. `isOwn` picks the reply where its note also comes for other reasons. False
    // when nothing was sent, and then nobody is called.
    bool send(const std::function<int()>& request,
              Callback<const Payload&> apply,
              Callback<> drop = {},
              IsOwn isOwn = {});
    bool isWaiting() const;

private:
    class Wait;

    std::uint16_t command;
    std::string replyNote;
    Ref<Wait> wait;
};

// The same for an exchange by recipe, which most claims and purchases are.
class PendingSwap {
public:
    PendingSwap();

    bool send(u32 recipeId, u32 count, Callback<const SwapResult&> apply, Callback<> drop = {});
    bool isWaiting() const { return request.isWaiting(); }

private:
    PendingRequest request;
};

// The same for a reward that is claimed by its type and id. A page holds it, not its rows. Whether the
// reply's handler has credited the reward depends on the type: see Network/Commands/BonusCommands.cpp.
class PendingClaim {
public:
    using Reply = cli_user_get_platform_bonus_out;

    PendingClaim();

    bool send(u32 type, u32 id, Callback<const Reply&> apply, Callback<> drop = {});
    bool isWaiting() const { return request.isWaiting(); }

private:
    PendingRequest request;
};
