// Logging in and out, and the small matters of the account.
#include "Rules/CostFormulas.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

#include <fmt/ranges.h>

namespace Server {

Role& admit(World& world, u32 accountId, u32 version, const cli_user_login_in& request) {
    require(version == world.clientVersion, Error::updateNeeded);
    const token_t& token = request.session.token;
    const Account* const account = world.holderOf(fmt::format("{:02x}", fmt::join(token, "")));
    require(account && account->id == accountId, Error::sessionOver);

    if (request.role_id == 0)
        return world.createRole(accountId, request.zone_id, request.role_type, request.nickname);
    const Role* const role = world.findRole(accountId, request.zone_id);
    require(role && role->user_id == request.role_id, Error::notYourRole);
    return world.edit(*role);
}

cli_user_login_out arrive(World& world, Role& role) {
    ++role.logins;
    role.catchUp(world);
    enterTown(world, role, role.map_id);
    Rules::mark(Occasion::login, world, role);

    cli_user_login_out reply = role;
    reply.bag_used = role.usedCells();
    reply.energy_countdown = role.energyCountdown(world);
    return reply;
}

void depart(World& world, u32 userId) {
    if (!world.online.contains(userId)) return;
    leaveTeam(world, userId);
    leaveTown(world, *world.findRole(userId));
    world.online.erase(userId);
}

namespace {

constexpr std::ptrdiff_t mostFeedbacksADay = 20;

cli_user_login_ex_out loginEx(World& world, Role& role) {
    cli_user_login_ex_out reply = role.progress;
    reply.tasks = tasksOf(role);
    reply.today = world.now();
    if (findBy(role.relations, &Relation::kind, asking)) reply.flags |= 2;
    Rules::completeLogin(world, role, reply);
    return reply;
}

cli_user_keep_alive_out keepAlive(World& world, Role&) { return {world.now()}; }

cli_user_get_attr_item_out getAttributes(World& world, Role& role) {
    return {.silver = role.silver,
            .exp = u32(role.exp),
            .gold = role.gold,
            .power = role.power,
            .nerve_value = role.nerve_value,
            .energy = role.energy,
            .energy_countdown = role.energyCountdown(world),
            .red_hearts = role.red_hearts,
            .bag_used = role.usedCells(),
            .bag_capacity = role.bag_capacity};
}

RECORD(Creation, (u8, is_told))
const RoleState<Creation> creationOf("creation");

// Two equal times tell the game that the role is new, however the clock stands. Only once: the game asks
// after each extension of the login, and registers him with the channel's kit each time.
cli_get_create_role_time_out getCreateRoleTime(World& world, Role& role) {
    const bool isNew = role.logins == 1 && !std::exchange(creationOf(role).is_told, true);
    return {.reference_time = isNew ? role.created : std::max(world.now(), role.created + 1),
            .creation_time = role.created};
}

void changeNick(World& world, Role& role, const cli_user_change_nick_in& request) {
    world.requireFreeNick(request.nickname);
    role.take(LIB_FORMULA::heroNameCard, 1);
    role.nickname = request.nickname;
}

void addFeedback(World& world, Role& role, const cli_user_add_feedback_in& request) {
    require(!request.text.empty(), Error::badData);
    const auto today = std::ranges::count_if(role.feedbacks, [&](auto& feedback) {
        return dateOf(feedback.question_time) == dateOf(world.now());
    });
    require(today < mostFeedbacksADay, Error::tooMuchFeedback);
    role.feedbacks.push_back({.kind = request.kind, .question_time = world.now(), .question = request.text});
}

cli_user_get_feedback_out getFeedback(World& world, Role& role) {
    return {.info_1 = world.words.support, .info_2 = world.words.supportToo, .feedbacks = role.feedbacks};
}

const Rules sessionRules = {
    rule(Cmd::loginEx, loginEx),
    rule(Cmd::keepAlive, keepAlive),
    rule(Cmd::getAttributes, getAttributes),
    rule(Cmd::getCreateRoleTime, getCreateRoleTime),
    rule(Cmd::changeNick, changeNick),
    rule(Cmd::addFeedback, addFeedback),
    rule(Cmd::getFeedback, getFeedback),
};

} // namespace

void pushAttributes(World& world, Role& role) {
    world.push(role.user_id, Cmd::getAttributes, getAttributes(world, role));
}

void pushProgress(World& world, Role& role) {
    pushAttributes(world, role);
    world.push(role.user_id, Cmd::loginEx, loginEx(world, role));
}

} // namespace Server
