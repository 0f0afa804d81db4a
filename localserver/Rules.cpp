#include "localserver/Rules.h"

#include "Network/CommandInfo.h"
#include "engine/log.h"

namespace Server {

// To these the answer is "nothing" or "noted", for as long as they have no rule. Any other success that is
// all zero would be believed: the game would charge for a fund, or set the sword's level to 0.
static constexpr u16 answeredEmpty[] = {
    Cmd::getAtlas,          Cmd::getJars,          Cmd::getMagicStore,     Cmd::getGiftBoxes,
    Cmd::getRaidRounds,     Cmd::stopRaid,         Cmd::getTower,          Cmd::endTempleWave,
    Cmd::getWantedTasks,    Cmd::getActivityTimes, Cmd::getBulletinHeads,  Cmd::getBulletins,
    Cmd::getActivityLog,    Cmd::systemMessages,   Cmd::readSystemMessage, Cmd::getMembership,
    Cmd::getVilla,          Cmd::getVillaState,    Cmd::updatePayToken,    Cmd::getOpenBills,
    Cmd::getVipShopState,   Cmd::hidePlayers,      Cmd::getStrongestRole,  Cmd::countFriendMessages,
    Cmd::getFriendMessages, Cmd::getEnergySent,    Cmd::getTeamFriends,    Cmd::getArenaTop,
    Cmd::getArenaReports,   Cmd::getWorshipInfo,   Cmd::getEscortRoad,     Cmd::getEscortReports,
    Cmd::getEscortGifts,
};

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
    if (found == allRules().end()) {
        require(contains(answeredEmpty, command), Error::notOpen);
        return findCommand(command)->reply.blank();
    }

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
