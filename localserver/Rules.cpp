#include "localserver/Rules.h"

#include "Network/CommandInfo.h"
#include "engine/log.h"
#include "localserver/Rules/Common.h"

namespace Server {

// To these the true answer is "nothing" or "noted": there are no jars and no VIP shop here, and no platform
// with its members, friends and bills. Any other success that is all zero would be believed: the game would
// charge for a fund, or set the sword's level to 0.
static constexpr u16 answeredEmpty[] = {
    // clang-format off
    Cmd::getJars,
    Cmd::getMembership,
    Cmd::updatePayToken,
    Cmd::getOpenBills,
    Cmd::getVipShopState,
    Cmd::hidePlayers,
    Cmd::getFriendMessages,
    Cmd::systemMessages,
    Cmd::readSystemMessage,
    Cmd::getEnergySent,
    // clang-format on
};

namespace {

struct Entered {
    std::map<u16, BodyRule> rules;
    std::multimap<Occasion, void (*)(World&, Role&)> occasions;
    std::vector<void (*)(World&)> starts;
    std::vector<void (*)(World&, Role&, cli_user_login_ex_out&)> loginFills;
};

Entered& entered() {
    static auto& all = *new Entered;
    return all;
}

} // namespace

// The lines

Rules::Rules(std::initializer_list<Rule> lines) {
    for (const Rule& line : lines) line.enter();
}

Rule bodyRule(u16 command, BodyRule answer) {
    return {[=] {
        const bool isFirst = entered().rules.emplace(command, answer).second;
        SOFT_ASSERT(isFirst, "a command has two rules");
    }};
}

Rule at(Occasion occasion, void (*work)(World&, Role&)) {
    return {[=] { entered().occasions.emplace(occasion, work); }};
}

Rule atStart(void (*work)(World&)) {
    return {[=] { entered().starts.push_back(work); }};
}

Rule inLogin(void (*fill)(World&, Role&, cli_user_login_ex_out&)) {
    return {[=] { entered().loginFills.push_back(fill); }};
}

// Following them

std::vector<u8> Rules::apply(World& world, Role& role, u16 command, std::span<const u8> body) {
    if (const auto here = world.online.find(role.user_id); here != world.online.end())
        here->second.commandBefore = std::exchange(here->second.command, command);

    const auto found = entered().rules.find(command);
    if (found == entered().rules.end()) {
        require(contains(answeredEmpty, command), Error::notOpen);
        return findCommand(command)->reply.blank();
    }

    role.catchUp(world);
    Role before = role;
    const std::size_t pushesBefore = world.pushes.size();
    const auto followRule = [&] {
        std::vector<u8> reply = found->second(world, role, body);
        countDeed(role, command, reply);
        return reply;
    };
    try {
        return answerOnce(world, role, command, body, followRule);
    } catch (...) {
        role = std::move(before);
        world.pushes.resize(pushesBefore);
        throw;
    }
}

void Rules::start(World& world) {
    for (const auto work : entered().starts) work(world);
}

void Rules::mark(Occasion occasion, World& world, Role& role) {
    for (const auto& [when, work] : entered().occasions)
        if (when == occasion) work(world, role);
}

void Rules::completeLogin(World& world, Role& role, cli_user_login_ex_out& reply) {
    for (const auto fill : entered().loginFills) fill(world, role, reply);
}

} // namespace Server
