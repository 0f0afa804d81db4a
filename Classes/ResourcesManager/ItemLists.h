// Lists of items, as recipes, prizes and drops have them.
#pragma once

#include "Utility/ConfReader.h"
#include "Utility/Records.h"

using ItemUnit_t = item_unit_t;

struct itemDrop_t {
    u32 item_id = 0;
    i32 count = 0;
    f32 rate = 0; // in percent

    bool operator==(const itemDrop_t&) const = default;
};

namespace Conf {

// Of at most 100 numbers; what the last group lacks is -1.
std::vector<itemDrop_t> parseDrops(const char* text);     // id, count, rate, ...
std::vector<itemDrop_t> parseSureDrops(const char* text); // id, count, ...; each at a rate of 100

// id, count, ...: at most `capacity` pairs, up to the first of which `ends` says so. A missing count is 0.
std::vector<ItemUnit_t> parseItemPairs(const char* text, std::size_t capacity, bool ends(ItemUnit_t));

// Appends the children of that name, each with a required id and a "count".
bool readItems(ConfReader element, const char* name, const char* idAttribute, std::vector<ItemUnit_t>& items);

} // namespace Conf
