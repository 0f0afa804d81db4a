// The steps of the tutorial. They also decide which functions of the game are open to a player: a function is
// open once one of its steps is, and always if it has none.
#pragma once

#include "Utility/ConfReader.h"

struct OperateConfig_t {
    CONF_FIELDS((i32, sub_step), (i32, count, 1), (i32, force), (i32, func_id), (Str<63>, describe))
};

struct TutorialConfig_t {
    CONF_FIELDS((i32, step),
                (i32, type),
                (i32, need_level), // the level that opens it; or, if 0,
                (i32, task_id),    // the main-line task that does
                (i32, ui_id),
                (i32, func_id),          // the function that it opens
                (i32, depend),           // it follows another step, and never counts as a function's opener
                (i32, trigger_when_got), // to have accepted the task is enough
                (i32, need_tip),
                (i32, no_radar),
                (IntList<100>, need_item_id),
                (i32, action),
                (i32, next_step),
                (Str<63>, play_describe),
                (Str<1023>, assistant_say),
                (Elements<OperateConfig_t>, operates, optional, "operate"))

    std::string opening() const; // what must happen before it is open, in words
};

class TutorialConfig {
public:
    enum OpenState : int { opened, needsTask, needsLevel };

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const RecordMap<u32, TutorialConfig_t>& getStepMap() const { return steps; }

    // Of several, the lowest step.
    const TutorialConfig_t* getTutorialConfWithTask(u32 taskId) const;
    const TutorialConfig_t* getTutorialConfWithLevel(u32 level) const;

    // A step, and the step that opens a function first. Both tell the level from which it can be open, and
    // whether that is the level of its task; without a step or its task the level is 1.
    const TutorialConfig_t*
    getTutorialConfByStep(u32 stepId, int* level = nullptr, bool* fromTask = nullptr) const;
    const TutorialConfig_t*
    getTutorialConfByFuncID(u32 funcId, int* level = nullptr, bool* fromTask = nullptr) const;

    const OperateConfig_t* getSubOperConf(u32 stepId, u32 subIndex) const; // counted from 1

    // lastMainTask is the last one finished; gotTask that of the main line which is accepted, or -1.
    static OpenState
    checkStepConfigOpened(const TutorialConfig_t& step, u32 lastMainTask, u32 heroLevel, i32 gotTask);
    OpenState checkStepOpened(u32 stepId, u32 lastMainTask, u32 heroLevel, i32 gotTask) const;
    OpenState checkFuncOpened(u32 funcId, u32 lastMainTask, u32 heroLevel, i32 gotTask) const;

private:
    using Index = std::multimap<u32, const TutorialConfig_t*>; // those of one key in the order of steps

    RecordMap<u32, TutorialConfig_t> steps;
    Index byTask, byLevel, byFunction;
};
