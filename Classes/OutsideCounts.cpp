/*
 * One map holds three states for an item: no entry means not asked for, an empty optional means
 * asked for but unanswered, and a number is the answer. expect() enters the second state, store()
 * the third, and clear() forgets everything. get() returns 0 for the first two, so isKnown() is
 * needed to tell them from a real 0.
 */
#include "OutsideCounts.h"

#include <map>
#include <ranges>

// Without one where the server has not answered yet.
static auto& countsOfPlayer() {
    static auto& counts = *new std::map<u32, std::optional<u32>>;
    return counts;
}

void OutsideCounts::clear() { countsOfPlayer().clear(); }

u32 OutsideCounts::get(u32 itemId) {
    const auto& counts = countsOfPlayer();
    const auto found = counts.find(itemId);
    return found == counts.end() ? 0 : found->second.value_or(0);
}

bool OutsideCounts::isKnown(u32 itemId) {
    const auto& counts = countsOfPlayer();
    const auto found = counts.find(itemId);
    return found != counts.end() && found->second;
}

// try_emplace() adds only what is missing, so asking again does not wipe a known count.
void OutsideCounts::expect(const std::vector<u32>& asked) {
    for (const u32 itemId : asked)
        if (keeps(itemId)) countsOfPlayer().try_emplace(itemId);
}

std::vector<u32> OutsideCounts::expectedIds() {
    const auto ids = std::views::keys(countsOfPlayer());
    return {ids.begin(), ids.end()};
}

bool OutsideCounts::store(const std::vector<u32>& asked, const std::vector<item_unit_t>& answer) {
    for (const u32 itemId : asked) {
        if (!keeps(itemId)) continue;
        const auto told = std::ranges::find(answer, itemId, &item_unit_t::item_id);
        countsOfPlayer()[itemId] = told == answer.end() ? 0 : told->count;
    }
    // An empty list gives false as well.
    return std::ranges::any_of(asked, keeps);
}
