// The levels of followers. A quality's top level is the first for which it needs no more experience.
#pragma once

#include "Utility/ConfReader.h"

struct FollowerConf_t {
    static constexpr int firstQuality = 2, qualityCount = 8;

    CONF_FIELDS((u32, LV, required),
                (u32, life),
                (u32, outAttack),
                (u32, outDef),
                (u32, inAttack),
                (u32, inDef),
                (u32, crit),
                (u32, toughness))

    // By quality - firstQuality: what this level takes, and that with all before it.
    std::array<u32, qualityCount> exp{}, totalExp{};
};

class FollowerConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const FollowerConf_t* getFollowerConf(u32 level) const;
    const RecordMap<u32, FollowerConf_t>& getFollowerMap() const { return levels; }

    // All answer 0 for a quality outside 2 to 9.
    u32 getFollowerMaxLv(int quality) const;
    u32 getFollowerMaxExp(int quality) const;
    u32 getLevelByExp(u32 exp, int quality) const;
    u32 getExpAtEndOf(u32 level, int quality) const;       // the most that still makes this level
    u32 getFollowerExpPrecent(u32 exp, int quality) const; // the way through the level, 0 to 100

private:
    struct Curve {
        u32 topLevel = 0, topExp = 0;
        std::map<u64, u32> levelBelow; // by the experience with which the level ends
    };

    bool addLevel(ConfReader element, std::array<u32, FollowerConf_t::qualityCount>& sums);
    void indexLevels();
    const Curve& curveOf(int quality) const;

    RecordMap<u32, FollowerConf_t> levels;
    std::array<Curve, FollowerConf_t::qualityCount> curves;
};
