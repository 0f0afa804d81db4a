// The pages of the guide, and the daily doings that earn activity points.
#pragma once

#include "Utility/ConfReader.h"

struct HelpItem_t {
    CONF_FIELDS((Str<31>, name, required),
                (Str<63>, desc, required),
                (i32, type),
                (i32, star, required),
                (i32, id, required),
                (i32, functionID))
};

struct HelpConf_t {
    CONF_FIELDS((i32, ID, required),
                (Str<15>, name, required),
                (Str<31>, desc, required),
                (Elements<HelpItem_t>, items, optional, "HELP"))
};

struct DegreeItem_t {
    CONF_FIELDS((Str<31>, name, required),
                (i32, type),
                (i32, id, required),         // its place among the player's counters
                (i32, points, required),     // how many times it counts
                (i32, max_points, required), // what it scores
                (i32, functionID))
};

class HelpConf {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const HelpConf_t* getHelpItemVec(u32 pageId) const;
    const RecordMap<u32, HelpConf_t>& getPageMap() const { return pages; }

    const DegreeItem_t* getDegreeItem(u32 id) const;
    const std::vector<DegreeItem_t>& getDegreeItems() const { return degreeItems; } // as in the file

private:
    RecordMap<u32, HelpConf_t> pages;
    std::vector<DegreeItem_t> degreeItems;
    RecordMap<u32, DegreeItem_t> degreeById;
};
