/*
 * Loads the points in order and gives each one the totals of all effects up to it, so that a
 * single lookup tells what a player at that point has gained. Each new row starts from the totals
 * of the row before, which is why ids must run from 1 without gaps. The first bad row ends the
 * load, and the log tells its number.
 */
#include "ResourcesManager/RoleNerveConfig.h"

#include "engine/log.h"

bool RoleNerveConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"RoleNerveConfig::loadFromFile xmlParseDoc nerve_config.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        const std::vector<ConfReader> elements = root.children("NERVE");
        rows.reserve(elements.size());
        for (ConfReader element : elements) {
            if (addRow(element)) continue;
            logLine("load nerve config err i=%u", u32(rows.size() + 1));
            return false;
        }
        return true;
    });
}

bool RoleNerveConfig::addRow(ConfReader element) {
    const u32 number = rows.size() + 1;
    if (number > maxRows) {
        logLine("too many rows %u", number);
        return false;
    }
    RoleNerveConf_t row;
    if (!element.read(row)) return false;
    if (u32(row.id) != number) {
        logLine("rows %u not equal nerve_id %u", number, row.id);
        return false;
    }
    // The cast turns a negative type into a huge one, so this one test guards both ends of totals.
    if (u32(row.effect_type) >= row.totals.size()) {
        logLine("nerve_config err nerve_id %u invalid effect_type %u", row.id, row.effect_type);
        return false;
    }
    // For the first point this asks for row 0, which is all zero. If two points add 10 and 5 to
    // the same effect, the second holds 15.
    row.totals = getRoleNerve(number - 1)->totals;
    row.totals[row.effect_type] += row.effect_value;
    rows.push_back(std::move(row));
    return true;
}

void RoleNerveConfig::unload() { *this = {}; }

const RoleNerveConf_t* RoleNerveConfig::getRoleNerve(u32 index) const {
    static const RoleNerveConf_t zero;
    // An index of 7000 becomes 6400, the last row of a full table.
    index = std::min(index, maxRows);
    return index >= 1 && index <= rows.size() ? &rows[index - 1] : &zero;
}
