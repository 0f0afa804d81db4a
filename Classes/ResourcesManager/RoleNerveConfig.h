// The points of the meridians, in the order in which they are opened.
#pragma once

#include "Utility/ConfReader.h"

struct RoleNerveConf_t {
    CONF_FIELDS((i32, id, required),
                (Str<15>, name, required),
                (i32, need_air, required),
                (i32, rate, required),
                (i32, effect_type, required),
                (u32, effect_value, required),
                (i32, cooldown, required),
                (i32, need_level, required))

    std::array<u32, 11> totals{}; // by effect_type, of this point and all before it
};

class RoleNerveConfig {
public:
    static constexpr u32 maxRows = 6400;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    // Never null: row 0 and rows that the file lacks are all zero, and any above maxRows is that one.
    const RoleNerveConf_t* getRoleNerve(u32 index) const;

private:
    bool addRow(ConfReader element);

    std::vector<RoleNerveConf_t> rows; // from row 1
};
