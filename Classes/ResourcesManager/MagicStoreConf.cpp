/*
 * Loads the store's goods grouped by level and draws a random shelf of up to six for one level.
 * The shelf holds copies, so it stays valid after unload.
 */
#include "ResourcesManager/MagicStoreConf.h"

#include "engine/random.h"

bool MagicStoreConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"MagicStoreConf::loadFromFile xmlParseDoc magic_store.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        const std::vector<ConfReader> elements = root.children("ITEM");
        // Elements past the first 500 are neither read nor checked.
        for (std::size_t i = 0; i < elements.size() && i < maxGoods; ++i) {
            storeItemInfo_t good;
            if (!elements[i].read(good)) return false;
            byLevel[good.level].push_back(good);
        }
        return true;
    });
}

void MagicStoreConf::unload() { *this = {}; }

std::vector<storeItemInfo_t> MagicStoreConf::getRandStoreArray(int level) const {
    const auto found = byLevel.find(level);
    if (found == byLevel.end()) return {};
    const std::vector<storeItemInfo_t>& goods = found->second;

    std::vector<storeItemInfo_t> shelf;
    // A level with four goods gets at most four slots. Goods that share an ID can fill one slot
    // between them, so the shelf may end up shorter still.
    for (std::size_t slot = 0; slot < std::min(goods.size(), shelfSize); ++slot) {
        const std::size_t drawn = Random::below(goods.size());
        // Starts at the drawn good and walks on, wrapping around, to the first ID not yet on the
        // shelf. With four goods, a draw of 3 that is already taken tries 0 next. This needs no
        // second draw and ends after one round at the latest.
        for (std::size_t step = 0; step < goods.size(); ++step) {
            const storeItemInfo_t& good = goods[(drawn + step) % goods.size()];
            if (std::ranges::count(shelf, good.ID, &storeItemInfo_t::ID) != 0) continue;
            shelf.push_back(good);
            break;
        }
    }
    return shelf;
}
