// What the panels about tasks and bounties share: the row of their lists, their tabs, and a few questions.
#pragma once

#include "Controlls/QzSelectButton.h"
#include "Utility/Records.h"

struct TaskConfig_t;

inline constexpr Color taskDoneColor{127, 224, 122};

task_info_t* findStoryTask(int id); // among the player's; null when he has no such task
std::vector<item_unit_t> rewardsOfTask(const TaskConfig_t& conf); // for the hero's profession
const char* taskKindIcon(const TaskConfig_t& conf);

// The story's tasks have two tabs, numbered as their states, and the bounties' panel stands behind the third.
enum TaskTab { acceptedTasksTab = 1, offeredTasksTab = 2, wantedTasksTab = 5 };

// A row: a name, and a seal in its corner that says how far the task has come.
class TaskCell : public QzSelectButton {
public:
    enum class Seal { none, ongoing, toHandIn, handedIn };

    TaskCell(int taskId, Seal seal);

protected:
    Label* addName(const std::string& text, float x, float y);
};
