/*
 * Works out what a successful command counts for by looking it up in one table. A line gives the
 * two kinds of count and, where the amount is not 1, a function that decodes the reply to find it.
 * A command without a line, or an arena result sent again, yields an empty Deed.
 */
#include "Network/Deeds.h"

#include "Network/Commands.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Forging.h"
#include "Network/Messages/Shop.h"
#include "Network/Messages/StarStone.h"
#include "Rules/ActiveDegree.h"
#include "Rules/CommerceRules.h"

namespace {

template <class Reply> Reply replyIn(std::span<const u8> body) {
    Reply reply;
    byte_array_t(body).read(reply);
    return reply;
}

int levelsForged(std::span<const u8> reply) {
    return int(replyIn<cli_user_strengthen_equipment_out>(reply).levels_gained);
}

int stonesDrawn(std::span<const u8> reply) { return replyIn<cli_user_astrology_out>(reply).stones.size(); }

// The bool becomes the amount: 1 for the limited shop, 0 for another, while finishType 16 is
// reported for both.
int ifLimitedShop(std::span<const u8> reply) {
    return replyIn<cli_user_shop_buy_out>(reply).shop_kind == CommerceRules::limitedShop;
}

// A result that was sent again, since its first reply was lost, gains nothing.
bool isRepeatedDuel(u16 command, std::span<const u8> reply) {
    // The command is tested first, so that no other reply is read as an arena result.
    return command == Cmd::endArenaBattle && replyIn<cli_user_over_arena_battle_out>(reply).gains.empty();
}

struct DeedLine {
    u16 command;
    int finishType;
    int activity = 0;
    int (*amount)(std::span<const u8> reply) = nullptr; // where it is not 1
};

// The search takes the first match, so a command needs all it counts for on one line.
constexpr DeedLine deedLines[] = {
    {Cmd::strengthenEquipment, 5, ActiveDegree::strengthen, levelsForged},
    {Cmd::washEquipment, 0, ActiveDegree::wash},
    {Cmd::upgradeNerve, 6},
    {Cmd::upgradeForce, 7},
    {Cmd::breakJar, 8},
    {Cmd::upgradeSkill, 9},
    {Cmd::shakeMoneyTree, 12, ActiveDegree::moneyTree},
    {Cmd::sweepBosses, 13},
    {Cmd::startArenaBattle, 0, ActiveDegree::arena},
    {Cmd::endArenaBattle, 14},
    {Cmd::plant, 15, ActiveDegree::plant},
    {Cmd::buyInShop, 16, ActiveDegree::limitedShop, ifLimitedShop},
    {Cmd::train, 18, ActiveDegree::train},
    {Cmd::astrology, 23, ActiveDegree::astrology, stonesDrawn},
    {Cmd::addFriend, 28},
    {Cmd::startEscort, 0, ActiveDegree::escort},
    {Cmd::claimEscortGift, 29},
    {Cmd::finishWantedTask, 0, ActiveDegree::wantedTask},
    {Cmd::startBossBattle, 0, ActiveDegree::boss},
};

} // namespace

Deed deedOf(u16 command, std::span<const u8> reply) {
    const auto* const line = std::ranges::find(deedLines, command, &DeedLine::command);
    if (line == std::end(deedLines) || isRepeatedDuel(command, reply)) return {};
    // Three levels gained by strengthenEquipment give {5, strengthen, 3}; a plant gives {15,
    // plant, 1}.
    return {line->finishType, line->activity, line->amount ? line->amount(reply) : 1};
}
