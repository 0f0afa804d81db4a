// A fight is paid for once, and its result counts once. When the connection is cut before the reply has come,
// the player logs in and asks again, and gets that reply.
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

RECORD(Answered, (u32, time), (u16, command), (Bytes, request), (Bytes, reply), (u8, may_be_lost))
const RoleState<Answered> latestOf("answered"); // until he has gone on

// Of the missions, only the guild war's take something at their start: one of the day's attacks.
bool isPaid(u16 command, std::span<const u8> request) {
    if (command == Cmd::battleStart)
        return decoded<cli_user_battle_start_in>(request).mission_id - BossRules::firstCity <
               BossRules::cityCount;
    return command != Cmd::startBossBattle ||
           decoded<cli_user_world_boss_btl_start_in>(request).revive_gold > 0;
}

void doubtReply(World&, Role& role) {
    if (latestOf(std::as_const(role)).command != 0) latestOf(role).may_be_lost = true;
}

// Who asks for something else has had the reply. Only the game's timers do not wait for it.
void forgetReceived(Role& role, u16 command) {
    const Answered& latest = latestOf(std::as_const(role));
    const bool isTimers = command == Cmd::keepAlive || command == Cmd::townAction;
    if (latest.command != 0 && !latest.may_be_lost && !isTimers) latestOf(role) = {};
}

const Rules retriesRules = {at(Occasion::login, doubtReply)};

} // namespace

std::vector<u8> answerOnce(World& world,
                           Role& role,
                           u16 command,
                           std::span<const u8> request,
                           const std::function<std::vector<u8>()>& followRule) {
    const bool isStart = contains(starts, command);
    if (!isStart && !contains(results, command)) {
        forgetReceived(role, command);
        return followRule();
    }

    Answered& latest = latestOf(role);
    if (latest.may_be_lost && latest.command == command && std::ranges::equal(latest.request, request) &&
        (!isStart || world.now() < latest.time + patience)) {
        latest.may_be_lost = false;
        pushProgress(world, role); // for the game pays, credits and counts once more
        return latest.reply;
    }
    latest = {};
    std::vector<u8> reply = followRule();
    if (!isStart || isPaid(command, request))
        latestOf(role) = {world.now(), command, {request.begin(), request.end()}, reply};
    return reply;
}

} // namespace Server
