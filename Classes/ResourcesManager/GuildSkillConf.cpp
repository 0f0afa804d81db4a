/*
 * Keeps the guild skills in file order, with an index from ID to place and a count of level 1
 * skills for each page. Both are derived from the finished list after loadTable returns, whether
 * or not it succeeded.
 */
#include "ResourcesManager/GuildSkillConf.h"

#include "ResourcesManager/GuildTables.h"

bool GuildSkillConf::loadFromFile(const std::string& path, bool scrambled) {
    unload();
    const bool loaded = loadTable(
        path, scrambled, guildTableMessages, [&](ConfReader root) { return root.readList("SKILL", skills); });
    for (std::size_t place = 0; place < skills.size(); ++place) placeById.add(skills[place].ID, place);
    calculateAllSkillCount();
    return loaded;
}

void GuildSkillConf::calculateAllSkillCount() {
    for (const GuildSkill_t& skill : skills) {
        if (skill.guild_level != 1 || skill.page < 1) continue;
        // Pages may come in any order: if page 3 is first, the vector grows to three counts, and
        // pages 1 and 2 start at 0.
        if (std::ssize(pageCounts) < skill.page) pageCounts.resize(skill.page);
        ++pageCounts[skill.page - 1];
    }
}

void GuildSkillConf::unload() { *this = {}; }

const GuildSkill_t* GuildSkillConf::getGuildSkillData(u32 id) const {
    const std::size_t* place = placeById.find(id);
    return place ? &skills[*place] : nullptr;
}
