// The titles that are won with prestige and a fight.
#pragma once

#include "Utility/ConfReader.h"

// One CHALLENGE_CONF element. Every field is required, so one that is missing fails the load.
struct PrestigeChallengeConf_t {
    CONF_FIELDS((i32, id, required),
                (Str<15>, titleName, required),
                (i32, needPrestige, required),
                (i32, needLevel, required),
                (i32, needYxb, required),
                (i32, giftID, required),
                (i32, missionID, required))
};

class PrestigeChallengeConfig {
public:
    static constexpr u32 maxEntries = 50;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    u32 getPrestigeChallengeCount() const;
    // Null for 0 and for numbers above the count.
    const PrestigeChallengeConf_t* getPrestigeChallenge(u32 number) const; // counted from 1
    const PrestigeChallengeConf_t* getPrestigeChallengeByMissionID(u32 missionId) const;

private:
    // The keys run from 1 to the count without gaps, so callers can walk them by number.
    RecordMap<u32, PrestigeChallengeConf_t> entries;
    // From missionID to a key of entries. Both are filled and emptied together.
    RecordMap<u32, u32> numberByMission;
};
