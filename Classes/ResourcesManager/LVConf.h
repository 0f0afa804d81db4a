// Which level a role has reached with the experience that it has gathered in all.
#pragma once

#include "Utility/ConfReader.h"

class LVConf {
public:
    static constexpr u32 maxLevels = 300;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    u32 getLevelFromExp(u64 exp) const;
    u32 getLVLimit() const;
    u64 getExpLimit() const;
    u64 getLVExp(int level) const;    // with which a level begins
    f32 getExpPercent(u64 exp) const; // the way through the level, 0 to 1; at the top level 0

private:
    std::vector<u64> totals{0}; // by level: the experience with which it ends
};
