/*
 * Two templates carry a piece between the bag in UserData and the slots of a RoleData, and
 * Wardrobe tells them which maps and member functions serve each kind. Both first get a copy under
 * the new key from rekeyed() and change nothing for that piece if there is none. putOn() uses
 * takeOff() for the piece that it displaces.
 */
#include "Network/Wearing.h"

#include "Network/OnlineManager.h"
#include "UserData.h"

namespace {

// Where pieces of one kind are kept, and how they get in and out.
template <class Piece> struct Wardrobe;

template <> struct Wardrobe<package_equipment_t> {
    static constexpr auto bag = &UserData::bagEquips;
    static constexpr auto slots = &RoleData::equipment;
    static constexpr auto wear = &RoleData::addEquipItem;
    static constexpr auto emptySlot = &RoleData::removeEquipItem;

    static void stow(UserData& user, const package_equipment_t& piece) {
        user.lastEquips[piece.key] = piece; // or it would be offered as new
        user.addBagEquipItem(piece);
    }
    static void takeOut(UserData& user, u32 key) {
        // Raising the count to at least 1 before the subtraction keeps it from going below zero: 5
        // becomes 4, and 0 stays 0.
        user.bagUsed = std::max(user.bagUsed, 1) - 1;
        user.removeBagEquipItem(key);
    }
};

template <> struct Wardrobe<package_book_t> {
    static constexpr auto bag = &UserData::bagBooks;
    static constexpr auto slots = &RoleData::books;
    static constexpr auto wear = &RoleData::addUniqueKungFuItem;
    static constexpr auto emptySlot = &RoleData::removeUniqueKungFuItem;

    static void stow(UserData& user, const package_book_t& book) { user.addBagUniqueKungFuItem(book); }
    static void takeOut(UserData& user, u32 key) { user.removeBagUniqueKungFuItem(key); }
};

// A copy under its new key; or nothing, and the bag is asked for.
template <class Place, class Piece>
std::optional<Piece> rekeyed(const std::map<Place, Piece>& pieces, Place place, u32 newKey) {
    const auto found = pieces.find(place);
    // A record with item_id 0 counts as an empty place, just like a missing one.
    if (found == pieces.end() || found->second.item_id == 0) {
        OnlineManager::sharedManager()->userGetPackageToOnline();
        return std::nullopt;
    }
    // It has to be a copy: the callers remove the original from its map before they use the piece.
    Piece piece = found->second;
    piece.key = newKey;
    return piece;
}

} // namespace

template <class Piece> void Wearing::takeOff(RoleData& role, KeyChange worn) {
    using Kind = Wardrobe<Piece>;
    // A worn key of 3004 means slot 4.
    const int slot = int(worn.from % 1000);
    const std::optional<Piece> piece = rekeyed(role.*Kind::slots, slot, worn.to);
    if (!piece) return;

    (role.*Kind::emptySlot)(slot);
    // The piece already carries worn.to, so it enters the bag under its new key.
    Kind::stow(*UserData::sharedInstance(), *piece);
}

template <class Piece> void Wearing::putOn(RoleData& role, KeyChange fromBag, KeyChange displaced) {
    using Kind = Wardrobe<Piece>;
    UserData& user = *UserData::sharedInstance();
    const std::optional<Piece> piece = rekeyed(user.*Kind::bag, fromBag.from, fromBag.to);
    if (!piece) return;

    Kind::takeOut(user, fromBag.from); // first: the displaced piece may get this very cell
    // A zero in either key means that nothing is displaced, and the new piece goes straight into
    // the slot. Otherwise the old piece must leave before the new one is worn, since takeOff()
    // empties the slot.
    if (displaced.from != 0 && displaced.to != 0) takeOff<Piece>(role, displaced);
    (role.*Kind::wear)(*piece);
}

// The header only declares the templates, so callers in other source files link against these
// instantiations. A further kind of piece needs its own Wardrobe and its own two lines here.
template void Wearing::takeOff<package_equipment_t>(RoleData&, KeyChange);
template void Wearing::takeOff<package_book_t>(RoleData&, KeyChange);
template void Wearing::putOn<package_equipment_t>(RoleData&, KeyChange, KeyChange);
template void Wearing::putOn<package_book_t>(RoleData&, KeyChange, KeyChange);
