// When the connection is cut before a reply has come, nothing that he has paid for or won is lost. What a
// wash or a training has cost comes back with the login. The start and the result of a fight count once: the
// player asks again, and gets that reply.
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {

namespace {

constexpr u16 paidStarts[] = {Cmd::startArenaBattle, Cmd::startInterception, Cmd::reviveInBattle};
constexpr u16 results[] = {Cmd::endArenaBattle, Cmd::endInterception, Cmd::endBossBattle, Cmd::battleOver};
constexpr u32 patience = 5 * 60; // seconds; later he means another fight

// Both are kept until he has gone on.
RECORD(Answered, (u32, time), (u16, command), (Bytes, request), (Bytes, reply), (u8, may_be_lost))
const RoleState<Answered> latestOf("answered");
RECORD(Paid, (List<item_unit_t>, price))
const RoleState<Paid> paidOf("paid_for_reply");

void doubtReplies(World&, Role& role) {
    if (latestOf(std::as_const(role)).command != 0) latestOf(role).may_be_lost = true;
    if (!paidOf(std::as_const(role)).price.empty()) role.give(std::exchange(paidOf(role), {}).price);
}

// Who asks for something else has had the reply. Only the game's timers do not wait for it.
void forgetReceived(Role& role, u16 command) {
    if (command == Cmd::keepAlive || command == Cmd::townAction) return;
    const Answered& latest = latestOf(std::as_const(role));
    if (latest.command != 0 && !latest.may_be_lost) latestOf(role) = {};
    if (!paidOf(std::as_const(role)).price.empty()) paidOf(role) = {};
}

const Rules retriesRules = {at(Occasion::login, doubtReplies)};

} // namespace

std::vector<u8> answerOnce(World& world,
                           Role& role,
                           u16 command,
                           std::span<const u8> request,
                           const std::function<std::vector<u8>()>& followRule) {
    forgetReceived(role, command);
    // These two take nothing that they would take again, but make an end of the fight before.
    if (command == Cmd::battleStart || command == Cmd::startBossBattle) latestOf(role) = {};
    const bool isPaidStart = contains(paidStarts, command);
    if (!isPaidStart && !contains(results, command)) return followRule();

    Answered& latest = latestOf(role);
    if (latest.may_be_lost && latest.command == command && std::ranges::equal(latest.request, request) &&
        (!isPaidStart || world.now() < latest.time + patience)) {
        latest.may_be_lost = false;
        role.fight.is_cut = false; // a victory's dial stands before him again
        pushProgress(world, role); // for the game pays, credits and counts once more
        return latest.reply;
    }
    latest = {};
    std::vector<u8> reply = followRule();
    latestOf(role) = {world.now(), command, {request.begin(), request.end()}, reply};
    return reply;
}

void payForReply(Role& role, List<item_unit_t> price) {
    for (const auto& [itemId, count] : price) role.take(itemId, count);
    paidOf(role).price = std::move(price);
}

} // namespace Server
