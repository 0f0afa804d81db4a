// The bag: fetching and counting it, and using, exchanging, buying and selling what it holds.
#include "Network/AskCounts.h"
#include "Network/Messages/Bag.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "OutsideCounts.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Reward.h"
#include "Rules/Limits.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

namespace {

// Sends the bag's requests and applies their replies to the player's local state, then posts notes
// for the rest of the game. A request can hand sendDataToOnline a value of its own, such as a
// price, a count or this struct, and the reply's handler receives it as its second parameter, so
// what the reply lacks is still at hand. The table at the end ties each command to its handler.
// Fetching the bag is the common end of using and swapping, and its handler also asks again for
// the counts kept in OutsideCounts.
struct Counting {
    // The ids as sent, handed to OutsideCounts::store beside the summed counts, so it sees what
    // was asked as well as what was answered.
    List<u32> itemIds;
    // An index into noteByPurpose. A value outside the table, such as -1, posts no note of its
    // own; the default 0 is a valid index, that of the first note.
    int purpose = 0;
};

} // namespace

using LocalLanguage::formatLocalString;

// Requests

int OnlineManager::userGetPackageToOnline() { return sendDataToOnline(Cmd::getPackage); }

// Each id goes once, as all that is answered for it is summed.
int OnlineManager::userGetItemListCountToOnline(const List<u32>& itemIds, int purpose) {
    List<u32> ids;
    // Keeps the order of first appearance: 5, 7, 5 is sent as 5, 7.
    for (const u32 id : itemIds)
        if (std::ranges::count(ids, id) == 0) ids.push_back(id);
    return sendDataToOnline(Cmd::countItems, {.item_ids = ids}, Counting{ids, purpose});
}

void askOutsideCounts(const List<u32>& itemIds) {
    constexpr int nobody = -1;
    // Runs before the emptiness check, so an empty list is registered too, though nothing is sent
    // for it.
    OutsideCounts::expect(itemIds);
    if (!itemIds.empty()) OnlineManager::sharedManager()->userGetItemListCountToOnline(itemIds, nobody);
}

// The price is not part of the request. It waits with it and is paid in userUseItemCbk, so nothing
// is deducted before the reply.
int OnlineManager::userUseItem(u32 key, u32 itemId, u32 count, const Price& price) {
    return sendDataToOnline(Cmd::useItem, {.key = key, .item_id = itemId, .count = count}, price);
}

// The count is kept as well, because the handler multiplies the recipe's inputs by it.
int OnlineManager::userSwap(u32 swapId, u32 count) {
    return sendDataToOnline(Cmd::swap, {.swap_id = swapId, .count = count}, count);
}

int OnlineManager::userBuyItemToOnline(u32 itemId, u32 count) {
    return sendDataToOnline(Cmd::buyItem, {.item_id = itemId, .count = count});
}

// The capacity is the new total, not the increase; the handler works out the difference.
int OnlineManager::userExpandPackageToOnline(u32 capacity) {
    return sendDataToOnline(Cmd::expandPackage, {.capacity = capacity}, capacity);
}

int OnlineManager::userSellItemToOnline(u32 key, u32 itemId, u32 count) {
    return sendDataToOnline(Cmd::sellItem, {.key = key, .item_id = itemId, .count = count});
}

// The whole request is kept, as the reply has no body and the handler needs both the id and the
// count.
int OnlineManager::userCheatItem(u32 itemId, i32 count) {
    const cli_user_cheat_item_in request = {.item_id = itemId, .count = count};
    return sendDataToOnline(Cmd::cheatItem, request, request);
}

// Replies

static void fetchBag() { OnlineManager::sharedManager()->userGetPackageToOnline(); }

static void userGetPackageToOnlineCbk(const cli_user_get_package_out& reply) {
    askOutsideCounts(OutsideCounts::expectedIds()); // whatever has changed the bag may have changed those
    UserData& user = *UserData::sharedInstance();
    user.bagUsed = i32(reply.used_cells);
    user.bagCapacity = i32(reply.capacity);
    user.setEquips(reply.equipment);
    user.setBagItems(reply.items);
    user.setBagCards(reply.cards);
    user.setBagStuff(reply.stuff);
    user.setBagUniqueKungFu(reply.books);
    user.setLastEquips();
    user.findWashed();

    // The notes come after every field is set, so a listener that reads UserData finds the size
    // and the lists of the same reply.
    post("BAGCHANGE_NOTE");
    post("REFRESH_ALLITEM_COUNT_NOTE");
    post("BAGSIZECHANGE_NOTE");
    post("UNIQUE_KUNGFU_CHANGE_NOTE");
}

// Where the server answers stack by stack, an item has several entries.
static cli_user_get_item_list_count_out summed(const cli_user_get_item_list_count_out& reply) {
    cli_user_get_item_list_count_out sums;
    // The first stack of an id is copied whole and later ones only change its count: (5, 3), (7,
    // 1), (5, 4) become (5, 7), (7, 1). Adding an entry may move the others, so the search starts
    // anew for each stack.
    for (const item_unit_t& stack : reply.items) {
        const auto sum = std::ranges::find(sums.items, stack.item_id, &item_unit_t::item_id);
        if (sum == sums.items.end()) sums.items.push_back(stack);
        else sum->count = Limits::changed(sum->count, stack.count);
    }
    return sums;
}

static void userGetItemListCountToOnlineCbk(const cli_user_get_item_list_count_out& reply,
                                            const Counting& asked) {
    // The position is the purpose, so the order must follow the values of CountFor.
    static constexpr const char* noteByPurpose[] = {
        "GET_HAMMER_COUNT_NOTE",
        "GET_PILL_COUNT_NOTE",
        "GET_KEY_COUNT_NOTE",
        "GET_MEDICINE_COUNT_NOTE",
        "GET_ITEM_COUNT_FROM_SHOP",
        "PARTNER_SKILL_ITEM_NOTE",
        "GET_DIAMOND_COUNT_NOTE",
        "GET_BOOK_COUNT_NOTE",
        "GET_LIMIT_COUNT_NOTE",
        "GET_GIFT_BOX_COUNT_NOTE",
        "GET_SWORD_ITEM_NOTE",
        "GET_PRAY_TOKEN_COUNT_NOTE",
        "GET_PARTNER_TOKEN_COUNT_NOTE",
        "GET_FOLLOWER_FRAGMENT_COUNT_NOTE",
        "GET_FOLLOWER_SKILL_FRAGMENT_COUNT_NOTE",
        "GET_TRAINITEM_COUNT_NOTE",
    };
    // Catches a purpose added without its note, or the reverse, but not two notes that changed
    // places.
    static_assert(std::size(noteByPurpose) == CountFor::training + 1);
    const cli_user_get_item_list_count_out counts = summed(reply);
    if (OutsideCounts::store(asked.itemIds, counts.items)) post("REFRESH_ALLITEM_COUNT_NOTE");
    // With 16 notes the valid purposes are 0 to 15. The -1 of askOutsideCounts fails the first
    // test, so its replies reach OutsideCounts alone.
    if (asked.purpose >= 0 && asked.purpose < std::ssize(noteByPurpose))
        post(noteByPurpose[asked.purpose], counts);
}

// Using and exchanging show their effect at once, as far as the reply tells it. The bag is fetched
// afterwards.
static void applyGain(const package_item_t& gain) {
    // Star stones bring a new star list instead of an entry. Anything else is offered to
    // applyReward first, and goes into the bag if that returns false.
    if (itemClassOf(gain.item_id) == ItemClass::starStone) OnlineManager::sharedManager()->userGetStarList();
    else if (!applyReward(gain.item_id, gain.count)) UserData::sharedInstance()->increaseBag(gain);
}

static void userUseItemCbk(const cli_user_use_item_out& reply, const Price& price) {
    pay(price);
    UserData::sharedInstance()->removeBagItemByID(int(reply.used_item_id));
    for (const package_item_t& gain : reply.gains) applyGain(gain);
    // Swapping posts the same note with a cli_user_swap_out, so the payload's type depends on
    // which of the two was done.
    post("SWAPCOMPLETE_NOTE", reply);
    fetchBag();
}

static void userSwapCbk(const cli_user_swap_out& reply, u32 times) {
    // Each of these sword fragments is made of three of the grade below.
    constexpr u32 middleFragment = 21102, highFragment = 21103;

    // An unknown recipe costs nothing here, yet its gains are still credited.
    if (const SwapItem_t* const recipe = GameData::getSwapItem(reply.recipe_id)) pay(recipe->itemsIn, times);
    for (const package_item_t& gain : reply.gains) {
        applyGain(gain);
        if (gain.item_id != middleFragment && gain.item_id != highFragment) continue;
        // The grades have consecutive ids, so a gained 21103 takes away 21102 three times, and a
        // gained 21102 takes away 21101.
        for (int used = 0; used < 3; ++used) UserData::sharedInstance()->removeBagItemByID(gain.item_id - 1);
        post("BAGCHANGE_NOTE");
    }
    post("SWAPCOMPLETE_NOTE", reply);
    fetchBag();
}

static void userBuyItemToOnlineCbk(const cli_user_buy_item_out& reply) {
    applyCost(ItemId::silver, reply.silver_cost);
    post("BUY_NPC_ITEM_NOTE");
}

static void userExpandPackageToOnlineCbk(const cli_user_expand_package_out& reply, u32 wanted) {
    UserData& user = *UserData::sharedInstance();
    applyCost(ItemId::gold, reply.gold_cost);

    // With a capacity of 40 and 50 wanted, the tip gets 10 and 50. The larger value wins, so the
    // capacity cannot shrink here. The tip must come before the assignment below, or the
    // difference would be 0.
    const i32 capacity = std::max(i32(wanted), user.bagCapacity); // a reply that nobody asked for wants none
    networkHooks().showTip(formatLocalString("bag_package_d", i64(capacity) - user.bagCapacity, capacity));
    user.bagCapacity = capacity;
    post("BAGSIZECHANGE_NOTE");
}

static void userSellItemToOnlineCbk(const cli_user_sell_item_out& reply) {
    UserData& user = *UserData::sharedInstance();
    const auto entries = [&] {
        return user.bagItems.size() + user.bagStuff.size() + user.bagCards.size() + user.bagEquips.size();
    };

    const std::size_t before = entries();
    user.reduceBag(reply.key, reply.item_id, reply.count);
    // The number of entries before and after tells whether a cell came free. Selling 3 of a stack
    // of 10 leaves the entry; selling all 10 removes it, and 25 used cells become 24.
    if (entries() < before && user.bagUsed > 0) --user.bagUsed; // the rest of a stack keeps its cell
    user.addYXB(reply.silver_gain);

    post("BAGSIZECHANGE_NOTE");
    networkHooks().showSimpleTip({formatLocalString("get_d_money", reply.silver_gain)}, Colors::green);
}

static void userCheatItemCbk(const no_body&, const cli_user_cheat_item_in& asked) {
    const UserData& user = *UserData::sharedInstance();
    // With energy already full, neither the reward nor the fetch takes place. Otherwise the bag is
    // fetched when applyReward returns false.
    const bool isFull = asked.item_id == ItemId::energy && user.getEnery() >= user.getMaxEnery();
    if (!isFull && !applyReward(asked.item_id, asked.count, RewardScope::battleRoles)) fetchBag();
    networkHooks().userCheatItemSucc();
}

// A handler's second parameter must match the value its request passed along. If using an item
// ends in an error, the bag is fetched again.
static const Replies bagReplies = {
    handled(Cmd::getPackage, userGetPackageToOnlineCbk),
    handled(Cmd::countItems, userGetItemListCountToOnlineCbk, checked),
    handled(Cmd::useItem, userUseItemCbk).onError(fetchBag),
    handled(Cmd::swap, userSwapCbk),
    handled(Cmd::buyItem, userBuyItemToOnlineCbk, checked),
    handled(Cmd::expandPackage, userExpandPackageToOnlineCbk),
    handled(Cmd::sellItem, userSellItemToOnlineCbk, checked),
    handled(Cmd::cheatItem, userCheatItemCbk),
};
