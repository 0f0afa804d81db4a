// The towns, the people who stand in them, and how those look.
#pragma once

#include "Utility/ConfReader.h"

struct CmtBossMission {
    i32 missionId = 0;
    i32 value = 0;

    bool operator==(const CmtBossMission&) const = default;
};

// The recipes for the three thresholds of stars in a town's missions.
struct CmtStarRewards {
    // Read from the child element STARS_REWARD_SWAP_ID and not from the town's own attributes,
    // hence a struct with its own field list. Index 0 to 2 picks the threshold.
    CONF_FIELDS((i32[3], normalRewards, optional, "NORMAL_REWARDS"),
                (i32[3], hardRewards, optional, "HARD_REWARDS"))
};

struct CommunitymapConf_t : CmtStarRewards {
    CONF_FIELDS((i32, ID, required),
                (i32, needLevel, required),
                (Str<63>, name, required),
                (Str<63>, music),
                (Str<63>, effect))

    std::vector<std::string> landPictures, nearPictures;
    std::vector<std::string> plists;
    // Keys for getNpcConf; the people themselves live in one table that the towns share.
    std::vector<i32> npcIds;
    std::vector<i32> missionIds;
    std::vector<CmtBossMission> bossMissions;
};

// ResourceID is the key for getNpcResourceConf, so several people can share a look. Loading does
// not check it, so a caller must expect null for the look.
struct CommunityNPC_t {
    CONF_FIELDS((i32, npcID, required),
                (i32, ResourceID, required), // its look
                (Str<127>, name, required),
                (Str<255>, say, required),
                (Str<127>, music),
                (i32, secretShop),
                (i32, shop),
                (Point, pos))
};

// A faulty person merely ends a town's list, but a faulty look stops the whole load.
struct CmtNPCResource_t {
    CONF_FIELDS((i32, ResourceID, required),
                (Str<31>, plistFile, required),
                (Str<31>, resFile, required),
                (Str<31>, roleFile, required),
                (Str<31>, headImage, required),
                (Str<31>, bustImage, required),
                (i16, frameStart, required),
                (i16, frameCount, required),
                (Size, contentSize),
                (Point, offPos))
};

class CommunitymapConf {
public:
    using Towns = RecordMap<u32, CommunitymapConf_t, OnRepeat::fail>;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const CommunitymapConf_t* getCmdMapConf(u32 id) const;
    const CommunityNPC_t* getNpcConf(u32 id) const;
    const CmtNPCResource_t* getNpcResourceConf(u32 id) const;
    const Towns& getTownMap() const { return towns; }

    std::vector<const CommunitymapConf_t*> getCmdMapConfByLevel(u32 level) const; // those open, by id

private:
    // False stops the load and leaves in place what was read before it, including people of the
    // refused town.
    bool addTown(ConfReader element);
    void loadNPC(ConfReader element, std::vector<i32>& ids);

    Towns towns;
    RecordMap<u32, CommunityNPC_t> npcs;
    RecordMap<u32, CmtNPCResource_t> looks;
};
