// The event board. Its events stand in the table bulletin_config, each under its kind, and run from this
// week's Monday to its Sunday. What a line has reached and whether it is claimed comes from the role.
#include "Network/Messages/Activity.h"
#include "ResourcesManager/BulletinBoardConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/EventRules.h"
#include "Utility/Bits.h"
#include "engine/clock.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {
namespace {

using EventRules::PrizeState;

// A bit stands for a line in purchases and doubled_lines. In trades, item_id holds the recipe's id
// and count how often it was made. beginEventDay empties the whole record, so what has to outlive
// the day stands in Events instead.
RECORD(EventsToday, (u32, purchases), (u32, doubled_lines), (List<item_unit_t>, trades)) // by recipe
RECORD(WealthRound, (u32, number), (u32, spent), (u8, opened)) // before it; once the bag is opened, in it
RECORD(Events, (EventsToday, today), (u32, doubled_until), (WealthRound, wealth))
RECORD(BowlLog, (List<activity_msglog_t>, shakes)) // the newest first

const RoleState<Events> eventsOf("events");
// One log for the whole world: a shake by one role shows on everybody's board.
const WorldState<BowlLog> bowlLogOf("bowl_log");

// A kind without an event ends the request with notOpen, so callers can use the answer unchecked.
const Act_t& actOf(u32 kind) {
    return required(GameData::pBulletinBoardConf->getBulletinAct(kind), Error::notOpen);
}

// Noon keeps a sum of days on its day when the clocks change.
u32 noonOf(u32 time) { return u32(Clock::midnight(time)) + Clock::secondsADay / 2; }

// A claim outweighs progress: a claimed line stays claimed whatever has been reached since.
u32 statusOf(bool claimed, bool reached) {
    return claimed ? PrizeState::claimed : reached ? PrizeState::claimable : PrizeState::notReached;
}

// The god of wealth: rounds of seven days, of which the first lets a new role open the bag at once.

u32 daysOfWealth(const World& world, const Role& role) {
    // The later of the two noons is taken because the difference is unsigned and would wrap if the
    // clock stood before the role's creation.
    const u32 age = std::max(noonOf(world.now()), noonOf(role.created)) - noonOf(role.created);
    return (age + Clock::secondsADay / 2) / Clock::secondsADay + EventRules::wealthDays;
}

// Runs before each request, so the other wealth functions can rely on the round being the current
// one. Replacing the record also shuts the bag again and makes the gold spent so far the new
// starting point.
void turnWealthRound(World& world, Role& role) {
    WealthRound& round = eventsOf(role).wealth;
    // Day 13 still belongs to round 1 (13 / 7), day 14 begins round 2.
    if (const u32 number = daysOfWealth(world, role) / 7; number != round.number)
        round = {number, role.cost_gold};
}

// Until the bag is opened, the starting point is subtracted from the role's total: 300 at the
// start and 1000 now make 700. Opening stores that 700 itself, so later spending no longer changes
// what the board shows.
u32 spentInRound(const Role& role) {
    const WealthRound& round = eventsOf(role).wealth;
    return round.opened ? round.spent : role.cost_gold - std::min(round.spent, role.cost_gold);
}

// Double experience

u32 doubledSecondsLeft(const World& world, const Role& role) {
    // Raising the end to at least now gives 0 for an hour long past, where the unsigned difference
    // would wrap.
    return std::max(eventsOf(role).doubled_until, world.now()) - world.now();
}

// Serves both the player's own claim and startNextHour. The prize is time, so the claim it answers
// is empty.
Claim claimDoubledHour(World& world, Role& role, u32 line) {
    require(line == 1 || line == 2, Error::badData);
    claimBit(eventsOf(role).today.doubled_lines, line - 1);
    // Time still running is kept: with 600 seconds left, the new end is 600 seconds plus
    // doubledSeconds from now.
    eventsOf(role).doubled_until = world.now() + doubledSecondsLeft(world, role) + EventRules::doubledSeconds;
    return {};
}

// The town shows the way to the event only while its clock runs, so the hours begin by themselves: the first
// with the day, the other with a login when none runs.
void startNextHour(World& world, Role& role) {
    constexpr u32 fromLevel = 20; // which the event's description names
    const u32 line = std::countr_one(eventsOf(role).today.doubled_lines) + 1;
    if (role.level() >= fromLevel && line <= 2) claimDoubledHour(world, role, line);
}

void startHourAtLogin(World& world, Role& role) {
    if (doubledSecondsLeft(world, role) == 0) startNextHour(world, role);
}

// What the board shows

bulletin_node_t lineOf(const World& world, const Role& role, u32 kind, const ActNode_t& node, u32 index) {
    // The line begins as the table has it. The switch then replaces what depends on the role, and
    // a few kinds use id, threshold, progress or flags for values of their own, which the claims
    // below read back.
    const Events& events = eventsOf(role);
    const cli_user_login_ex_out& progress = role.progress;
    bulletin_node_t line = {
        .id = u32(node.index), .threshold = u32(node.value), .flags = node.color, .items = node.items};
    // Compares with the threshold as it stands at the call, so a case that sets its own threshold
    // has to do so first.
    const auto measure = [&](u32 reached, u32 claimedBits) {
        line.progress = reached;
        line.status = statusOf(hasBit(claimedBits, index), reached >= line.threshold);
    };

    switch (kind) {
    case EventKind::feedback:
        line.items = required(GameData::getSwapItem(line.id), Error::badData).itemsOut;
        measure(role.buy_gold, progress.recharge_flags);
        break;
    case EventKind::limitedPurchase:
        // There is nothing to reach here: progress 0 makes a line claimable when its table value
        // is 0.
        measure(0, events.today.purchases);
        break;
    case EventKind::vipGifts:
        line.threshold = GameData::getVipFunction(index + 1, vipNeedGold);
        line.progress = role.buy_gold + role.buy_gold_spec;
        break;
    case EventKind::rechargeTotal:
        measure(role.buy_gold, progress.recharge_activity);
        break;
    case EventKind::consumeTotal:
        measure(role.cost_gold, progress.consume_activity);
        break;
    case EventKind::doubleExp: // the last that is claimed carries the clock
        measure(0, events.today.doubled_lines);
        // The shift leaves exactly 1 just for the highest bit set. With both lines claimed (binary
        // 11), index 0 gives 3 and index 1 gives 1, so the second line carries the seconds.
        line.id = events.today.doubled_lines >> index == 1 ? doubledSecondsLeft(world, role) : 0;
        break;
    case EventKind::loginDays:
        // The line's id is the number of days it asks for.
        line.threshold = line.id;
        // One word, login_bonus, holds both the days and the claimed lines; claimLoginDay and
        // beginEventDay add to its two parts.
        measure(EventRules::loginDaysIn(progress.login_bonus),
                EventRules::loginClaimsIn(progress.login_bonus));
        break;
    case EventKind::giftExchange: {
        const SwapItem_t& recipe = required(GameData::getSwapItem(line.id), Error::badData);
        const item_unit_t* const made = findBy(events.today.trades, &item_unit_t::item_id, line.id);
        // One list carries both sides of the trade: first what is given, then what is received.
        line.items = recipe.itemsIn;
        std::ranges::copy(recipe.itemsOut, std::back_inserter(line.items));
        line.progress = progress.last_login_date;
        // The middle flag is the number of trades made today, between the table's two bounds.
        line.flags = {u8(node.from), u8(made ? made->count : 0), u8(node.to)};
        break;
    }
    case EventKind::godOfWealth: {
        // Threshold is the bag's gold and progress its silver, and openWealthBag pays out these
        // very fields. For 1234 spent they are 123 and 123400. The product is formed in 64 bits
        // and capped, so that a large sum cannot wrap.
        const u32 spent = spentInRound(role);
        line.threshold = spent / 10;
        line.progress = std::min<u64>(u64(spent) * 100, INT32_MAX);
        line.status = statusOf(events.wealth.opened, true);
        break;
    }
    case EventKind::troubleHero:
        line.status = progress.extension.chaos_prize_state;
        break;
    }
    return line;
}

List<bulletin_node_t> linesOf(const World& world, const Role& role, u32 kind) {
    List<bulletin_node_t> lines;
    // A line's index is its place in the table, counted from 0, and the claimed bits follow it.
    // Moving lines in the table would therefore move the claims already made to other lines.
    for (const ActNode_t& node : actOf(kind).nodes)
        lines.push_back(lineOf(world, role, kind, node, lines.size()));
    return lines;
}

bulletin_templet_data_head_t headingOf(const World& world, const Role& role, const Act_t& act) {
    // tm_wday counts from Sunday as 0; the shift makes Monday 0 and Sunday 6.
    const u32 daysSinceMonday = (Clock::local(world.now()).tm_wday + 6) % 7;
    // The god of wealth has no common week: his dates follow the role's own round.
    const u32 daysGone = act.ID == EventKind::godOfWealth ? daysOfWealth(world, role) % 7 : daysSinceMonday;
    // Counted back from noon, a day of 23 or 25 hours on the way still leaves the result on the
    // right date.
    const u32 firstDay = noonOf(world.now()) - daysGone * Clock::secondsADay;
    const std::string daysLoggedIn = std::to_string(EventRules::loginDaysIn(role.progress.login_bonus));
    return {.bulletin_id = act.ID,
            .goto_id = u32(act.jump_to),
            .start_date = dateOf(firstDay),
            .end_date = dateOf(firstDay + 6 * Clock::secondsADay),
            .list_state = u32(act.state),
            .mark = u32(act.model),
            .title = act.name,
            .button_text = act.ID == EventKind::loginDays ? daysLoggedIn : act.jump_desc,
            .description = act.content};
}

cli_user_get_activity_bulletin_out getHeadings(World& world, Role& role) {
    cli_user_get_activity_bulletin_out board;
    for (const u32 kind : GameData::pBulletinBoardConf->getActIds())
        board.heads.push_back(headingOf(world, role, actOf(kind)));
    return board;
}

cli_user_get_one_bulletin_info_out
getEvent(World& world, Role& role, const cli_user_get_one_bulletin_info_in& request) {
    return {{headingOf(world, role, actOf(request.bulletin_id))}, linesOf(world, role, request.bulletin_id)};
}

cli_user_get_bullentin_show_list_out
getOverview(World& world, Role& role, const cli_user_get_bullentin_show_list_in&) {
    // Groups are added in the order of the heads, so the two lists match by position.
    cli_user_get_bullentin_show_list_out overview = {.heads = getHeadings(world, role).heads};
    for (const auto& heading : overview.heads)
        overview.groups.push_back(linesOf(world, role, heading.bulletin_id));
    return overview;
}

cli_user_get_activity_msglog_out
getBowlLog(World& world, Role&, const cli_user_get_activity_msglog_in& request) {
    return {request.value, bowlLogOf(world).shakes};
}

// What can be claimed

bulletin_node_t lineNumber(const World& world, const Role& role, u32 kind, u32 number) {
    // Numbers in requests count from 1. Zero has to be refused before the subtraction, and the
    // line is answered as a copy because the list ends here.
    const List<bulletin_node_t> lines = linesOf(world, role, kind);
    require(number >= 1 && number <= lines.size(), Error::badData);
    return lines[number - 1];
}

// The gate for the claims that the board's status decides. What is shown and what can be claimed
// come from the same lineOf, so a change there changes both.
bulletin_node_t earnedLine(const World& world, const Role& role, u32 kind, u32 number) {
    const bulletin_node_t line = lineNumber(world, role, kind, number);
    require(line.status != PrizeState::claimed, Error::alreadyTaken);
    require(line.status == PrizeState::claimable, Error::notEarned);
    return line;
}

Claim claimFeedback(World& world, Role& role, u32 number) {
    const bulletin_node_t line = earnedLine(world, role, EventKind::feedback, number);
    claimBit(role.progress.recharge_flags, number - 1);
    return grantRecipe(world, role, line.id);
}

// The word has to be the one that lineOf measures for this kind; otherwise the bit set here would
// not mark the line as claimed.
template <u32 kind, u32 cli_user_login_ex_out::*word> Claim claimTotal(World& world, Role& role, u32 number) {
    const bulletin_node_t line = earnedLine(world, role, kind, number);
    claimBit(role.progress.*word, number - 1);
    return grantItems(role, line.items);
}

Claim claimLoginDay(World& world, Role& role, u32 number) {
    const bulletin_node_t line = earnedLine(world, role, EventKind::loginDays, number);
    role.progress.login_bonus += 1 << (number - 1);
    return grantItems(role, line.items);
}

Claim buyLimited(World& world, Role& role, u32 number) {
    const bulletin_node_t line = earnedLine(world, role, EventKind::limitedPurchase, number);
    // The line's id is its price in gold.
    role.take(ItemId::gold, line.id);
    claimBit(eventsOf(role).today.purchases, number - 1);
    return grantItems(role, line.items);
}

Claim pray(World& world, Role& role, u32 id) {
    using namespace EventRules;
    const Prayer prayer = id == onePrayer.claimId ? onePrayer : tenPrayers;
    u32& prayed = role.progress.extension.pray_count;
    // The limit is compared with the count including this prayer: after 3 prayers, ten more make
    // 13, which a limit of 10 refuses.
    prayed += prayer.draws;
    require(std::cmp_less_equal(prayed, GameData::getVipFunction(role.vipLevel(), vipPrayers)),
            Error::limitReached);
    // Slips pay for the whole prayer or not at all; too few of them are left untouched and gold
    // pays in full.
    if (role.count(prayerSlip) >= prayer.slips) role.take(prayerSlip, prayer.slips);
    else role.take(ItemId::gold, prayer.gold);

    // The first line of the event names the recipe that is drawn from. Ten prayers are ten
    // separate draws, so a prize may come more than once.
    const u32 dial = lineNumber(world, role, EventKind::prayer, 1).id;
    List<item_unit_t> prizes;
    for (u32 draw = 0; draw < prayer.draws; ++draw)
        std::ranges::copy(outcomeOf(world, required(GameData::getSwapItem(dial), Error::badData)),
                          std::back_inserter(prizes));
    return grantItems(role, prizes);
}

Claim shakeBowl(World& world, Role& role, u32 number) {
    constexpr std::size_t logged = 5;
    i32& shakes = role.progress.extension.treasure_bowl;
    // Shakes go strictly in order: after two, number 3 is the one accepted.
    require(std::cmp_equal(number, shakes + 1), Error::alreadyTaken);
    const u32 stake = lineNumber(world, role, EventKind::treasureBowl, number).threshold;
    // The stake has to be in hand but is never taken. The winnings alone are granted below, while
    // the log shows stake and winnings together.
    require(role.gold >= stake, Error::goldLacking);
    ++shakes;

    // The draw adds to a base of 5 percent. A stake of 10 at 5 percent rounds down to 0 and is
    // raised to 1.
    const u32 won = std::max(stake * (5 + world.below(16)) / 100, 1u);
    List<activity_msglog_t>& log = bowlLogOf(world).shakes;
    log.insert(log.begin(), {.name = role.nickname, .gold_in = stake, .gold_out = stake + won});
    // The smaller size is used so that a short log is not filled up with empty entries.
    log.resize(std::min(log.size(), logged));
    return grantItems(role, {{ItemId::gold, won}});
}

Claim openWealthBag(World& world, Role& role, u32 number) {
    const bulletin_node_t bag = earnedLine(world, role, EventKind::godOfWealth, number);
    // The status says no more than that the bag is unopened, so the day of the round and the
    // spending are checked here.
    require(daysOfWealth(world, role) % 7 >= EventRules::wealthDays && bag.progress > 0, Error::notEarned);
    WealthRound& round = eventsOf(role).wealth;
    // spentInRound is worked out before the assignment, while the record still holds the starting
    // point. The number is kept, or turnWealthRound would begin the round anew at the next
    // request.
    round = {.number = round.number, .spent = spentInRound(role), .opened = true};
    return grantItems(role, {{ItemId::gold, bag.threshold}, {ItemId::silver, bag.progress}});
}

Claim claimTroublePrize(World& world, Role& role, u32 number) {
    const bulletin_node_t line = earnedLine(world, role, EventKind::troubleHero, number);
    // One state serves all lines of this event, so claiming one marks the others too.
    role.progress.extension.chaos_prize_state = PrizeState::claimed;
    return grantItems(role, line.items);
}

Claim trade(World& world, Role& role, u32 recipe, u32) {
    // A recipe can be traded only while the event lists it, whatever other recipes the game has.
    const ActNode_t& offer = required(
        findBy(actOf(EventKind::giftExchange).nodes, &ActNode_t::index, i32(recipe)), Error::notOpen);
    List<item_unit_t>& trades = eventsOf(role).today.trades;
    item_unit_t* made = findBy(trades, &item_unit_t::item_id, recipe);
    if (!made) made = &trades.emplace_back(item_unit_t{recipe, 0});
    // An upper bound of 0 means no limit; with 3, the fourth trade of the day is refused.
    require(offer.to == 0 || std::cmp_less(made->count, offer.to), Error::limitReached);
    ++made->count;
    return grantRecipe(world, role, recipe);
}

// The days

void beginEventDay(World& world, Role& role) {
    // Needs last_login_date to hold the earlier login still. The week is cleared before today is
    // added, so the first login of a week counts as one day.
    if (role.progress.last_login_date < mondayOf(world)) role.progress.login_bonus = 0;
    eventsOf(role).today = {};
    role.progress.extension.treasure_bowl = 0;
    role.progress.extension.pray_count = 0;
    role.progress.login_bonus += EventRules::oneLoginDay;
    startNextHour(world, role);
}

void addEventsToLogin(World& world, Role& role, cli_user_login_ex_out& login) {
    login.extension.double_exp_timer = doubledSecondsLeft(world, role);
    // The total shares the word with the claimed bits beneath it, so it is capped to fit its 24
    // bits.
    setBitField(login.recharge_activity, 8, 24, std::min(role.buy_gold, lowBits(24)));
    setBitField(login.consume_activity, 8, 24, std::min(role.cost_gold, lowBits(24)));
}

// Both kinds of goldPackage claim are told apart by their numbers. Purchases end at 32, which uses
// the last bit of the word that records them.
const Rules boardRules = {
    rule(Cmd::getBulletinHeads, getHeadings),
    rule(Cmd::getBulletin, getEvent),
    rule(Cmd::getBulletins, getOverview),
    rule(Cmd::getActivityLog, getBowlLog),
    claim(EventRules::feedbackClaim, 1, 12, claimFeedback),
    claim(EventRules::rechargeClaim,
          claimTotal<EventKind::rechargeTotal, &cli_user_login_ex_out::recharge_activity>),
    claim(EventRules::consumeClaim,
          claimTotal<EventKind::consumeTotal, &cli_user_login_ex_out::consume_activity>),
    claim(PlatformBonusType::loginDays, claimLoginDay),
    claim(PlatformBonusType::goldPackage, 1, 32, buyLimited),
    claim(
        PlatformBonusType::goldPackage, EventRules::onePrayer.claimId, EventRules::tenPrayers.claimId, pray),
    claim(PlatformBonusType::treasureBowl, shakeBowl),
    claim(PlatformBonusType::weekend, claimDoubledHour),
    claim(PlatformBonusType::godOfWealth, openWealthBag),
    claim(PlatformBonusType::chaosPrize, claimTroublePrize),
    anyOtherClaim(trade),
    at(Occasion::newDay, beginEventDay),
    at(Occasion::request, turnWealthRound),
    at(Occasion::login, startHourAtLogin),
    inLogin(addEventsToLogin),
};

} // namespace

// The end itself no longer counts as doubled.
bool isExperienceDoubled(const Role& role, u32 time) { return time < eventsOf(role).doubled_until; }

// Gives just the extra and answers it: rewards of 100 and 50 heroExp add 150. Neither the rewards
// themselves nor the clock are dealt with here.
u32 doubleExperience(Role& role, const List<item_unit_t>& rewards) {
    u32 bonus = 0;
    for (const auto [itemId, count] : rewards) bonus += itemId == ItemId::heroExp ? count : 0;
    role.give(ItemId::heroExp, bonus);
    return bonus;
}

} // namespace Server
