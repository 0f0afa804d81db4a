// A bulletin board of events that ships with the game. The one that players see is filled by the server.
#pragma once

#include "ResourcesManager/ItemLists.h"

#include <ctime>

// A line of rewards.
struct ActNode_t {
    static std::vector<ItemUnit_t> parseItems(const char* text);

    CONF_FIELDS((i32, index),
                (i32, value),
                (i32, from),
                (i32, to),
                (u8[3], color),
                (Parsed<parseItems>, items, optional, "content"))
};

// What a zone may decide otherwise.
struct ActSchedule_t {
    static std::tm parseDate(const char* text);

    CONF_FIELDS((i32, state),
                (Parsed<parseDate>, startDate, optional, "start_time"),
                (Parsed<parseDate>, endDate, optional, "end_time"))
};

struct Act_t : ActSchedule_t {
    CONF_FIELDS((u32, ID),
                (Str<1023>, name),
                (i32, model),
                (i32, day_type),
                (i32, type),
                (i32, jump_to),
                (Str<1023>, jump_desc),
                (Str<1023>, content),
                (Str<1023>, node_desc))

    std::vector<ActNode_t> nodes;
};

class BulletinBoardConf {
public:
    using Acts = RecordMap<u32, Act_t, OnRepeat::replace>;
    static constexpr u32 zoneId = 1;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const Act_t* getBulletinAct(u32 id) const;
    const Acts& getBulletinMap() const { return acts; }
    const std::vector<u32>& getActIds() const { return actIds; } // as in the file

private:
    Acts acts;
    std::vector<u32> actIds;
};
