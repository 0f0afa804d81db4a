// The wanted tasks: bounties that are drawn for the player.
#pragma once

#include "Utility/ConfReader.h"

// One bounty as the table describes it; a record must have at least its ID and desc.
struct AwardTaskConfig_t {
    CONF_FIELDS((i32, ID, required),
                (Str<31>, name),
                (i32, needLevel),
                (i32, finishType),
                (i32, needID),
                (i32, needCount),
                (i32, swapID),
                (Str<127>, desc, required))
};

class AwardTaskConfig {
public:
    using Tasks = RecordMap<u32, AwardTaskConfig_t, OnRepeat::fail>;
    // The highest ID that loads, itself included: a task numbered 1201 makes loadFromFile() fail.
    static constexpr u32 maxId = 1200;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    // Null for an unknown id. The pointer must not be used after unload().
    const AwardTaskConfig_t* getAwardTaskConfig(u32 id) const;
    const Tasks& getTaskMap() const { return tasks; }

private:
    Tasks tasks;
};
