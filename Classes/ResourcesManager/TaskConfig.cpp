/*
 * Loads tasks, joining three parts of the file in one record: the task's own attributes, its
 * stages and the lines of its people. Stages are read into the task itself, through its base type.
 * The rewards come as a flat list of numbers that is sorted into four slots.
 */
#include "ResourcesManager/TaskConfig.h"

// Pairs of slot and recipe: one for slot 0, or else three.
std::array<i32, 4> TaskConfig_t::parseRewards(const char* text) {
    const auto numbers = Conf::Syntax<i32[6]>::parse(text);
    // The numbers 0, 55 put recipe 55 in slot 0; 1, 101, 2, 102, 3, 103 fill slots 1 to 3 and
    // leave slot 0 at zero.
    const std::size_t pairs = numbers[0] == 0 ? 1 : 3;

    std::array<i32, 4> recipes{};
    // A negative slot becomes huge as a u32 and is skipped.
    for (std::size_t pair = 0; pair < pairs; ++pair)
        if (const u32 slot = numbers[2 * pair]; slot < recipes.size()) recipes[slot] = numbers[2 * pair + 1];
    return recipes;
}

bool TaskConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"TaskConfig::loadFromFile xmlParseDoc tasks.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("Task")) {
            TaskConfig_t task;
            if (!element.read(task)) return false;
            for (ConfReader stage : element.children("Stage")) {
                // A later stage replaces the numbers, and adds to the talks.
                task.stageType = task.npcID = task.overIndex = 0;
                stage.read<TaskStage_t>(task);
            }
            // An idx of 0 wraps round to a huge slot and is dropped, as is 4.
            for (ConfReader talk : element.children("NpcTalk"))
                if (const u32 slot = talk.get<u32>("idx") - 1; slot < task.npcTalk.size())
                    task.npcTalk[slot] = talk.get<Str<127>>("msg");
            tasks.add(task.ID, std::move(task));
        }
        return true;
    });
}

void TaskConfig::unload() { *this = {}; }

const TaskConfig_t* TaskConfig::getTaskConfig(u32 id) const { return tasks.find(id); }
