/*
 * Turns an NPC's config and the player's tasks with him into a greeting and a column of buttons.
 * loadData stores npcId and builds the rows through addTask and addChoice, which places each one
 * by counting those already there. A task button carries its task id in its tag, and showTask
 * later hands that tag and npcId on to the award panel.
 */
#include "Community/Task/NpcDialog.h"

#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Community/Task/TaskAwardLayer.h"
#include "Community/Task/TaskCell.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "LoginLayer/FeatureHooks.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

CCB_PANEL(NpcDialog);

using LocalLanguage::getLocalString;

void NpcDialog::loadLayer() {
    touch(NpcTalkFrame::panelPriority, NpcTalkFrame::panelPriority - 1);
    // The frame starts at half size and grows to full in 0.2 seconds, overshooting a little at the
    // end.
    Frame->setScale(0.5f);
    Frame->runAction(Act::easeBackOut(Act::scaleTo(0.2, 1)));
}

void NpcDialog::onExit() {
    featureHooks().checkShowTaskTips(true);
    TouchLayer::onExit();
}

void NpcDialog::loadData(int id, std::vector<TaskState> tasks) {
    constexpr std::size_t mostTasks = 4;

    const CommunityNPC_t* const npc = GameData::getNpcConf(id);
    // An unknown id returns before anything has changed, so an earlier greeting and its buttons
    // would stay.
    if (!npc) return logLine("There is no NPC %d", id);
    npcId = id;
    Frame->say(id, npc->say);

    Choices->removeAllChildren();
    std::ranges::stable_sort(tasks, UserDataEx::cmpTaskDialog);
    // Sorting came first, so the limit drops the tasks that sort last. Buttons are counted, not
    // tasks: one without config adds no button and takes no place from the next. The shop is added
    // after the loop and can be a fifth row.
    for (const TaskState& task : tasks)
        if (Choices->getChildren().size() < mostTasks) addTask(task);
    if (npc->secretShop)
        addChoice("CCBTaskResource/task_shop.png",
                  getLocalString("NpcDialog_4"),
                  {this, &NpcDialog::showSecretShop});
}

// Below those that are there.
Node* NpcDialog::addChoice(const char* icon, const std::string& text, Callback<Node*> onTap) {
    constexpr float rowHeight = 52;

    // The first button hangs from the top edge, and with two present the third starts 104 below
    // it.
    const float top = Choices->getContentSize().height - rowHeight * float(Choices->getChildren().size());
    QzButton* const button = place(Choices, new QzButton, {0, top}, Anchor::topLeft);
    button->initWithFile("CCBCommunityResource/task_cell_bg.png", NpcTalkFrame::panelPriority - 1);
    button->onTouchEnd = std::move(onTap);

    const float middle = button->getContentSize().height / 2;
    place(button, Sprite::create(icon), {32, middle});
    addLabel(button, text, 20, {62, middle}, Colors::title, Anchor::left);
    return button;
}

void NpcDialog::addTask(const TaskState& task) {
    const TaskConfig_t* const conf = GameData::getTaskConf(task.taskId);
    if (!conf) return logLine("There is no task %d", task.taskId);

    Node* const button = addChoice(taskKindIcon(*conf), conf->name, {this, &NpcDialog::showTask});
    button->tag = task.taskId;
    // The count is taken after adding, so this names the topmost task button, even if tasks before
    // it were skipped.
    if (Choices->getChildren().size() == 1) button->name = KeyNames::mainDeed;

    const auto addState = [button](const char* key, Color color) {
        addLabel(button,
                 getLocalString(key),
                 18,
                 button->getContentSize().at(Anchor::right) - Point{20, 0},
                 color,
                 Anchor::right);
    };
    // A task in none of these three states keeps its button but gets no label at the right.
    if (task.state == npcTaskToHandIn) addState("NpcDialog_1", taskDoneColor);
    if (task.state == npcTaskRunning) addState("NpcDialog_2", Colors::white);
    if (task.state == npcTaskOffered) addState("NpcDialog_3", Colors::title);
}

void NpcDialog::showTask(Node* button) {
    Node* const panel =
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::taskAward, ShowSubLayerType::fresh);
    // The cast gives null for a missing panel or one of another type, and then nothing is loaded.
    if (auto* const award = dynamic_cast<TaskAwardLayer*>(panel)) award->loadData(npcId, button->tag);
}

void NpcDialog::showSecretShop() {
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::secretShop, ShowSubLayerType::fresh);
}
