/*
 * Reads the shop's ITEM elements into a map by ID, emptying it first so that a reload keeps
 * nothing of the old table.
 */
#include "ResourcesManager/GuildShopConf.h"

#include "ResourcesManager/GuildTables.h"

bool GuildShopConf::loadFromFile(const std::string& path, bool scrambled) {
    unload();
    return loadTable(path, scrambled, guildTableMessages, [&](ConfReader root) {
        return root.readMap("ITEM", goods, &GuildShopItem_t::ID);
    });
}

void GuildShopConf::unload() { *this = {}; }

const GuildShopItem_t* GuildShopConf::getGuildShopData(u32 id) const { return goods.find(id); }
