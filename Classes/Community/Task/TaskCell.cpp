/*
 * Answers the questions that task panels share, from the player's records and the config, and
 * builds the row of their lists. A row keeps its task id as its tag and shows its seal at the
 * right, while addName fits the text into the width left over.
 */
#include "Community/Task/TaskCell.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TaskConfig.h"
#include "UserData.h"

task_info_t* findStoryTask(int id) {
    auto& tasks = UserDataEx::shareInstance()->tasks;
    const auto found = tasks.find(id);
    // This points at the player's own record, not a copy, so writing through it changes his task.
    return found == tasks.end() ? nullptr : &found->second;
}

std::vector<item_unit_t> rewardsOfTask(const TaskConfig_t& conf) {
    const std::size_t profession = UserData::sharedInstance()->hero->roleId;
    // A positive first entry serves all professions. Otherwise roleId is the index: {0, 11, 12}
    // with roleId 2 gives 12, while roleId 3 is out of range and falls back to the first entry, 0.
    const int recipeId =
        conf.swapID[0] > 0 || profession >= conf.swapID.size() ? conf.swapID[0] : conf.swapID[profession];
    const SwapItem_t* const recipe = GameData::getSwapItem(recipeId);
    if (!recipe) logLine("Config File Error.");
    return recipe ? recipe->itemsOut : std::vector<item_unit_t>{};
}

const char* taskKindIcon(const TaskConfig_t& conf) {
    constexpr int mainLineType = 1;
    return conf.taskType == mainLineType ? "CCBTaskResource/task_main.png"
                                         : "CCBTaskResource/task_branch.png";
}

TaskCell::TaskCell(int taskId, Seal seal) {
    // Indexed by Seal, so the order must match that enum; none has a null path and is never drawn.
    constexpr const char* seals[] = {nullptr,
                                     "CCBTaskResource/task_tip_ongoing.png",
                                     "CCBTaskResource/task_tip_submit.png",
                                     "CCBTaskResource/task_tip_receive.png"};

    tag = taskId;
    swaps = true;
    setButtonBgImage("CCBTaskResource/task_cell.png", "CCBTaskResource/task_select.png");
    if (seal != Seal::none)
        place(this, Sprite::create(seals[int(seal)]), getContentSize().at(Anchor::right) - Point{34, 0});
}

Label* TaskCell::addName(const std::string& text, float x, float y) {
    Label* const label = addOutlinedLabel(this, text, 21, {x, y}, Colors::white, Anchor::left);
    // Keeps 62 free at the right for the seal: a cell 300 wide with x 20 leaves 218, and longer
    // names shrink.
    label->box = {getContentSize().width - x - 62, 0};
    label->align = Align::left;
    label->shrinksToFit = true;
    return label;
}
