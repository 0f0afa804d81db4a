// The tasks that people in town give, on the main line and its branches, with what is said meanwhile.
#pragma once

#include "Utility/ConfReader.h"

struct RoleTalk_t {
    CONF_FIELDS((i32, talkRoleID), (Str<255>, msg))
};

struct TaskStage_t {
    CONF_FIELDS((i32, stageType),
                (i32, npcID),
                (i32, overIndex),
                (Elements<RoleTalk_t>, talks, optional, "Talk"))
};

struct TaskConfig_t : TaskStage_t {
    static constexpr i32 lastMainLineId = 699;

    // Some finishTypes. The needID of the first is a monster, that of the two passes a mission.
    static constexpr i32 killMonsters = 1, passMission = 2, talkToNpc = 4, passEliteMission = 13;

    static std::array<i32, 4> parseRewards(const char* text);

    CONF_FIELDS((i32, ID, required),
                (Str<31>, name, required),
                (Str<31>, desc),
                (i32, taskType, 1),
                (i32, preTaskID),
                (i32, afterTaskID),
                (i32, accpeptNPC),
                (i32, finishNPC),
                (i32, needLevel),
                (i32, maxLevel),
                (i32, finishType),
                (i32, needID),
                (i32, needCount),
                (i32, skillIndex),
                (i32, bossID),
                (Parsed<parseRewards>, swapID)) // recipes: one for all in slot 0, or one each in 1 to 3

    std::array<std::string, 3> npcTalk; // the file's 1 to 3 stand at 0 to 2
};

class TaskConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const TaskConfig_t* getTaskConfig(u32 id) const;
    const RecordMap<u32, TaskConfig_t>& getTaskMap() const { return tasks; }

private:
    RecordMap<u32, TaskConfig_t> tasks;
};
