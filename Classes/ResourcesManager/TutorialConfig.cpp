/*
 * Keeps the steps by number, with three indexes that lead from a task, a level or a function to
 * its steps, and works out from them what is open to a player. The indexes hold pointers into the
 * step map, so loading fills the map completely before it builds them, and unload drops all of
 * them together. The open checks all end in checkStepConfigOpened, which judges a single step.
 */
#include "ResourcesManager/TutorialConfig.h"

#include <ranges>

namespace {

// The view refers to the index instead of copying it, so the index must outlive it.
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
        // A multimap puts equal keys behind those already there, so the order of this walk becomes
        // the order of steps under each key, which firstUnder relies on.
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

const OperateConfig_t* TutorialConfig::getSubOperConf(u32 stepId, u32 subIndex) const {
    const TutorialConfig_t* step = steps.find(stepId);
    // The lower bound is tested before 1 is subtracted, as 0 would wrap round. With three
    // operations, 1 to 3 answer elements 0 to 2, while 0 and 4 answer null.
    return step && subIndex >= 1 && subIndex <= step->operates.size() ? &step->operates[subIndex - 1]
                                                                      : nullptr;
}

TutorialConfig::OpenState TutorialConfig::checkStepConfigOpened(const TutorialConfig_t& step,
                                                                u32 lastMainTask,
                                                                u32 heroLevel,
                                                                i32 gotTask) {
    // A level, if set, decides alone and the task is not looked at: with need_level 10, a hero of
    // level 9 gets needsLevel and one of level 10 gets opened.
    if (step.need_level != 0) return heroLevel < u32(step.need_level) ? needsLevel : opened;
    // Compared as signed numbers, so a gotTask of -1 stays below any task_id from 0 up. With
    // task_id 30 and 29 finished, having accepted 30 opens the step only if trigger_when_got is
    // set.
    if (step.trigger_when_got != 0 && step.task_id <= gotTask) return opened;
    return lastMainTask < u32(step.task_id) ? needsTask : opened;
}

TutorialConfig::OpenState
TutorialConfig::checkStepOpened(u32 stepId, u32 lastMainTask, u32 heroLevel, i32 gotTask) const {
    const TutorialConfig_t* step = steps.find(stepId);
    // A step that the table lacks counts as open.
    return step ? checkStepConfigOpened(*step, lastMainTask, heroLevel, gotTask) : opened;
}

TutorialConfig::OpenState
TutorialConfig::checkFuncOpened(u32 funcId, u32 lastMainTask, u32 heroLevel, i32 gotTask) const {
    // This start value is the answer for a function without steps. If none is open, the state of
    // the last step looked at is returned: needsTask followed by needsLevel gives needsLevel.
    OpenState state = opened;
    for (const TutorialConfig_t* step : stepsUnder(byFunction, funcId)) {
        state = checkStepConfigOpened(*step, lastMainTask, heroLevel, gotTask);
        if (state == opened) break;
    }
    return state;
}
