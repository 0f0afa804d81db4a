/*
 * Loads the skills with their levels, and sorts them by type of role as it goes. The skills own
 * the data, while the lists by role only point into them, so the two have to be filled and emptied
 * together. Whether a skill can be unlocked depends on the player's progress, which the caller
 * supplies as a function.
 */
#include "ResourcesManager/SkillConf.h"

#include "engine/log.h"

namespace {

constexpr u32 levelToUnlockNext = 10;

bool readLevels(ConfReader element, SkillConf_t& skill) {
    const std::vector<ConfReader> rows = element.children("LEVEL");
    skill.levels.reserve(std::min<std::size_t>(rows.size(), SkillConf::maxLevel));
    for (ConfReader row : rows) {
        u32 level = 0;
        if (!row.require<u32>("skillLevel", level)) return false;
        // Levels must come as 1, 2, 3 and so on, because getSkillLevel finds one by its place in
        // the vector.
        if (level != skill.levelCount + 1u) {
            logLine("SKILL level ERR: ID=%d i=%u level=%u max_level=%u",
                    skill.ID,
                    skill.levelCount,
                    level,
                    SkillConf::maxLevel);
            return false;
        }
        // Level 111 after 110 passes the test of order, then ends the reading without failing the
        // load.
        if (level > SkillConf::maxLevel) break;

        skill.levelCount = level;
        if (!row.read(skill.levels.emplace_back())) return false;
        row.read(skill.levels.back().base); // without a description it has no effects, but it stays
    }
    return true;
}

} // namespace

bool SkillConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"SkillConf::loadFromFile xmlParseFile skill_config.xml failded",
                                     "SkillConf::loadFromFile xmlDocGetRootElement skill_config.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("SKILL")) {
            SkillConf_t skill;
            element.read<SkillBaseConf_t>(skill); // one without a name is kept
            element.read(skill);
            if (!readLevels(element, skill)) return false;

            const u32 id = skill.ID;
            // The thousands of the ID name the role: 2015 belongs to type 2.
            const u32 roleType = skill.roleType = id / 1000;
            // The first skill with an ID wins. Going on would also put it in its role's list
            // twice.
            if (skills.find(id)) continue;
            skills.add(id, std::move(skill));
            // The list needs the address of the stored record, since the local one ends with this
            // turn. Records must therefore stay in place while others are added.
            if (roleType >= 1 && roleType <= byRoleType.size())
                byRoleType[roleType - 1].push_back(skills.find(id));
        }
        return true;
    });
}

void SkillConf::unload() { *this = {}; }

const SkillConf_t* SkillConf::getSkill(u32 id) const { return skills.find(id); }

const SkillLevel_t* SkillConf::getSkillLevel(u32 id, u32 level) const {
    static const SkillLevel_t unreached;
    const SkillConf_t* skill = skills.find(id);
    // For a skill with 30 levels, 31 gives the blank level, while 0 and 111 give null.
    if (!skill || level < 1 || level > maxLevel) return nullptr;
    return level <= skill->levels.size() ? &skill->levels[level - 1] : &unreached;
}

const std::vector<const SkillConf_t*>& SkillConf::getHeroSkillVec(u32 roleType) const {
    static const std::vector<const SkillConf_t*> none;
    return roleType >= 1 && roleType <= byRoleType.size() ? byRoleType[roleType - 1] : none;
}

bool SkillConf::isEnableUnlockSkill(u32 id, const LearnedLevel& learned) const {
    const SkillConf_t* skill = skills.find(id);
    // A 0 means that nothing is asked for in that place, so a skill with two zeros is open from
    // the start. An unknown ID is never open.
    return skill && std::ranges::all_of(skill->preSkill, [&](u32 first) {
               return first == 0 || learned(first) >= levelToUnlockNext;
           });
}
