// What he has paid for or won, and learns from the reply alone, is answered once. When the connection is cut
// before that has come, the player logs in and asks again, and gets it.
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {

namespace {

constexpr u16 paidStarts[] = {Cmd::startArenaBattle, Cmd::startInterception, Cmd::reviveInBattle};
constexpr u32 patience = 5 * 60; // seconds; later he means another fight

RECORD(Answered, (u32, time), (u16, command), (Bytes, request), (Bytes, reply), (u8, may_be_lost))

// The latest answer, until he has gone on: each of these commands makes an end of the one before.
struct Matter {
    RoleState<Answered> latest;
    std::vector<u16> commands;
};

const Matter matters[] = {{RoleState<Answered>("answered"),
                           {Cmd::battleStart,
                            Cmd::startArenaBattle,
                            Cmd::startInterception,
                            Cmd::startBossBattle,
                            Cmd::reviveInBattle,
                            Cmd::endArenaBattle,
                            Cmd::endInterception,
                            Cmd::endBossBattle,
                            Cmd::battleOver}},
                          {RoleState<Answered>("answered_wash"), {Cmd::washEquipment}},
                          {RoleState<Answered>("answered_training"), {Cmd::train, Cmd::confirmTraining}}};

void doubtReplies(World&, Role& role) {
    for (const Matter& matter : matters)
        if (matter.latest(std::as_const(role)).command != 0) matter.latest(role).may_be_lost = true;
}

// Who asks for something else has had the reply. Only the game's timers do not wait for it.
void forgetReceived(Role& role, u16 command) {
    if (command == Cmd::keepAlive || command == Cmd::townAction) return;
    for (const Matter& matter : matters) {
        const Answered& latest = matter.latest(std::as_const(role));
        if (latest.command != 0 && !latest.may_be_lost) matter.latest(role) = {};
    }
}

const Rules retriesRules = {at(Occasion::login, doubtReplies)};

} // namespace

std::vector<u8> answerOnce(World& world,
                           Role& role,
                           u16 command,
                           std::span<const u8> request,
                           const std::function<std::vector<u8>()>& followRule) {
    forgetReceived(role, command);
    const Matter* const matter = std::ranges::find_if(
        matters, [&](const Matter& matter) { return contains(matter.commands, command); });
    if (matter == std::end(matters)) return followRule();

    Answered& latest = matter->latest(role);
    if (latest.may_be_lost && latest.command == command && std::ranges::equal(latest.request, request) &&
        (!contains(paidStarts, command) || world.now() < latest.time + patience)) {
        latest.may_be_lost = false;
        role.fight.is_cut = false; // a victory's dial stands before him again
        pushProgress(world, role); // for the game pays, credits and counts once more
        return latest.reply;
    }
    latest = {};
    std::vector<u8> reply = followRule();
    // These two take nothing that they would take again.
    if (command != Cmd::battleStart && command != Cmd::startBossBattle)
        matter->latest(role) = {world.now(), command, {request.begin(), request.end()}, reply};
    return reply;
}

} // namespace Server
