/*
 * Turns number lists and XML children into lists of items. parseDrops and parseSureDrops share
 * parseGroups and differ in whether a rate is read or set to 100. parseItemPairs leaves the stop
 * condition to its caller.
 */
#include "ResourcesManager/ItemLists.h"

namespace {

std::vector<itemDrop_t> parseGroups(const char* text, bool withRate) {
    constexpr i32 missing = -1;
    constexpr std::size_t capacity = 100;
    const std::vector<i32> numbers = Conf::parseIntList(text, capacity);
    const auto at = [&](std::size_t i) { return i < numbers.size() ? numbers[i] : missing; };

    const std::size_t width = withRate ? 3 : 2;
    std::vector<itemDrop_t> drops;
    // A group whose id is -1 ends the list, whether the numbers ran out or the text holds -1
    // itself. With rates, the numbers 101, 2, 50, 102 give a full first drop and then 102 with
    // count and rate -1.
    for (std::size_t i = 0; i + width <= capacity && at(i) != missing; i += width)
        drops.push_back({static_cast<u32>(at(i)), at(i + 1), withRate ? at(i + 2) : 100.0f});
    return drops;
}

} // namespace

std::vector<itemDrop_t> Conf::parseDrops(const char* text) { return parseGroups(text, true); }

std::vector<itemDrop_t> Conf::parseSureDrops(const char* text) { return parseGroups(text, false); }

std::vector<ItemUnit_t> Conf::parseItemPairs(const char* text, std::size_t capacity, bool ends(ItemUnit_t)) {
    std::vector<i32> numbers = parseIntList(text, 2 * capacity);
    // Completes the last pair, so reading numbers[i + 1] below stays in range.
    if (numbers.size() % 2 != 0) numbers.push_back(0);

    std::vector<ItemUnit_t> items;
    for (std::size_t i = 0; i < numbers.size(); i += 2) {
        const ItemUnit_t pair{static_cast<u32>(numbers[i]), static_cast<u32>(numbers[i + 1])};
        // The pair that ends the list is not included itself. The function is called for each pair
        // reached, so it must not be null.
        if (ends(pair)) break;
        items.push_back(pair);
    }
    return items;
}

bool Conf::readItems(ConfReader element,
                     const char* name,
                     const char* idAttribute,
                     std::vector<ItemUnit_t>& items) {
    for (ConfReader child : element.children(name)) {
        ItemUnit_t unit{.count = child.get<u32>("count")};
        // On failure, the units appended before this child remain in the caller's list.
        if (!child.require<u32>(idAttribute, unit.item_id)) return false;
        items.push_back(unit);
    }
    return true;
}
