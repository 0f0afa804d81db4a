// The levels to which a flying sword is strengthened, and what each consumes.
#pragma once

#include "ResourcesManager/ItemLists.h"

struct FlySwordStrong_t {
    CONF_FIELDS((u32, lv, required), (Str<63>, name, required), (u32, effect))

    std::vector<ItemUnit_t> items;
};

class FlySwordConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const FlySwordStrong_t* getFlySwordStrongInfo(u32 level) const;
    u32 getStrongListCount() const;

private:
    RecordMap<u32, FlySwordStrong_t> levels;
};
