// Martial-arts books: wearing them, selling and decomposing them, and the rewards for collecting them.
#include "Network/Messages/Sword.h"
#include "Network/Wearing.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/BookCollection.h"
#include "Rules/CostFormulas.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Cultivation.h"

namespace Server {

namespace {

// Both words use the bit that BookCollection::bitOf gives. Nothing here clears a collected bit, so
// a book sold or decomposed still earns its reward.
RECORD(Library, (u32, collected), (u32, rewarded)) // a bit for each book
const RoleState<Library> libraryOf("library");

// Answers its record.
const item& takeBook(List<package_book_t>& books, u32 key, u32 itemId) {
    // Key and item have to belong to the same book, so a request cannot pass one book off as
    // another.
    require(contains(books, package_book_t{key, itemId}), Error::itemsLacking);
    eraseBy(books, &package_book_t::key, key);
    return required(GameData::getItem(itemId), Error::badData);
}

// Into the bag. Answers its key there.
u32 takeOffBook(Role& role, package_book_t worn) {
    // The book is passed by value because this erases it from the list that the caller found it
    // in.
    takeBook(role.books, worn.key, worn.item_id);
    return role.spare_books.emplace_back(package_book_t{role.newKey(), worn.item_id}).key;
}

cli_user_change_book_out changeBook(World&, Role& role, const cli_user_change_book_in& request) {
    cli_user_change_book_out change = {.mode = request.mode, .acted_key = request.key};
    if (request.mode == Wearing::off) {
        // Taking off adds a book to the bag and needs room. An exchange needs none, since the new
        // book leaves the bag before the old one enters it.
        requireFreeCell(role);
        change.new_key = takeOffBook(role, {request.key, request.item_id});
        return change;
    }

    require(request.mode == Wearing::on, Error::badData);
    // The worn key follows from the item's type, so a book already under that key has to come off
    // first.
    change.new_key = role.wornKey(takeBook(role.spare_books, request.key, request.item_id).item_type);
    if (const auto* worn = findBy(role.books, &package_book_t::key, change.new_key)) {
        // Read before takeOffBook, which erases the entry that worn points to.
        change.displaced_worn_key = worn->key;
        change.displaced_bag_key = takeOffBook(role, *worn);
    }
    role.books.push_back({change.new_key, request.item_id});
    return change;
}

cli_user_decompose_book_out dealBooks(World&, Role& role, const cli_user_decompose_book_in& request) {
    require(request.deal_mode <= dealSell && !request.books.empty(), Error::badData);

    cli_user_decompose_book_out reply = {.deal_mode = request.deal_mode};
    for (const auto& [key, itemId] : request.books) {
        // Books leave the bag one by one, so a key listed twice fails the second time.
        const item& book = takeBook(role.spare_books, key, itemId);
        const item_unit_t gain = request.deal_mode == dealSell
                                     ? item_unit_t{ItemId::silver, u32(book.price_sell)}
                                     : LIB_FORMULA::get_book_decompose_gain(book.quarty);
        require(gain.count > 0, Error::badData);
        // Gains of the same item are added up: books sold for 100 and 250 silver make one entry of
        // 350.
        if (auto* same = findBy(reply.rewards, &item_unit_t::item_id, gain.item_id))
            same->count += gain.count;
        else reply.rewards.push_back(gain);
    }
    role.give(reply.rewards);
    return reply;
}

Counter bookCollection(World&, Role& role) {
    return {.value = libraryOf(role).collected, .value_b = libraryOf(role).rewarded};
}

Claim claimBookReward(World& world, Role& role, u32 number) {
    // Numbers count from 1, so number 1 is the book right after beforeFirstBook.
    const u32 bookId = BookCollection::beforeFirstBook + number;
    require(hasBit(libraryOf(role).collected, BookCollection::bitOf(bookId)), Error::itemsLacking);
    claimBit(libraryOf(role).rewarded, BookCollection::bitOf(bookId));
    return grantRecipe(world, role, BookCollection::rewardRecipe(bookId));
}

const Rules booksRules = {
    rule(Cmd::changeBook, changeBook),
    rule(Cmd::decomposeBooks, dealBooks),
    counter(DailyEvent::bookCollection, bookCollection),
    claim(PlatformBonusType::bookCollection, claimBookReward),
};

} // namespace

// Collecting the same book again changes nothing, and a reward already claimed stays claimed.
void collectBook(Role& role, u32 bookId) { setBit(libraryOf(role).collected, BookCollection::bitOf(bookId)); }

} // namespace Server
