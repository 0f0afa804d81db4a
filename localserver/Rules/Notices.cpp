#include "localserver/Rules/Notices.h"

#include "Network/Messages/Activity.h"
#include "Network/Messages/Friend.h"
#include "engine/clock.h"
#include "localserver/State.h"

namespace Server {

namespace {

RECORD(UnreadNotices, (List<sys_noti_info_t>, unread))
const RoleState<UnreadNotices> noticesOf("notices");

// The game adds them to what it keeps itself, so each is told once.
void tell(World& world, const Role& role, const List<sys_noti_info_t>& news) {
    const auto here = world.online.find(role.user_id);
    if (here == world.online.end() || news.empty()) return;
    world.push(role.user_id, Cmd::systemMessages, {news});
    here->second.hasNotices = true;
}

void forgetToldNotices(World& world, Role& role) {
    const auto here = world.online.find(role.user_id);
    if (here != world.online.end() && std::exchange(here->second.hasNotices, false)) noticesOf(role) = {};
}

// Each town asks this once it stands. Before that, as after a login or in a battle, nobody hears a notice.
cli_get_friend_msg_cnt_out countFriendMessages(World& world, Role& role) {
    tell(world, role, noticesOf(role).unread);
    return {};
}

cli_user_sys_msg_noti_out systemMessages(World&, Role& role) { return {noticesOf(role).unread}; }

void readSystemMessage(World&, Role& role, const cli_user_set_read_sys_msg_in& request) {
    withdrawNotice(role, Notice(request.msg_id));
}

const Rules noticesRules = {
    rule(Cmd::countFriendMessages, countFriendMessages),
    rule(Cmd::systemMessages, systemMessages),
    rule(Cmd::readSystemMessage, readSystemMessage),
    at(Occasion::request, forgetToldNotices),
};

} // namespace

void notify(World& world, Role& role, Notice kind) {
    if (role.isResident()) return;
    List<sys_noti_info_t>& unread = noticesOf(role).unread;
    if (sys_noti_info_t* const known = findBy(unread, &sys_noti_info_t::msg_type, u32(kind))) ++known->value;
    else unread.push_back({u32(kind), 1});

    const auto here = world.online.find(role.user_id);
    const bool knowsTheRest = here != world.online.end() && here->second.hasNotices;
    tell(world, role, knowsTheRest ? List<sys_noti_info_t>{{u32(kind), 1}} : unread);
}

void withdrawNotice(Role& role, Notice kind) {
    eraseBy(noticesOf(role).unread, &sys_noti_info_t::msg_type, u32(kind));
}

u32 daysBetween(u32 earlier, u32 later) {
    // Rounded, for the days on which the clocks change.
    return u32(std::lround(double(Clock::midnight(std::max(earlier, later)) - Clock::midnight(earlier)) /
                           Clock::secondsADay));
}

} // namespace Server
