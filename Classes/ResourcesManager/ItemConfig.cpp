/*
 * Loads the item table and answers lookups by id, by starter equipment and by neighbouring gem
 * level. readItem reads the common fields first, because the id among them decides the class and
 * so which further fields are read. Then add stores the record and enters it in the index for its
 * class. The indexes hold ids or pointers into items, so they must be filled and cleared together
 * with it.
 */
#include "ResourcesManager/ItemConfig.h"

#include "engine/log.h"

#include <cmath>

namespace {

constexpr int maxKindId = 19;
constexpr int topGemLevel = 15;
constexpr int anyProfession = 0;

bool addsAttribute(const item& gem) { return gem.item_type >= 101 && gem.item_type <= 110; }

template <class... Fields> bool readAll(ConfReader element, item& record) {
    // The fold stops at the first part that fails, so the parts after it are not read.
    return (element.read<Fields>(record) && ...);
}

bool readItem(ConfReader element, item& record) {
    using namespace ItemFields;
    if (!element.read<Common>(record)) return false;

    switch (record.itemClass()) {
    case ItemClass::consumable:
        return readAll<Effect, Consumable>(element, record);
    case ItemClass::gem:
        readAll<Effect, Gem>(element, record);
        // A gem that adds an attribute needs a nonzero first position; without one, the whole load
        // fails. Other gems pass without it.
        if (!addsAttribute(record) || record.Position[0] != 0) return true;
        logLine("gem position err item_id = %u gem_pos = %u", record.item_id, record.Position[0]);
        return false;
    case ItemClass::material:
    case ItemClass::otherMaterial:
        return readAll<Effect>(element, record);
    case ItemClass::equipment:
        // Common reads item_type as optional. Equipment must have it, since it is the slot under
        // which add files starter pieces.
        return element.require<i32>("item_type", record.item_type) &&
               readAll<Effect, BaseAttributes, Equipment>(element, record);
    case ItemClass::card:
        return readAll<Effect, Card>(element, record);
    case ItemClass::book:
        return readAll<Book>(element, record);
    case ItemClass::starStone:
        readAll<Effect, BaseAttributes, StarStone>(element, record);
        for (f32* value : {&record.base_outatt,
                           &record.base_inatt,
                           &record.base_outdef,
                           &record.base_indef,
                           &record.base_crit,
                           &record.base_defcrit})
            *value = std::trunc(*value);
        return true;
    default:
        return true;
    }
}

} // namespace

std::vector<u32> ItemFields::parseMissions(const char* text) {
    std::vector<u32> missions;
    // Zeros stand for no mission and are dropped.
    for (i32 id : Conf::parseIntList(text, 100))
        if (id != 0) missions.push_back(id);
    return missions;
}

bool ItemConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"ItemConfig::loadFromFile xmlParseDoc item.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader kind : root.children("ITEMS_KIND")) {
            if (kind.get<i32>("ID") > maxKindId) return false;
            for (ConfReader element : kind.children("ITEM")) {
                item record;
                if (!readItem(element, record)) return false;
                add(std::move(record));
            }
        }
        return true;
    });
}

void ItemConfig::add(item record) {
    const u32 id = record.item_id;
    // The first record with an id wins. A repeat must return here, before it can touch the
    // indexes.
    if (items.find(id)) return;
    items.add(id, std::move(record));

    // The parameter has been moved from, so the indexes work from the stored record. The book
    // index keeps its address, which must stay valid while further items are added.
    const item& added = *items.find(id);
    switch (added.itemClass()) {
    case ItemClass::gem:
        gemByTypeAndLevel.add({added.item_type, added.level}, id);
        break;
    case ItemClass::equipment:
        if (added.level == 1) {
            u32& lowest =
                starterByProfessionAndType.try_emplace({added.profession, added.item_type}, id).first->second;
            // Keeps the lowest id for a profession and slot, so the order in the file doesn't
            // matter.
            lowest = std::min(lowest, id);
        }
        break;
    // The fragment must already be stored to get its card_id. If several cards name the same
    // fragment, the last one stays.
    case ItemClass::card:
        // Without a fragment its chip_id is 0, which is silver.
        if (item* fragment = items.edit(added.chip_id); fragment && added.chip_id != 0)
            fragment->card_id = id;
        break;
    case ItemClass::book:
        books.emplace(id, &added);
        break;
    default:
        break;
    }
}

void ItemConfig::unload() { *this = {}; }

const item* ItemConfig::getItem(u32 id) const { return items.find(id); }

const item* ItemConfig::getEquipmentWithProfessionAndType(u8 profession, u8 type) const {
    const item* first = nullptr;
    // Compares the profession's own starter with the one for any profession, and the lower id
    // wins: 40005 for any beats 40021 for profession 2.
    for (int wearer : {int(profession), anyProfession}) {
        const auto found = starterByProfessionAndType.find({wearer, type});
        if (found != starterByProfessionAndType.end() && (!first || found->second < first->item_id))
            first = getItem(found->second);
    }
    return first;
}

const item* ItemConfig::getNextLvGem(u32 gemId) const {
    const item* gem = getItem(gemId);
    // Level 15 is the top and has no next gem; level 14 still leads to 15.
    return gem && gem->level >= 0 && gem->level < topGemLevel ? gemBeside(*gem, +1) : nullptr;
}

const item* ItemConfig::getPreLvGem(u32 gemId) const {
    const item* gem = getItem(gemId);
    return gem && gem->level > 1 ? gemBeside(*gem, -1) : nullptr;
}

// Several chains may add the same attribute, so the neighbouring id goes before the first in the file.
const item* ItemConfig::gemBeside(const item& gem, int step) const {
    const i32 level = gem.level + step;
    // For a gem 20105 of type 103 and level 5, a step of +1 tries 20106 first. Unless that is a
    // gem of type 103 and level 6, the index supplies the gem filed under that type and level, or
    // null if there is none.
    const item* neighbour = getItem(gem.item_id + step);
    if (neighbour && neighbour->itemClass() == ItemClass::gem && addsAttribute(*neighbour) &&
        neighbour->level == level && neighbour->item_type == gem.item_type)
        return neighbour;

    const u32* id = gemByTypeAndLevel.find({gem.item_type, level});
    return id ? getItem(*id) : nullptr;
}
