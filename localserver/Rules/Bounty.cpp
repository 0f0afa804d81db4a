// The wanted board. Its four bounties stand in the role's progress, where Deeds.cpp counts for them.
#include "Network/Messages/Task.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "Rules/BountyRules.h"
#include "UserDataEx.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

// The count of today is capped at the allowance before the subtraction, because the numbers are
// unsigned: with 3 allowed and 4 handed in, the answer is 0 and does not wrap to a huge number.
u32 bountiesLeft(const Role& role) {
    const u32 allowed = Bounty::perDay(role.vipLevel());
    return allowed - std::min(role.bounties_today, allowed);
}

u32 countOnBoard(const Role& role, WantedStatus state) {
    return std::ranges::count(role.progress.wanted, state, &award_task_info_t::state);
}

// Answers a reference into the role's own board, so what the callers change is kept. An id that is
// not on the board is refused as outdated, and one in another state with the error the caller
// names. Id 0 marks an empty place and would otherwise match one, so it is refused too.
award_task_info_t& bountyOf(Role& role, u32 id, WantedStatus state, Error otherwise) {
    const auto found = std::ranges::find(role.progress.wanted, id, &award_task_info_t::task_id);
    require(id != 0 && found != role.progress.wanted.end(), Error::outdated);
    require(found->state == state, otherwise);
    return *found;
}

// A bounty that asks for a won mission is offered only when the role has a record of that mission.
bool isWithinReach(const Role& role, const AwardTaskConfig_t& conf) {
    return std::cmp_greater_equal(role.level(), conf.needLevel) &&
           (conf.finishType != TaskConfig_t::passMission ||
            findBy(role.missions, &MissionRecord::mission_id, u32(conf.needID)));
}

// Fills the board's empty places, each with another bounty. Few stars are drawn more often than many.
void drawBounties(World& world, Role& role) {
    // Of ten equal draws three give 1 star, three give 2, two give 3, and 4 and 5 stars come once
    // each. The draw does not depend on which bounty was picked.
    constexpr u8 grades[] = {1, 1, 1, 2, 2, 2, 3, 3, 4, 5};

    std::vector<const AwardTaskConfig_t*> lots;
    // A bounty counts as taken in whatever state it stands on the board, so one already handed in
    // is not drawn again while it keeps its place.
    for (const auto& [id, conf] : GameData::pAwardTaskConfig->getTaskMap()) {
        if (isWithinReach(role, conf) &&
            !std::ranges::count(role.progress.wanted, id, &award_task_info_t::task_id))
            lots.push_back(&conf);
    }
    for (award_task_info_t& place : role.progress.wanted) {
        // With fewer lots than empty places, the rest stay empty with id 0, and a later call tries
        // them again.
        if (place.task_id != 0 || lots.empty()) continue;
        const auto drawn = lots.begin() + world.below(lots.size());
        place = {.task_id = u16((*drawn)->ID),
                 .goal = u16((*drawn)->needCount),
                 .grade = grades[world.below(std::size(grades))]};
        // Erased only after its values were copied into the place, since this invalidates the
        // iterator. Without it two places could show the same bounty.
        lots.erase(drawn);
    }
}

cli_user_get_award_task_out getBounties(World& world, Role& role) {
    drawBounties(world, role);
    return {.accepts_left = bountiesLeft(role), .tasks = role.progress.wanted};
}

void acceptBounty(World&, Role& role, const cli_user_accept_award_task_in& request) {
    award_task_info_t& bounty = bountyOf(role, request.task_id, wantedOffered, Error::taskTaken);
    // The day's count grows only when a bounty is handed in, so those under way must be set
    // against what is left. With 3 allowed and 1 handed in, 2 are left, and a third acceptance is
    // refused while 2 are accepted.
    require(bountiesLeft(role) > countOnBoard(role, wantedAccepted), Error::limitReached);
    bounty.state = wantedAccepted;
}

cli_user_upgrade_award_task_out
raiseBounty(World&, Role& role, const cli_user_upgrade_award_task_in& request) {
    award_task_info_t& bounty = bountyOf(role, request.task_id, wantedOffered, Error::taskTaken);
    require(role.vipLevel() >= Bounty::raiseVipLevel, Error::notOpen);
    require(bounty.grade < Bounty::mostStars, Error::limitReached);

    // Gold is taken after every check has passed, so a refused request costs nothing.
    role.take(ItemId::gold, Bounty::raiseGold);
    bounty.grade = Bounty::mostStars;
    return {.task_id = request.task_id, .gold_cost = Bounty::raiseGold};
}

cli_user_upgrade_award_task_out
rushBounty(World&, Role& role, const cli_user_set_award_task_finish_in& request) {
    award_task_info_t& bounty = bountyOf(role, request.task_id, wantedAccepted, Error::taskNotTaken);
    // One that is already complete is refused, so that no silver is spent on nothing. Afterwards
    // the bounty is still accepted, and claimBounty() has to hand it in.
    require(bounty.progress < bounty.goal, Error::badData);

    role.take(ItemId::silver, Bounty::rushSilver);
    bounty.progress = bounty.goal;
    return {.task_id = request.task_id, .silver_cost = Bounty::rushSilver};
}

List<item_unit_t> payOf(const Role& role, const award_task_info_t& bounty) {
    const AwardTaskConfig_t* const conf = GameData::getAwardTaskConfig(bounty.task_id);
    // The recipes of one bounty lie in a row by stars: 1 star uses swapID itself, 5 stars use
    // swapID + 4. The answer is empty when the table lacks the bounty or the recipe.
    const SwapItem_t* const recipe = conf ? GameData::getSwapItem(conf->swapID + bounty.grade - 1) : nullptr;
    if (!recipe) return {};
    // A copy, so that scaling the counts to the hero's level leaves the shared table as it was.
    List<item_unit_t> pay = recipe->itemsOut;
    for (auto& [itemId, count] : pay) count = Bounty::paid(itemId, count, role.level());
    return pay;
}

cli_user_finish_award_task_out
claimBounty(World& world, Role& role, const cli_user_finish_award_task_in& request) {
    award_task_info_t& bounty = bountyOf(role, request.task_id, wantedAccepted, Error::taskNotTaken);
    require(bounty.progress >= bounty.goal, Error::notEarned);
    const List<item_unit_t> pay = payOf(role, bounty);
    // Checked before anything changes, so a bounty without a recipe is not used up for no pay.
    require(!pay.empty(), Error::badData);

    // It keeps its place on the board in this state, which makes a second claim fail in bountyOf()
    // and lets refreshBounties() see when all are handed in.
    bounty.state = wantedHandedIn;
    ++role.bounties_today;
    role.give(pay);
    pushGoods(world, role, pay);
    return {.task_id = request.task_id, .rewards = pay};
}

// The accepted ones stay. It is free once all are handed in, for the panel then asks by itself.
cli_user_refresh_award_task_out refreshBounties(World& world, Role& role) {
    require(bountiesLeft(role) > 0, Error::limitReached);
    require(countOnBoard(role, wantedAccepted) < role.progress.wanted.size(), Error::taskTaken);
    // Worked out before the board is emptied below, as it depends on the states that are lost
    // there.
    const u32 price =
        countOnBoard(role, wantedHandedIn) == role.progress.wanted.size() ? 0 : Bounty::refreshGold;
    role.take(ItemId::gold, price);

    // Emptied places have id 0, which is what drawBounties() fills. A bounty removed here is among
    // the lots again and may come back.
    for (award_task_info_t& bounty : role.progress.wanted)
        if (bounty.state != wantedAccepted) bounty = {};
    drawBounties(world, role);
    return {.gold_cost = price, .tasks = role.progress.wanted};
}

// What is done, and was not handed in, is paid all the same. One with the most stars stays: they may have
// cost gold.
void clearBoard(World& world, Role& role) {
    for (award_task_info_t& bounty : role.progress.wanted) {
        const bool isPaid = bounty.state == wantedAccepted && bounty.progress >= bounty.goal;
        // The pay is read from the bounty, so it must be sent before the place is emptied on the
        // next line.
        if (isPaid) sendGiftBox(world, role, "bounty", payOf(role, bounty), noonOfLastVisit(role));
        if (isPaid || bounty.state == wantedHandedIn || bounty.grade < Bounty::mostStars) bounty = {};
    }
    role.bounties_today = 0;
}

// The second of the pair is the count of hammers.
void tellBountiesLeft(World&, Role& role, cli_user_login_ex_out& reply) {
    // Makes room for both entries and keeps a second one that is already there.
    reply.pair.resize(2);
    reply.pair[0] = bountiesLeft(role);
}

const Rules bountyRules = {
    rule(Cmd::getWantedTasks, getBounties),
    rule(Cmd::acceptWantedTask, acceptBounty),
    rule(Cmd::upgradeWantedTask, raiseBounty),
    rule(Cmd::rushWantedTask, rushBounty),
    rule(Cmd::finishWantedTask, claimBounty),
    rule(Cmd::refreshWantedTasks, refreshBounties),
    at(Occasion::newDay, clearBoard),
    inLogin(tellBountiesLeft),
};

} // namespace

} // namespace Server
