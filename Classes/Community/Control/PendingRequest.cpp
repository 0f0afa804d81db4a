/*
 * Keeps at most one request per command under way and hands its reply, or its refusal, to the
 * panel that sent it. Sending makes a Wait, which listens for both notes; whichever fits first
 * ends it. The PendingRequest owns the Wait, while a table shared by all of them only watches it,
 * so a panel that goes away also frees its command for others.
 */
#include "Community/Control/PendingRequest.h"

#include "Network/OnlineManager.h"

// Closed once its request lets go of it, and from then on it hears nothing.
class PendingRequest::Wait : public Object {
public:
    Wait(PendingRequest& request, Callback<const Payload&> apply, Callback<> drop, IsOwn isOwn)
        : request(request), apply(std::move(apply)), drop(std::move(drop)), isOwn(std::move(isOwn)),
          replies(request.replyNote, this, &Wait::onReply), refusals("REFUSED_NOTE", this, &Wait::onRefusal) {
    }

    static Weak<Wait>& forCommand(std::uint16_t command) {
        // Never destroyed, so it is still there for whatever is torn down at exit. A command asked
        // for the first time gets an empty entry.
        static auto& all = *new std::map<std::uint16_t, Weak<Wait>>;
        return all[command];
    }

private:
    void onReply(const Payload& news) {
        if (isOwn && !isOwn(news)) return;
        // Let go before the callback, so that isWaiting() is already false in it, and because the
        // callback may destroy the panel and the request with it.
        request.wait = nullptr;
        apply(news);
    }

    void onRefusal(const Refusal* refusal) {
        // A refusal names just its command, which is enough since only one request per command
        // waits.
        if (!refusal || refusal->command != request.command) return;
        request.wait = nullptr;
        drop();
    }

    PendingRequest& request;
    Callback<const Payload&> apply;
    Callback<> drop;
    IsOwn isOwn;
    Observer replies, refusals;
};

PendingRequest::PendingRequest(std::uint16_t command, std::string replyNote)
    : command(command), replyNote(std::move(replyNote)) {}

// Stands here because the header merely declares Wait.
PendingRequest::~PendingRequest() = default;

bool PendingRequest::send(const std::function<int()>& request,
                          Callback<const Payload&> apply,
                          Callback<> drop,
                          IsOwn isOwn) {
    // The order matters: while another waits, nothing may be sent. The Wait is made after a
    // successful send, so a failed one leaves nothing behind.
    if (Wait::forCommand(command) || request() <= 0) return false;
    wait = new Wait(*this, std::move(apply), std::move(drop), std::move(isOwn));
    Wait::forCommand(command) = Weak<Wait>(wait);
    return true;
}

bool PendingRequest::isWaiting() const { return wait != nullptr; }

// PendingSwap

bool PendingSwap::send(u32 recipeId, u32 count, Callback<const SwapResult&> apply, Callback<> drop) {
    // Callbacks need an object to call; the one that `apply` calls is watched by `apply` itself.
    auto* const online = OnlineManager::sharedManager();
    return request.send(
        [&] { return online->userSwap(recipeId, count); },
        {online, [apply](OnlineManager*, const Payload& news) { apply(*SwapResult::of(news)); }},
        std::move(drop),
        [recipeId](const Payload& news) {
            const auto* const reply = news.as<cli_user_swap_out>();
            return reply && reply->recipe_id == recipeId;
        });
}

PendingSwap::PendingSwap() : request(Cmd::swap, "SWAPCOMPLETE_NOTE") {}

// PendingClaim

bool PendingClaim::send(u32 type, u32 id, Callback<const Reply&> apply, Callback<> drop, const Price& price) {
    auto* const online = OnlineManager::sharedManager();
    return request.send([&] { return online->userGetPlatformBonusToOnline(type, id, price); },
                        {online, [apply](OnlineManager*, const Payload& news) { apply(*news.as<Reply>()); }},
                        std::move(drop),
                        [type, id](const Payload& news) {
                            const Reply* const reply = news.as<Reply>();
                            return reply && reply->bonus_type == type && reply->bonus_id == id;
                        });
}

PendingClaim::PendingClaim() : request(Cmd::claimBonus, "GET_PLATFORM_BONUS_NOTE") {}
