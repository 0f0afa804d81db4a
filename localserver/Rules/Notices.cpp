#include "localserver/Rules/Notices.h"

#include "engine/clock.h"
#include "localserver/State.h"

namespace Server {

namespace {

RECORD(Told, (u32, time), (u16, command), (Bytes, body))
RECORD(Mail, (List<Told>, told))
const RoleState<Mail> mailOf("mail");

constexpr std::size_t mostTold = 100;

void tellAgain(World& world, Role& role) {
    for (Told& news : mailOf(role).told) {
        news.time = world.now();
        world.pushes.push_back({role.user_id, news.command, news.body});
    }
}

// Whoever still speaks some seconds later has heard it. A line may come twice, for the game knows which it
// has had; all else it would tell again, so his next word forgets that.
void forgetHeard(World& world, Role& role) {
    constexpr u32 seconds = 15;
    if (!world.online.contains(role.user_id)) return;              // he is only logging in
    if (findBy(world.pushes, &Push::userId, role.user_id)) return; // some news has yet to leave
    std::erase_if(mailOf(role).told, [&](const Told& news) {
        return news.command != Cmd::chat || news.time + seconds < world.now();
    });
}

const Rules noticesRules = {
    at(Occasion::login, tellAgain),
    at(Occasion::request, forgetHeard),
};

} // namespace

void tellSurely(World& world, Role& role, u16 command, std::vector<u8> body) {
    if (role.isResident()) return;
    if (world.online.contains(role.user_id)) world.pushes.push_back({role.user_id, command, body});
    appendAtMost(mailOf(role).told, {world.now(), command, std::move(body)}, mostTold);
}

void notify(World& world, Role& role, Notice kind) {
    tellSurely(world, role, Cmd::systemMessages, encoded(cli_user_sys_msg_noti_out{{{u32(kind), 1}}}));
}

u32 midnightsBetween(u32 earlier, u32 later) {
    // Rounded, for the days on which the clocks change.
    return u32(std::lround(double(Clock::midnight(std::max(earlier, later)) - Clock::midnight(earlier)) /
                           Clock::secondsADay));
}

} // namespace Server
