// Fights that are paid for. When the connection is cut before the reply has come, the player logs in and asks
// again, but pays no second time.
#include "Network/Messages/Boss.h"
#include "Rules/BossRules.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {

namespace {

constexpr u16 starts[] = {Cmd::battleStart,
                          Cmd::startArenaBattle,
                          Cmd::startInterception,
                          Cmd::startBossBattle,
                          Cmd::reviveInBattle};
constexpr u16 results[] = {Cmd::endArenaBattle, Cmd::endInterception, Cmd::endBossBattle, Cmd::battleOver};

constexpr u32 patience = 5 * 60; // seconds; a great boss rests as long, so another one is never meant

RECORD(PaidStart, (u32, time), (u16, command), (Bytes, request), (Bytes, reply), (u8, may_be_lost))
const RoleState<PaidStart> paidStartOf("paid_start"); // the latest, until he has gone on

// Of the missions, only the guild war's take something at their start: one of the day's attacks.
bool isPaid(u16 command, std::span<const u8> request) {
    if (command == Cmd::battleStart)
        return decoded<cli_user_battle_start_in>(request).mission_id - BossRules::firstCity <
               BossRules::cityCount;
    return command != Cmd::startBossBattle ||
           decoded<cli_user_world_boss_btl_start_in>(request).revive_gold > 0;
}

void doubtReply(World&, Role& role) {
    if (paidStartOf(std::as_const(role)).command != 0) paidStartOf(role).may_be_lost = true;
}

// Who asks for something else has had the reply. Only the game's timers do not wait for it.
void forgetReceived(Role& role, u16 command) {
    const PaidStart& latest = paidStartOf(std::as_const(role));
    const bool isTimers = command == Cmd::keepAlive || command == Cmd::townAction;
    if (latest.command != 0 && !latest.may_be_lost && !isTimers) paidStartOf(role) = {};
}

const Rules retriesRules = {at(Occasion::login, doubtReply)};

} // namespace

std::vector<u8>
applyPaidOnce(const BodyRule& rule, World& world, Role& role, u16 command, std::span<const u8> request) {
    const bool isStart = contains(starts, command);
    if (!isStart && !contains(results, command)) {
        forgetReceived(role, command);
        return rule(world, role, request);
    }

    const PaidStart latest = std::exchange(paidStartOf(role), {});
    if (latest.may_be_lost && latest.command == command && std::ranges::equal(latest.request, request) &&
        world.now() < latest.time + patience) {
        pushAttributes(world, role); // for the game takes the price off again
        return latest.reply;
    }
    std::vector<u8> reply = rule(world, role, request);
    if (isStart && isPaid(command, request))
        paidStartOf(role) = {world.now(), command, {request.begin(), request.end()}, reply};
    return reply;
}

} // namespace Server
