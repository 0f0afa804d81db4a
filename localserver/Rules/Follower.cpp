// Followers: drawing, placing, raising and collecting them.
#include "Network/Messages/Follower.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSynthesisConf.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "UserDataEx.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Holdings.h"
#include "localserver/State.h"

namespace Server {

namespace {

using namespace LIB_FORMULA;

// Keeps a role's followers and what is made of them. drawFollower, composeFollower and
// synthesiseFollower bring in new ones; feedFollower, promoteFollower and synthesiseFollower use
// up idle ones through useUp, which removes them from the list before the one to be raised is
// looked up or made. Costs and results come from the shared formulas, and a gold price named by
// the game must agree with them. Of the draws only the free ones and the very first leave a trace,
// in the Tavern; the atlas lives in two sets of bits on the role.
constexpr u32 beforeDrawRecipes = 3070; // + the kind
constexpr u8 lastFollowerPosition = followerHelpsFighter + 2;

// next_at is a point in time and not a remaining wait, so nothing has to count it down. 0 means
// that no wait is running.
RECORD(FreeDraws, (u32, used_today), (u32, next_at))
RECORD(Tavern, (FreeDraws[drawKinds], free_draws), (u8, has_drawn))
const RoleState<Tavern> tavernOf("tavern");

// Cards fall into two sorts by their id: from firstExpCard on they are tea, which lies in the bag
// as stacks and is eaten for experience; those below are followers.
bool isTeaCard(u32 itemId) {
    return itemClassOf(itemId) == ItemClass::card && itemId >= UserDataEx::firstExpCard;
}
bool isFollowerCard(u32 itemId) { return itemClassOf(itemId) == ItemClass::card && !isTeaCard(itemId); }

follower_info_t& followerOf(Role& role, u32 followerId) {
    return required(findBy(role.followers, &follower_info_t::follower_id, followerId), Error::badData);
}

// The card must agree as well, since a promotion changes it under the same follower_id. A request
// based on an outdated list is thus refused.
follower_info_t& followerOf(Role& role, u32 followerId, u32 cardId) {
    follower_info_t& follower = followerOf(role, followerId);
    require(follower.item_id == cardId, Error::badData);
    return follower;
}

// He is gone at once, so nobody can be named twice; and who is still needed is looked up afterwards.
follower_info_t useUp(Role& role, const follower_info_t& follower) {
    // A copy is needed because `follower` usually refers into the list from which he is erased
    // next. Only the copy may be used after that, and references to other followers taken earlier
    // no longer hold.
    const follower_info_t used = follower;
    require(used.position == followerIdle, Error::badData);
    eraseBy(role.followers, &follower_info_t::follower_id, used.follower_id);
    return used;
}

cli_user_follower_get_list_out followersOf(const Role& role) {
    cli_user_follower_get_list_out reply = {.followers = role.followers};
    for (const package_item_t& stack : role.stacks)
        if (isTeaCard(stack.item_id)) reply.resources.push_back({stack.item_id, stack.count});
    return reply;
}

cli_user_follower_get_list_out getFollowers(World&, Role& role) { return followersOf(role); }

// Drawing

u32 freeDrawWaitOf(const World& world, const FreeDraws& draws) {
    // Taking off at most next_at itself keeps the unsigned result at 0 once the moment has passed,
    // instead of wrapping.
    return draws.next_at - std::min(draws.next_at, world.now());
}

// Kinds count from 1 as in the requests, the array from 0. Here value_b is the wait in seconds and
// value_c the free draws used today.
template <u32 kind> Counter countFreeDraws(World& world, Role& role) {
    const FreeDraws& draws = tavernOf(role).free_draws[kind - 1];
    return {.value_b = freeDrawWaitOf(world, draws), .value_c = draws.used_today};
}

// This drops a running wait too, so the first free draw of the new day is due at once.
void renewFreeDraws(World&, Role& role) { tavernOf(role).free_draws = {}; }

// One of the common ones: luck alone brings those with a share of 1 % or less.
item_unit_t drawSureFollower(World& world, const SwapItem_t& recipe) {
    std::vector<item_unit_t> cards;
    for (const RandItemUint_t& lot : recipe.randItemsOut)
        if (isFollowerCard(lot.item_id) && lot.randEnd - lot.randStart > 1) cards.push_back({lot.item_id, 1});
    require(!cards.empty(), Error::serverFault);
    return cards[world.below(cards.size())];
}

cli_user_follower_draw_card_out
drawFollower(World& world, Role& role, const cli_user_follower_draw_card_in& request) {
    const u32 kind = request.draw_kind;
    const bool ten = request.draw_count == 10;
    require(kind >= 1 && kind <= drawKinds && (ten || request.draw_count == 1), Error::badData);
    require(role.followers.size() < mostFollowers, Error::tooManyFollowers);
    require(role.usedCells() + get_draw_cells(ten) <= role.bag_capacity, Error::bagFull);

    Tavern& tavern = tavernOf(role);
    FreeDraws& free = tavern.free_draws[kind - 1];
    const u32 freeADay = get_draw_terms(kind).freeADay;
    // A free draw needs both: one left for today and the wait since the last one over.
    const bool isDue = free.used_today < freeADay && freeDrawWaitOf(world, free) == 0;
    const item_unit_t price = get_draw_price(kind, ten, isDue, holdingsOf(role));
    // The game must name the gold it expects to pay. When the price is in some other item, or the
    // draw is free, that is 0.
    require(request.gold_cost == (price.item_id == ItemId::gold ? price.count : 0), Error::wrongPrice);
    pay(role, price);
    // A price of 0 marks a free draw, and only that uses one up. A new wait begins only if another
    // is left: with 2 a day the first starts the wait, while the second starts none, since the
    // daily count bars a third anyway.
    if (price.count == 0 && ++free.used_today < freeADay) free.next_at = world.now() + freeDrawWait;

    const SwapItem_t& recipe = required(GameData::getSwapItem(beforeDrawRecipes + kind), Error::serverFault);
    List<item_unit_t> cards;
    for (u32 i = 0; i < request.draw_count; ++i)
        for (const item_unit_t& lot : outcomeOf(world, recipe)) cards.push_back(lot);
    require(!cards.empty(), Error::serverFault);

    // The lesson needs a follower of the first draw, and nobody pays for ten to get tea.
    const bool isFirst = !std::exchange(tavern.has_drawn, true);
    // has_drawn was set just above whatever the cards are, so the favour comes once. The last card
    // is replaced rather than one added, so the number of cards stays as drawn.
    if ((isFirst || ten) && std::ranges::none_of(cards, isFollowerCard, &item_unit_t::item_id))
        cards.back() = drawSureFollower(world, recipe);
    role.give(cards);

    return {.draw_kind = request.draw_kind,
            .draw_count = request.draw_count,
            .wait_seconds = freeDrawWaitOf(world, free),
            .free_used = free.used_today,
            .house_full = role.followers.size() >= mostFollowers,
            .cards = cards};
}

// Placing and raising

void placeFollower(World&, Role& role, const cli_user_follower_on_battle_in& request) {
    follower_info_t& follower = followerOf(role, request.follower_id, request.item_id);
    require(request.position >= followerFights && request.position <= lastFollowerPosition, Error::badData);
    require(request.on || follower.position == request.position, Error::badData);
    // Whoever holds the position steps down first, so no two share it. When taking off, that is
    // the follower himself, as tested above. When he is put where he already stands, he becomes
    // idle for a moment and the next line sets him back.
    if (auto* holder = findBy(role.followers, &follower_info_t::position, request.position))
        holder->position = followerIdle;
    if (request.on) follower.position = request.position;
}

cli_user_follower_upgrade_out feedFollower(World&, Role& role, const cli_user_follower_upgrade_in& request) {
    require(!request.materials.empty() && request.materials.size() <= mostFed, Error::badData);
    std::vector<follower_info_t> foods;
    for (const auto& [followerId, itemId] : request.materials) {
        const bool isTea = followerId == 0 && isTeaCard(itemId);
        if (isTea) role.take(itemId, 1);
        // Tea comes out of the bag and is reckoned as a follower with nothing but a card; a real
        // one is removed and brings his own experience along. Anyone placed in a position is
        // refused by useUp.
        foods.push_back(isTea ? follower_info_t{.item_id = itemId}
                              : useUp(role, followerOf(role, followerId, itemId)));
    }

    // Looked up only now, because the meals have shortened the list and an earlier reference might
    // point elsewhere. It also refuses a follower who was named as his own food.
    follower_info_t& follower = followerOf(role, request.follower_id, request.item_id);
    // No result means that the role's level does not allow it, and nothing eaten that he is full.
    // If 5 are offered and 3 suffice, the request is refused.
    const std::optional<Feeding> feeding = get_feeding(follower, foods, role.level());
    require(feeding.has_value(), Error::levelTooLow);
    require(feeding->eaten > 0, Error::topLevel);
    require(feeding->eaten == foods.size(), Error::badData); // the rest would be lost for nothing
    follower.exp = feeding->exp;
    return {follower};
}

cli_user_follower_upgrade_out
promoteFollower(World&, Role& role, const cli_user_follower_promote_in& request) {
    require(request.material_item_id == request.item_id, Error::badData);
    // The twin goes first, so naming one follower as both fails at the next lookup.
    const follower_info_t twin = useUp(role, followerOf(role, request.material_follower_id, request.item_id));
    follower_info_t& follower = followerOf(role, request.follower_id, request.item_id);
    require(!is_follower_top_quality(follower.item_id), Error::topLevel);

    // The next quality of a card is the next id. The experience below is reckoned for the new
    // card, so this must come before it.
    role.collect(++follower.item_id);
    follower.exp = get_united_exp(follower.item_id, follower.exp, twin.exp, role.level());
    return {follower};
}

cli_user_follower_upgrade_skill_out
raiseFollowerSkill(World&, Role& role, const cli_user_follower_upgrade_skill_in& request) {
    follower_info_t& follower = followerOf(role, request.follower_id);
    // The request names the level from which he is raised. Sent twice, the second still names the
    // old one and is refused, so the notes are not paid again.
    require(request.skill_level == follower.skill_level, Error::badData);
    const u32 notes = get_follower_skill_upgrade_fragment_cost_count(follower.skill_level);
    require(notes > 0, Error::topLevel);
    role.take(skillNotes, notes);
    return {follower.follower_id, ++follower.skill_level, notes};
}

// Making new ones

cli_user_follower_compose_out
composeFollower(World&, Role& role, const cli_user_follower_compose_in& request) {
    const item& card = required(GameData::getItem(request.item_id), Error::badData);
    const std::optional<u32> wild = get_wild_fragments_needed(card.item_id, holdingsOf(role));
    // No value means that even wild fragments cannot fill the gap, 0 that his own suffice.
    // Otherwise the game must have agreed to spend them.
    require(wild && (*wild == 0 || request.use_wild), Error::itemsLacking);
    require(role.followers.size() < mostFollowers, Error::tooManyFollowers);
    // Wild fragments stand in one for one: if a card needs 30 and the answer is 6, 24 of its own
    // and 6 wild ones go.
    role.take(card.chip_id, card.chipCount - *wild);
    role.take(wildFragment, *wild);
    return {.follower_id = role.addFollower(card.item_id).follower_id,
            .item_id = card.item_id,
            .used_wild = *wild > 0};
}

cli_user_follower_exchange_out
synthesiseFollower(World&, Role& role, const cli_user_follower_exchange_in& request) {
    const auto& row =
        required(GameData::pPartnerSynthesisConf->getSynthesisConfByID(request.target_id), Error::badData);
    std::vector<follower_info_t> given;
    for (const u32 followerId : request.follower_ids)
        given.push_back(useUp(role, followerOf(role, followerId)));

    // The bill is drawn up from the copies, as the followers themselves have already left the
    // list. It decides whether they fit the row and how many wild fragments and how much gold make
    // up the rest.
    const SynthesisBill bill = get_synthesis_bill(row, given, role.count(wildFragment), role.level());
    require(bill.possible, Error::itemsLacking);
    require(request.gold_cost == bill.gold, Error::wrongPrice);
    role.take(ItemId::gold, bill.gold);
    role.take(wildFragment, bill.wildFragments);

    follower_info_t& made = role.addFollower(request.target_id);
    // What the bill makes of the given ones passes to the new follower, who would otherwise keep
    // the values of addFollower.
    made.exp = bill.result.exp;
    made.skill_level = bill.result.skill_level;
    return {made, bill.gold};
}

// The atlas

cli_user_follow_get_atlas_info_out getAtlas(World&, Role& role) {
    return {role.atlas_collected, role.atlas_claimed};
}

cli_user_follower_collect_reward_out
claimAtlasReward(World&, Role& role, const cli_user_follower_collect_reward_in& request) {
    const PartnerConf_t& partner = required(GameData::getPartnerConf(request.atlas_id), Error::badData);
    const std::optional<int> slot = get_atlas_slot(partner, request.award_index);
    // An award_index that the partner does not have gives no slot, so that is tested before the
    // slot is used. Both sets number their bits alike: the same bit says collected in one and
    // claimed in the other.
    require(slot && hasBit(role.atlas_collected, get_atlas_bit(partner.ID, *slot)), Error::badData);
    require(!hasBit(role.atlas_claimed, get_atlas_bit(partner.ID, *slot)), Error::alreadyTaken);
    setBit(role.atlas_claimed, get_atlas_bit(partner.ID, *slot));

    const SwapItem_t& recipe =
        required(GameData::getSwapItem(get_atlas_recipe(partner, *slot)), Error::serverFault);
    // Only the fixed goods of the recipe are given; no luck is involved, unlike in drawFollower.
    role.give(recipe.itemsOut);
    return {recipe.itemsOut};
}

const Rules followerRules = {
    rule(Cmd::getFollowers, getFollowers),
    rule(Cmd::drawFollower, drawFollower),
    rule(Cmd::placeFollower, placeFollower),
    rule(Cmd::upgradeFollower, feedFollower),
    rule(Cmd::promoteFollower, promoteFollower),
    rule(Cmd::upgradeFollowerSkill, raiseFollowerSkill),
    rule(Cmd::composeFollower, composeFollower),
    rule(Cmd::exchangeFollowers, synthesiseFollower),
    rule(Cmd::getAtlas, getAtlas),
    rule(Cmd::claimAtlasReward, claimAtlasReward),
    counter(DailyEvent::firstFollowerDraw, countFreeDraws<1>),
    counter(DailyEvent::secondFollowerDraw, countFreeDraws<2>),
    at(Occasion::newDay, renewFreeDraws),
};

} // namespace

// Sends the whole list, tea included, under the command of getFollowers, so the game receives it
// in the same form as when it asks. It stands outside the unnamed namespace so that other rules
// can call it.
void pushFollowers(World& world, const Role& role) {
    world.push(role.user_id, Cmd::getFollowers, followersOf(role));
}

} // namespace Server
