// What a panel means to show once the server has agreed. The reply's handler has entered by then what it
// means for the player; a panel only shows, for it may be gone before the reply. While it waits, a second tap
// sends nothing.
//
//     PendingRequest selling{Cmd::sellItem, "BAGSIZECHANGE_NOTE"};        a member of the panel
//     selling.send([&] { return online->userSellItemToOnline(key, id, 1); }, {this, &Bag::onSold});
#pragma once

#include "Network/Messages/Bonus.h"
#include "Network/SwapResult.h"
#include "Reward.h"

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

private:
    PendingRequest request;
};

// The same for a reward that is claimed by its type and id, or bought. A page holds it, not its rows. What
// each type brings, and where it is marked as claimed, stands in Network/Commands/BonusCommands.cpp.
class PendingClaim {
public:
    using Reply = cli_user_get_platform_bonus_out;

    PendingClaim();

    bool send(u32 type, u32 id, Callback<const Reply&> apply, Callback<> drop = {}, const Price& price = {});

private:
    PendingRequest request;
};
