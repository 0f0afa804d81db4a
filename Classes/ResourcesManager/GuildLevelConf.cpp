/*
 * Keeps the guild levels in file order with a running total of exp, and finds a level's row by
 * number or a guild's level by its tribute. The search by tribute is binary, so it relies on
 * totals that never fall from row to row.
 */
#include "ResourcesManager/GuildLevelConf.h"

#include "ResourcesManager/GuildTables.h"
#include "Utility/Saturating.h"

bool GuildLevelConf::loadFromFile(const std::string& path, bool scrambled) {
    unload();
    return loadTable(path, scrambled, guildTableMessages, [&](ConfReader root) {
        root.readList("LEVEL", rows);
        i32 total = 0;
        for (std::size_t place = 0; place < rows.size(); ++place) {
            // The sum is formed in double, so it cannot overflow i32 before it is narrowed.
            total = truncated<i32>(double(total) + rows[place].exp);
            rows[place].totalExp = total;
            placeByLevel.add(rows[place].level, place);
        }
        return true;
    });
}

void GuildLevelConf::unload() { *this = {}; }

const GuildLevelConf_t* GuildLevelConf::getGuildLevelConfData(int level) const {
    const std::size_t* place = placeByLevel.find(level);
    return place ? &rows[*place] : nullptr;
}

int GuildLevelConf::GetGuildLevelFromTribute(i64 tribute) const {
    // Finds the first row whose total exceeds the tribute. With totals 100 and 300, a tribute of
    // 99 gives 1, 100 gives 2, and 300 is capped at 2; an empty table gives 0.
    const auto current = std::ranges::upper_bound(rows, tribute, {}, &GuildLevelConf_t::totalExp);
    return std::min(current - rows.begin() + 1, std::ssize(rows));
}
