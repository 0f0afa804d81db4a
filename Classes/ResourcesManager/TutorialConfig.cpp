#include "ResourcesManager/TutorialConfig.h"

#include "ResourcesManager/GameData.h"

#include <ranges>

namespace {

// A step, and from which level it can be open.
struct Gate {
    const TutorialConfig_t* step = nullptr;
    int level = 1;
    bool fromTask = false;

    static Gate ofLevel(const TutorialConfig_t* step) { return {step, step->need_level, false}; }

    static Gate ofTask(const TutorialConfig_t* step) {
        const TaskConfig_t* task = GameData::getTaskConf(step->task_id);
        return {step, task ? task->needLevel : 1, true};
    }

    const TutorialConfig_t* tell(int* outLevel, bool* outFromTask) const {
        if (outLevel) *outLevel = level;
        if (outFromTask) *outFromTask = fromTask;
        return step;
    }
};

auto stepsUnder(const auto& index, u32 key) {
    const auto [first, last] = index.equal_range(key);
    return std::ranges::subrange(first, last) | std::views::values;
}

const TutorialConfig_t* firstUnder(const auto& index, u32 key) {
    auto steps = stepsUnder(index, key);
    return steps.empty() ? nullptr : steps.front();
}

} // namespace

bool TutorialConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"TutorialConfig::loadFromFile xmlParseDoc tutorial.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        root.readMap("tutorial", steps, &TutorialConfig_t::step);
        for (const auto& [id, step] : steps) {
            byTask.emplace(step.task_id, &step);
            byLevel.emplace(step.need_level, &step);
            byFunction.emplace(step.func_id, &step);
        }
        return true;
    });
}

void TutorialConfig::unload() { *this = {}; }

const TutorialConfig_t* TutorialConfig::getTutorialConfWithTask(u32 taskId) const {
    return firstUnder(byTask, taskId);
}

const TutorialConfig_t* TutorialConfig::getTutorialConfWithLevel(u32 level) const {
    return firstUnder(byLevel, level);
}

const TutorialConfig_t* TutorialConfig::getTutorialConfByStep(u32 stepId, int* level, bool* fromTask) const {
    Gate gate;
    if (const TutorialConfig_t* step = steps.find(stepId))
        gate = step->need_level != 0 ? Gate::ofLevel(step) : Gate::ofTask(step);
    return gate.tell(level, fromTask);
}

const TutorialConfig_t*
TutorialConfig::getTutorialConfByFuncID(u32 funcId, int* level, bool* fromTask) const {
    const TutorialConfig_t *earliestTask = nullptr, *lowestLevel = nullptr;
    for (const TutorialConfig_t* step : stepsUnder(byFunction, funcId)) {
        if (step->depend != 0) continue;
        if (step->task_id != 0) {
            if (!earliestTask || u32(step->task_id) < u32(earliestTask->task_id)) earliestTask = step;
        } else if (step->need_level != 0) {
            if (!lowestLevel || step->need_level < lowestLevel->need_level) lowestLevel = step;
        }
    }

    Gate gate;
    if (earliestTask) gate = Gate::ofTask(earliestTask);
    if (lowestLevel && (!earliestTask || lowestLevel->need_level < gate.level))
        gate = Gate::ofLevel(lowestLevel);
    return gate.tell(level, fromTask);
}

const OperateConfig_t* TutorialConfig::getSubOperConf(u32 stepId, u32 subIndex) const {
    const TutorialConfig_t* step = steps.find(stepId);
    return step && subIndex >= 1 && subIndex <= step->operates.size() ? &step->operates[subIndex - 1]
                                                                      : nullptr;
}

TutorialConfig::OpenState TutorialConfig::checkStepConfigOpened(const TutorialConfig_t& step,
                                                                u32 lastMainTask,
                                                                u32 heroLevel,
                                                                i32 gotTask) {
    if (step.need_level != 0) return heroLevel < u32(step.need_level) ? needsLevel : opened;
    if (step.trigger_when_got != 0 && step.task_id <= gotTask) return opened;
    return lastMainTask < u32(step.task_id) ? needsTask : opened;
}

TutorialConfig::OpenState
TutorialConfig::checkStepOpened(u32 stepId, u32 lastMainTask, u32 heroLevel, i32 gotTask) const {
    const TutorialConfig_t* step = steps.find(stepId);
    return step ? checkStepConfigOpened(*step, lastMainTask, heroLevel, gotTask) : opened;
}

TutorialConfig::OpenState
TutorialConfig::checkFuncOpened(u32 funcId, u32 lastMainTask, u32 heroLevel, i32 gotTask) const {
    OpenState state = opened;
    for (const TutorialConfig_t* step : stepsUnder(byFunction, funcId)) {
        state = checkStepConfigOpened(*step, lastMainTask, heroLevel, gotTask);
        if (state == opened) break;
    }
    return state;
}
