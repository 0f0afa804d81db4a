/*
 * Reads the Task elements into a map by ID, and fails the load at the first one that cannot be
 * read or kept.
 */
#include "ResourcesManager/AwardTaskConfig.h"

#include "engine/log.h"

bool AwardTaskConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"TaskConfig::loadFromFile xmlParseDoc award_tasks.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("Task")) {
            AwardTaskConfig_t task;
            if (!element.read(task)) return false;
            // Kept apart because the task is moved away below. A negative ID turns into a huge
            // unsigned number, so the check against maxId refuses it too.
            const u32 id = task.ID;
            // add() refuses a repeated id, so the message below also appears for duplicates and
            // for 0.
            if (id < 1 || id > maxId || !tasks.add(id, std::move(task))) {
                logLine("Award taskId too large %u", id);
                return false;
            }
        }
        return true;
    });
}

void AwardTaskConfig::unload() { *this = {}; }

const AwardTaskConfig_t* AwardTaskConfig::getAwardTaskConfig(u32 id) const { return tasks.find(id); }
