#include "localserver/Rules.h"

#include "Network/CommandInfo.h"
#include "engine/log.h"

namespace Server {

static std::map<u16, Rule>& allRules() {
    static auto& rules = *new std::map<u16, Rule>;
    return rules;
}

Rules::Rules(std::initializer_list<Rule> rules) {
    for (const Rule& one : rules) {
        const bool isFirst = allRules().emplace(one.command, one).second;
        SOFT_ASSERT(isFirst, "a command has two rules");
    }
}

std::vector<u8> Rules::apply(World& world, Role& role, u16 command, std::span<const u8> body) {
    const auto found = allRules().find(command);
    if (found == allRules().end()) return findCommand(command)->reply.blank();

    role.catchUp(world.now());
    Role before = role;
    try {
        return found->second.apply(world, role, body);
    } catch (...) {
        role = std::move(before);
        world.pushes.clear();
        throw;
    }
}

} // namespace Server
