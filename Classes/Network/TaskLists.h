// Whole lists of tasks take the place of those that the player has: at the login, and in the replies about
// tasks. Of two records with one id the first counts.
#pragma once

#include "Utility/Records.h"

// He goes on with the task that he follows, unless it is gone or the story has a new one.
void setTasks(std::span<const task_info_t> tasks);

void setWantedTasks(std::span<const award_task_info_t> tasks); // none further than its goal
