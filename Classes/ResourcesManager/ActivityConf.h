// The activities of the hub: who may take part, when, and for which prizes.
#pragma once

#include "Utility/ConfReader.h"

// Two dates as 20240501, or two times of day as 183000.
struct StartEnd_t {
    i32 start = 0, end = 0;

    bool operator==(const StartEnd_t&) const = default;
};
using StartEndDate_t = StartEnd_t;
using StartEndTime_t = StartEnd_t;

struct ActivityConf_t {
    static std::vector<StartEnd_t> decodeWindows(const char* text);
    static std::vector<u32> decodePrizes(const char* text);

    CONF_FIELDS((u32, id, required),
                (i32, need_lv, 1),
                (i32, need_vip),
                (Parsed<decodeWindows>, start_end_date),
                (Parsed<decodeWindows>, start_end_time),
                (Str<31>, name, required),
                (Str<255>, des, required),
                (Parsed<decodePrizes>, prizes)) // recipes
};

class ActivityConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const ActivityConf_t* getActivityByID(u32 id) const;
    const RecordMap<u32, ActivityConf_t>& getActivityMap() const { return activities; }

private:
    RecordMap<u32, ActivityConf_t> activities;
};
