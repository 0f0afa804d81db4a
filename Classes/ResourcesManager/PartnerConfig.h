// The partners that follower cards stand for: look, behaviour, attributes and how those grow.
#pragma once

#include "Utility/ConfReader.h"

// One PARTNER element. Nearly all fields are required, so a table that lacks one is not read as a
// whole; only ARENAID, which falls back to 7, and item_id may be missing. The seven attributes
// from life to toughness each have a factor of the same name ending in _fac, so a new attribute
// needs both.
struct PartnerConf_t {
    CONF_FIELDS((i32, ID, required),
                (i32, resourceID, required),
                (i32, aiID, required),
                (i32, ARENAID, 7),
                (i32[4], item_id), // its cards
                (Str<31>, name, required),
                (u32, life, required),
                (u32, inAtt, required),
                (u32, outAtt, required),
                (u32, inDef, required),
                (u32, outDef, required),
                (u32, crit, required),
                (u32, toughness, required),
                (i32, level, required),
                (f32, life_fac, required),
                (f32, inAtt_fac, required),
                (f32, outAtt_fac, required),
                (f32, inDef_fac, required),
                (f32, outDef_fac, required),
                (f32, crit_fac, required),
                (f32, toughness_fac, required),
                (i32, skillID, required))
};

class PartnerConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    // Points into the table, so it is invalid after unload().
    const PartnerConf_t* getPartnerConf(u32 id) const;
    // The live table, not a copy.
    const RecordMap<u32, PartnerConf_t>& getPartnerMap() const { return partners; }

private:
    RecordMap<u32, PartnerConf_t> partners;
};
