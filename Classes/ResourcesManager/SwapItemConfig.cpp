/*
 * Loads recipes, each with a list of what goes in and one of what comes out. The swapType decides
 * which of two output lists is filled, so a recipe's own attributes are read before its lists. A
 * list that cannot be read fails the whole load, but recipes stored before it stay.
 */
#include "ResourcesManager/SwapItemConfig.h"

namespace {

// A list that comes a second time replaces the first.
bool readList(ConfReader list, SwapItem_t& recipe) {
    const bool isOutput = list.is("ITEM_OUT");
    if (list.is("ITEM_IN")) {
        recipe.itemsIn.clear();
        return Conf::readItems(list, "ITEM", "ID", recipe.itemsIn);
    }
    // ITEM_OUT has the same name for both kinds, and only swapType tells whether its items carry a
    // range of draws.
    if (isOutput && recipe.swapType == SwapItem_t::fixedOutputs) {
        recipe.itemsOut.clear();
        return Conf::readItems(list, "ITEM", "ID", recipe.itemsOut);
    }
    if (isOutput && recipe.swapType == SwapItem_t::randomOutputs) {
        recipe.randItemsOut.clear();
        return list.readList("ITEM", recipe.randItemsOut);
    }
    // Other elements, and outputs under any other swapType, are passed over without an error.
    return true;
}

} // namespace

bool SwapItemConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"SwapItemConfig::loadFromFile xmlParseDoc swap.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("SWAP_ENTRY")) {
            SwapItem_t recipe;
            if (!element.read(recipe)) return false;
            for (ConfReader list : element.children())
                if (!readList(list, recipe)) return false;
            recipes.add(recipe.ID, std::move(recipe));
        }
        return true;
    });
}

void SwapItemConfig::unload() { *this = {}; }

const SwapItem_t* SwapItemConfig::getSwapItem(u32 id) const { return recipes.find(id); }
