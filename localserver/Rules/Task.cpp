// The tasks of the story and its errands, and how far the tutorial has come.
#include "Network/Messages/Task.h"
#include "Network/Messages/Cultivation.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/StartingEquipment.h"
#include "UserDataEx.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

// Keeps a role's tasks from offer to reward. tasksOf works out the offered ones afresh from the
// task table and puts them after the accepted ones, which alone are stored in role.progress.tasks.
// acceptTask stores an offer, setTask and countForTasks advance it, and finishTask pays the reward
// and moves its id to tasks_done, which in turn opens the tasks that name it as preTaskID.
// Tutorial steps, the starting equipment and a lost amulet are handled here as well.
task_info_t* findTask(List<task_info_t>& tasks, u32 id) { return findBy(tasks, &task_info_t::task_id, id); }

// The reference points into the role's own list, so use it before anything is added or erased
// there.
task_info_t& acceptedTask(Role& role, u32 id) {
    return required(findTask(role.progress.tasks, id), Error::taskNotTaken);
}

const TaskConfig_t& taskConf(u32 id) { return required(GameData::getTaskConf(id), Error::badData); }

// A maxLevel of 0 means no upper limit and a preTaskID of 0 no earlier task. A task that was done
// is not offered again.
bool isOffered(const Role& role, const TaskConfig_t& task) {
    const i32 level = role.level();
    return level >= task.needLevel && (task.maxLevel == 0 || level <= task.maxLevel) &&
           (task.preTaskID == 0 || contains(role.tasks_done, u32(task.preTaskID))) &&
           !contains(role.tasks_done, u32(task.ID));
}

void advance(task_info_t& task, u32 steps) {
    // Added in 64 bits so that a huge step can't wrap, then capped: 8 plus 5 towards a goal of 10
    // gives 10.
    task.progress = std::min<u64>(u64(task.progress) + steps, task.goal);
}

cli_user_get_task_list_out getTasks(World&, Role& role) { return {tasksOf(role)}; }

cli_user_accept_task_out acceptTask(World&, Role& role, const cli_user_accept_task_in& request) {
    // A list made for this request, so changing the state below touches nothing saved until the
    // push_back.
    List<task_info_t> tasks = tasksOf(role);
    task_info_t& task = required(findTask(tasks, request.task_id), Error::notOpen);
    // tasksOf lists accepted tasks too, so a second acceptance ends here and can't store the task
    // twice.
    require(task.state == taskOffered, Error::taskTaken);
    task.state = taskAccepted;
    role.progress.tasks.push_back(task);
    return {};
}

// Only a talk is taken on the game's word.
cli_user_get_task_list_out setTask(World&, Role& role, const cli_user_set_task_in& request) {
    task_info_t& task = acceptedTask(role, request.task_id);
    require(taskConf(task.task_id).finishType == TaskConfig_t::talkToNpc, Error::badData);
    // The game sends steps to add, not a new total.
    advance(task, request.progress);
    return {{task}};
}

void teachSkills(World& world, Role& role, u32 taskId) {
    for (const SkillConf_t* skill : GameData::getHeroSkillVec(role.role_id)) {
        // A skill already learned is passed over, or it would fall back to level 1.
        if (skill->taskID != taskId || role.skillLevel(skill->ID) > 0) continue;
        role.setSkillLevel(skill->ID, 1);
        const bool isUltimate = skill->ID % 100 == 0; // which has no place among the four slots
        // The two kinds are told differently: an ultimate by its id and level, another skill by
        // sending role.skills whole.
        if (isUltimate) world.push(role.user_id, Cmd::upgradeSkill, {.skill_id = skill->ID, .level = 1});
        else world.push(role.user_id, Cmd::changeSkill, {role.skills});
    }
}

cli_user_finish_task_out finishTask(World& world, Role& role, const cli_user_finish_task_in& request) {
    // A copy, since the entry is erased below while its id is still needed.
    const task_info_t task = acceptedTask(role, request.task_id);
    require(task.progress >= task.goal, Error::notEarned);
    // Looked up before the erase, so an unknown task is refused while it is still in the list.
    const TaskConfig_t& conf = taskConf(task.task_id);

    eraseBy(role.progress.tasks, &task_info_t::task_id, task.task_id);
    role.tasks_done.push_back(task.task_id);
    // Errands leave last_main_task alone; hasOpened relies on it to tell how far the story has
    // come.
    if (conf.ID <= TaskConfig_t::lastMainLineId) role.progress.last_main_task = task.task_id;

    cli_user_finish_task_out reply = {.task_id = task.task_id};
    // A positive first entry is one reward for every role; otherwise the entry at the index
    // role_id applies.
    const i32 recipeId = conf.swapID[0] > 0 ? conf.swapID[0] : conf.swapID[role.role_id];
    // Without a recipe the rewards stay empty, and the task is finished all the same.
    if (const SwapItem_t* recipe = GameData::getSwapItem(recipeId)) reply.rewards = outcomeOf(world, *recipe);
    role.give(reply.rewards);

    teachSkills(world, role, task.task_id);
    pushGoods(world, role, reply.rewards);
    return reply;
}

void dropTask(World&, Role& role, const cli_user_drop_task_in& request) {
    // Going through acceptedTask makes an unknown id an error instead of an erase that does
    // nothing. The id doesn't enter tasks_done, so the task can be offered again, from progress 0.
    eraseBy(role.progress.tasks, &task_info_t::task_id, acceptedTask(role, request.task_id).task_id);
}

void setGuideStep(World&, Role& role, const cli_user_set_guide_step_in& request) {
    login_extension_t& kept = role.progress.extension;
    kept.tutorial_words = {request.step_word_1, request.step_word_2, request.sub_steps};
    kept.tutorial_bytes = request.step_bytes;

    // was_equipped is set only when auto_equip was asked for, so plain steps don't use up the one
    // chance.
    if (!request.auto_equip || std::exchange(role.was_equipped, true)) return;
    // Pieces unknown to the game data, or whose key is already among the equipment, are left out.
    for (const package_equipment_t& piece : startingEquipment(role.role_id))
        if (GameData::getItem(piece.item_id) && !findBy(role.equipment, &package_equipment_t::key, piece.key))
            role.equipment.push_back(piece);
}

// In an older file he may have sold the only one.
void returnAmulet(World&, Role& role) {
    constexpr u32 amuletTask = 13, amulet = 41101;
    constexpr i32 amuletSlot = 7;
    // Any piece of this item_type counts, not just the one the task gave.
    const auto isAmulet = [](const package_equipment_t& piece) {
        const item* const record = GameData::getItem(piece.item_id);
        return record && record->item_type == amuletSlot;
    };
    if (contains(role.tasks_done, amuletTask) && std::ranges::none_of(role.equipment, isAmulet) &&
        std::ranges::none_of(role.spare_equipment, isAmulet))
        role.give(amulet, 1);
}

const Rules taskRules = {
    at(Occasion::login, returnAmulet),
    rule(Cmd::getTasks, getTasks),
    rule(Cmd::acceptTask, acceptTask),
    rule(Cmd::setTask, setTask),
    rule(Cmd::finishTask, finishTask),
    rule(Cmd::dropTask, dropTask),
    rule(Cmd::setGuideStep, setGuideStep),
};

} // namespace

List<task_info_t> tasksOf(const Role& role) {
    List<task_info_t> tasks = role.progress.tasks;
    // An accepted task still passes isOffered, as it is not done yet; the search by id keeps it
    // from being listed twice.
    for (const auto& [id, task] : GameData::pTaskConfig->getTaskMap())
        if (isOffered(role, task) && !findTask(tasks, id))
            tasks.push_back({id, u8(task.taskType), taskOffered, 0, u8(task.needCount)});
    return tasks;
}

bool hasOpened(const Role& role, u32 functionId) {
    return GameData::pTutorialConfig->checkFuncOpened(
               functionId, role.progress.last_main_task, role.level(), -1) == TutorialConfig::opened;
}

void countForTasks(Role& role, const cli_user_battle_over_in& victory) {
    countVictory(role, victory);
    for (task_info_t& task : role.progress.tasks) {
        const TaskConfig_t* const conf = GameData::getTaskConf(task.task_id);
        // A task that has left the game data stays in the list but makes no progress.
        if (!conf) continue;
        if (conf->finishType == TaskConfig_t::passMission ||
            conf->finishType == TaskConfig_t::passEliteMission) {
            // The comparison gives one step or none. cmp_equal compares by value across signs, so
            // a negative needID matches no mission.
            advance(task, std::cmp_equal(conf->needID, victory.mission_id));
        } else if (conf->finishType == TaskConfig_t::killMonsters) {
            // Adds the whole count of that monster in this victory; advance cuts off what exceeds
            // the goal.
            if (const auto* kills = findBy(victory.kills, &kill_monster_info_t::monster_id, conf->needID))
                advance(task, kills->count);
        }
    }
}

} // namespace Server
