/*
 * Rebuilds the two task maps of UserDataEx from complete lists, and for ordinary tasks also
 * settles which one is followed.
 */
#include "Network/TaskLists.h"

#include "ResourcesManager/TaskConfig.h"
#include "UserDataEx.h"

#include <utility>

void setTasks(std::span<const task_info_t> tasks) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // The old map is kept aside because only it can tell whether the best task is new.
    const std::map<u32, task_info_t> before = std::exchange(ex.tasks, {});
    for (const task_info_t& task : tasks) ex.tasks.emplace(task.task_id, task);

    const int best = ex.getOptimalTask();
    const bool storyGoesOn = best <= TaskConfig_t::lastMainLineId && !before.contains(best);
    if (storyGoesOn || !ex.tasks.contains(ex.getCurTask())) ex.setCurTask(best);
}

void setWantedTasks(std::span<const award_task_info_t> tasks) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.wantedTasks.clear();
    for (award_task_info_t task : tasks) {
        // The loop variable is a copy, so the caller's records stay as they are. A progress of 7
        // with a goal of 5 is stored as 5.
        task.progress = std::min(task.progress, task.goal);
        ex.wantedTasks.emplace(task.task_id, task);
    }
}
