// Arrows, darts and balls of energy: what they do and how they fly.
#pragma once

#include "Utility/ConfReader.h"

struct ThrowAttackConfig_t {
    // The throwType, and what its motion holds.
    enum : i32 {
        speed = 1, // speed x and y, acceleration x and y
        bezier,    // speed, height
        follow,    // x, y
        trace,     // x, y
    };

    CONF_FIELDS((u16, ID, required),
                (u16, resID, required),
                (i32, throwType, required),
                (u16, fixDirection),
                (u16, fixPoi),
                (i32, attackType, required),
                (f32, attackValue, required),
                (u16, judgeCollide),
                (f32, attackInterval, 0.5f),
                (Point, throwStart, optional, "throwStartX"))

    std::array<f32, 4> motion{};
};

class ThrowAttackConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const ThrowAttackConfig_t* getThrowAttackFromID(u16 id) const;

private:
    RecordMap<u16, ThrowAttackConfig_t> attacks;
};
