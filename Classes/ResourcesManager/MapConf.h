// The world map as the mission panels show it: maps, their chapters, and the missions of each.
#pragma once

#include "Utility/ConfReader.h"

struct MissionInfo_t {
    CONF_FIELDS((i32, id), (i32, type)) // a type other than 0: it has a hard version
};

struct Chapter_t {
    CONF_FIELDS((i32, id), (i32, icon_id, 1), (Str<511>, chapter_name), (i32, posx), (i32, posy))

    RecordMap<i32, MissionInfo_t, OnRepeat::replace> missions;
};

struct MapConf_t {
    CONF_FIELDS((i32, id, required), (i32, need_lv), (Str<511>, name))

    RecordMap<i32, Chapter_t, OnRepeat::replace> chapters;
};

// Missions are grouped by id / 100, which is their type * 100 + a number.
enum class MissionType : u32 { main = 0, elite = 1, hard = 3, boss = 9 };

// The id of an elite or a hard mission is that of its normal one and this.
inline constexpr u32 eliteMissionOffset = 10000, hardMissionOffset = 30000;

class MapConf {
public:
    using Maps = RecordMap<i32, MapConf_t, OnRepeat::replace>;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const Maps& getMaps() const { return maps; }

    // The ids of a chapter's main or hard missions, ascending.
    std::vector<u32> getMissions(MissionType type, int mapId, int chapterId) const;

private:
    Maps maps;
};
