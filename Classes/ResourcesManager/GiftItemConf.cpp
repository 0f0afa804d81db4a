/*
 * Loads reward packages from XML into a map by id and draws random rewards from them. Loading
 * turns the number list of a group into items through parseItems. Drawing shuffles a copy of those
 * items and keeps the first select_num, group after group, so the stored table stays unchanged.
 */
#include "ResourcesManager/GiftItemConf.h"

std::vector<itemDrop_t> GiftGroup_t::parseItems(const char* text) {
    const std::vector<i32> numbers = Conf::parseIntList(text, 100);
    std::vector<itemDrop_t> items;
    // An incomplete group at the end is dropped: seven numbers give two items.
    for (std::size_t i = 0; i + 3 <= numbers.size(); i += 3)
        items.push_back({static_cast<u32>(numbers[i]), numbers[i + 1], static_cast<f32>(numbers[i + 2])});
    return items;
}

bool GiftItemConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "GiftItemConf::loadFromFile xmlParseDoc gift_items.xml failded",
        "GiftItemConf::loadFromFile xmlDocGetRootElement gift_items.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("GIFT")) {
            MissionGift_t gift;
            if (!element.read(gift)) return false;
            const std::vector<ConfReader> groups = element.children("ITEMS");
            for (std::size_t i = 0; i < groups.size() && i < gift.groups.size(); ++i)
                if (!groups[i].read(gift.groups[i])) return false;
            gifts.add(gift.ID, std::move(gift));
        }
        return true;
    });
}

void GiftItemConf::unload() { *this = {}; }

const MissionGift_t* GiftItemConf::getMissionGift(u32 id) const { return gifts.find(id); }

std::vector<itemDrop_t> GiftItemConf::getBattleGift(u32 id, const std::function<i32()>& draw) const {
    const MissionGift_t* gift = gifts.find(id);
    if (!gift) return {};

    std::vector<itemDrop_t> reward;
    for (const GiftGroup_t& group : gift->groups) {
        std::vector<itemDrop_t> items = group.items;
        // Fisher-Yates shuffle, with one draw for each item but the first. The cast to u32 keeps a
        // negative draw from giving a negative index.
        for (std::size_t i = 1; i < items.size(); ++i) std::swap(items[i], items[u32(draw()) % (i + 1)]);
        // A negative select_num takes nothing, and one above the group's size takes the whole
        // group.
        reward.insert(
            reward.end(), items.begin(), items.begin() + std::clamp<i32>(group.select_num, 0, items.size()));
    }
    return reward;
}
