// What opens a step of the tutorial, and from which level that can be: its own, or that of the task that it
// belongs to.
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Utility/LocalLanguage.h"

namespace {

// A step, and from which level it can be open.
struct Gate {
    // These defaults are the answer when no step is found: null, level 1, not from a task.
    const TutorialConfig_t* step = nullptr;
    int level = 1;
    bool fromTask = false;

    static Gate ofLevel(const TutorialConfig_t* step) { return {step, step->need_level, false}; }

    static Gate ofTask(const TutorialConfig_t* step) {
        const TaskConfig_t* task = GameData::getTaskConf(step->task_id);
        // A task missing from the table sets no bar, so level 1 stands.
        return {step, task ? task->needLevel : 1, true};
    }

    // Either pointer may be null when the caller doesn't need that value.
    const TutorialConfig_t* tell(int* outLevel, bool* outFromTask) const {
        if (outLevel) *outLevel = level;
        if (outFromTask) *outFromTask = fromTask;
        return step;
    }
};

} // namespace

std::string TutorialConfig_t::opening() const {
    using LocalLanguage::formatLocalString;
    // The step's own level goes before its task. If no task is found, here or as the predecessor
    // below, the text names the level, at least 1.
    const TaskConfig_t* task = need_level == 0 ? GameData::getTaskConf(task_id) : nullptr;
    if (task && trigger_when_got != 0) task = GameData::getTaskConf(task->preTaskID); // then it is on offer
    return task ? formatLocalString("str_task_open", task->name)
                : formatLocalString("str_level_open", std::max(need_level, 1));
}

const TutorialConfig_t* TutorialConfig::getTutorialConfByStep(u32 stepId, int* level, bool* fromTask) const {
    Gate gate;
    if (const TutorialConfig_t* step = steps.find(stepId))
        gate = step->need_level != 0 ? Gate::ofLevel(step) : Gate::ofTask(step);
    return gate.tell(level, fromTask);
}

// Several steps can open one function. The best of those with a task and of those with a level are
// found first, then compared. Unlike getTutorialConfByStep(), a step that has both counts by its
// task.
const TutorialConfig_t*
TutorialConfig::getTutorialConfByFuncID(u32 funcId, int* level, bool* fromTask) const {
    const TutorialConfig_t *earliestTask = nullptr, *lowestLevel = nullptr;
    const auto [first, last] = byFunction.equal_range(funcId);
    for (const auto& [id, step] : std::ranges::subrange(first, last)) {
        // Steps that depend on another are no way in.
        if (step->depend != 0) continue;
        if (step->task_id != 0) {
            // The lowest task id counts as the earliest; compared unsigned, a negative id would
            // come last.
            if (!earliestTask || u32(step->task_id) < u32(earliestTask->task_id)) earliestTask = step;
        } else if (step->need_level != 0) {
            if (!lowestLevel || step->need_level < lowestLevel->need_level) lowestLevel = step;
        }
    }

    Gate gate;
    if (earliestTask) gate = Gate::ofTask(earliestTask);
    // The level must be strictly lower to win: against a task from level 12, a step at 10 wins and
    // one at 12 does not.
    if (lowestLevel && (!earliestTask || lowestLevel->need_level < gate.level))
        gate = Gate::ofLevel(lowestLevel);
    return gate.tell(level, fromTask);
}
