#include "Network/TaskLists.h"

#include "UserDataEx.h"

void setTasks(std::span<const task_info_t> tasks) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.tasks.clear();
    for (const task_info_t& task : tasks) ex.tasks.emplace(task.task_id, task);
    ex.setCurTask(ex.getOptimalTask());
}

void setWantedTasks(std::span<const award_task_info_t> tasks) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.wantedTasks.clear();
    for (award_task_info_t task : tasks) {
        task.progress = std::min(task.progress, task.goal);
        ex.wantedTasks.emplace(task.task_id, task);
    }
}
