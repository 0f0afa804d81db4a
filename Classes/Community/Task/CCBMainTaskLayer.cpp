// The story's tasks and its errands: those accepted on one tab, those on offer on the other. The player
// follows one from here, or gives an errand up.
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Community/Task/NpcTalkFrame.h"
#include "Community/Task/TaskCell.h"
#include "Controlls/Placement.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TaskConfig.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/control_button.h"

#include <ranges>

namespace {
// A task on offer is not met, whatever its progress, as it has to be accepted first.
bool isTaskMet(const task_info_t& task) { return task.state == taskAccepted && task.progress >= task.goal; }

class TaskItemCell : public TaskCell {
public:
    // The seal follows from state and progress: accepted at 3/5 is ongoing, at 5/5 ready to hand
    // in, and a task on offer has none. The id given to TaskCell is what selectTask later reads
    // back from the row's tag.
    TaskItemCell(const task_info_t& task, const TaskConfig_t& conf)
        : TaskCell(conf.ID,
                   isTaskMet(task)              ? Seal::toHandIn
                   : task.state == taskAccepted ? Seal::ongoing
                                                : Seal::none) {
        place(this, Sprite::create(taskKindIcon(conf)), {34, getContentSize().height / 2});
        addName(conf.name, 64, 52);
        addLabel(this,
                 formatText("%d/%d", task.progress, task.goal),
                 18,
                 {64, 24},
                 isTaskMet(task) ? taskDoneColor : Colors::gold,
                 Anchor::left);
    }
};

// Lists the story tasks whose state equals the selected tab, and shows the details of one of them.
// A change of tab, a renewal and the UPDATE_TASK_LIST_NOTE all lead to refreshTaskList, which
// builds the rows anew and chooses one again. The row chosen sets selectedId, and both buttons act
// on that id.
class CCBMainTaskLayer : public LayoutPanel<CCBMainTaskLayer, GrayLayer>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "CCBTaskResource/CCBMainTaskLayer.ccbi";

private:
    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(ListBox, Rows)
    CCB_NODES(ItemInfoControl, node_item_info)
    CCB_NODES(Node, noTask, Details)
    CCB_NODES(Sprite, SprGiver)
    CCB_NODES(Label, lblName, LblProgress, LblGiver, LblStory)
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ControlButton, btnGiveup)
    CCB_SELECTORS(onFollow, onGiveup)
    CCB_OBSERVE("UPDATE_TASK_LIST_NOTE", refreshTaskList)
    CCB_RENEW(refreshTaskList())

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 9);
        node_item_info->loadView({ItemId::gold, ItemId::silver}, getPrority(), true);

        const UserDataEx* const ex = UserDataEx::shareInstance();
        // Set before the first select at the end of loadLayer, so that this choice can already
        // reach selectLayer.
        Tabs->onSelect = {this, &CCBMainTaskLayer::selectLayer};
        Tabs->addTab(acceptedTasksTab, "CCBMainTaskLayer_tip_1");
        Tabs->addTab(offeredTasksTab, "CCBMainTaskLayer_tip_2");
        if (ex->isFuncEnabled(Function::wantedTasks)) Tabs->addTab(wantedTasksTab, "CCBMainTaskLayer_tip_3");

        const auto isOffered = [](const auto& entry) { return entry.second.state == taskOffered; };
        // The panel opens on the offers only when there is nothing else. all_of is true for an
        // empty list, so the check for emptiness is needed to open the accepted tab then.
        Tabs->select(!ex->tasks.empty() && std::ranges::all_of(ex->tasks, isOffered) ? offeredTasksTab
                                                                                     : acceptedTasksTab);
    }

    void onSelectTab(int tab) override {
        // The wanted tab is refused here because selecting it leads to the other panel, from which
        // this call may just have come.
        if (tab != wantedTasksTab) Tabs->select(tab);
    }

    void selectLayer(int tab) {
        if (tab != wantedTasksTab) {
            Rows->setCells({});
            return renew();
        }

        // As a replacement the board takes this panel's place on the way back, so going to and fro
        // between the tabs does not pile up visits.
        Node* const board = SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::wantedTasks,
                                                                              ShowSubLayerType::replace);
        // The board has no tabs until it is told that it was reached as one.
        if (auto* const routed = dynamic_cast<RoutedPanel*>(board)) routed->onSelectTab(wantedTasksTab);
    }

    void refreshTaskList() {
        // The old group refers to rows about to be replaced, so each filling starts with a new
        // one.
        rowGroup = QzGroup::create();
        rowGroup->onSelect = {this, &CCBMainTaskLayer::selectTask};
        const auto rowOf = [this](const task_info_t& task) -> Node* {
            const TaskConfig_t* const conf = GameData::getTaskConf(task.task_id);
            // The tab numbers double as task states, which is why they can be compared directly.
            // An entry answered with null gets no row.
            if (!conf || task.state != Tabs->getSelected()) return nullptr;
            auto* const row = new TaskItemCell(task, *conf);
            rowGroup->addBtn(row);
            return row;
        };
        Tabs->setBadge(wantedTasksTab, UserDataEx::shareInstance()->hasCanCommitWantedTask());
        Rows->fill(UserDataEx::shareInstance()->tasks | std::views::values, rowOf);

        const auto& rows = rowGroup->getButtons();
        noTask->visible = rows.empty();
        Details->visible = !rows.empty();
        if (rows.empty()) return;
        // The choice is kept by task id and not by place, so it survives rows coming and going. A
        // task given up, or moved to the other tab, is no longer found, and the first row takes
        // over.
        const auto chosen = std::ranges::find(rows, selectedId, &Node::tag);
        rowGroup->btnTouch(chosen == rows.end() ? rows.front() : *chosen);
    }

    void selectTask(Node* row) {
        selectedId = row->tag;
        const task_info_t* const task = findStoryTask(selectedId);
        const TaskConfig_t* const conf = GameData::getTaskConf(selectedId);
        // The id has already been taken over, but the details keep their former content when the
        // task or its configuration cannot be found.
        if (!task || !conf) return;

        const bool isAccepted = task->state == taskAccepted;
        lblName->text = conf->desc;
        // Progress is shown only for accepted tasks; on the tab of offers the label is emptied, as
        // it may still hold the text of the row before.
        LblProgress->text = isAccepted ? formatText("[%d/%d]", task->progress, task->goal) : "";
        LblProgress->color = isTaskMet(*task) ? taskDoneColor : Colors::white;

        const CommunityNPC_t* const giver = GameData::getNpcConf(conf->accpeptNPC);
        showNpcBust(SprGiver, conf->accpeptNPC);
        // An unknown giver clears the name, so that the last one's does not stay.
        LblGiver->text = giver ? LocalLanguage::formatLocalString("str_name_title", giver->name.c_str()) : "";
        LblStory->text = conf->npcTalk[0];

        Rewards->show(rewardsOfTask(*conf));
        // Ids up to lastMainLineId belong to the main story and cannot be given up; above it, an
        // accepted errand can.
        btnGiveup->visible = isAccepted && selectedId > TaskConfig_t::lastMainLineId;
    }

    void onFollow() {
        UserDataEx* const ex = UserDataEx::shareInstance();
        removeFromParent();
        // The wanted board's follow sets this flag, so it must be cleared when a story task is
        // followed instead.
        ex->setIsWantedTask(false);
        ex->setCurTask(selectedId);
        GameManager::sharedInstance()->taskFindRoad(selectedId);
    }

    void onGiveup() {
        // Nothing is done here on success. The row goes when the list is next built from the
        // player's tasks.
        dropping.send([this] { return OnlineManager::sharedManager()->userDropTask(selectedId); }, {});
    }

    Ref<QzGroup> rowGroup;
    int selectedId = 0;
    PendingRequest dropping{Cmd::dropTask, "DROP_TASK_COMPLETE_NOTE"};
};
} // namespace

CCB_PANEL(CCBMainTaskLayer);
