// The little helper, who tells where to go for what the player wants; and the day's activity with its chests.

#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RewardTips.h"
#include "Community/Control/TabWindow.h"
#include "Community/Mission/CCBTreasuresLayer.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HelpConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/BossRules.h"
#include "Rules/GiftRules.h"
#include "Rules/MissionRules.h"
#include "Rules/RewardTiers.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/progress.h"

using LocalLanguage::formatLocalString;

namespace {

// A row whose button leads to a goal, or says what must happen first.
class GoalRow : public LayoutPanel<GoalRow, Node> {
protected:
    // Three outcomes: goal 0 shows neither button nor text, a locked goal shows the text alone, an
    // open one the button alone. The button's state is read back from LblLocked, so the text has
    // to be set first.
    void setGoal(int kind, u32 function) {
        goal = kind;
        LblLocked->text = goal == 0 ? "" : lockOf(goal, function);
        BtnGo->visible = goal != 0 && LblLocked->text.empty();
    }

    // Empty for what is open. The treasures and the Year Eater open later than the windows that they are in.
    static std::string lockOf(int goal, u32 function) {
        constexpr int firstTreasure = 43, yearEater = 52;
        // Treasure goals are counted from 43: goal 43 becomes MissionRules::firstTreasure, goal 45
        // the id two above it. isTreasure decides whether the result counts, so goals on either
        // side of the treasures fall through to the checks below.
        if (const u32 missionId = MissionRules::firstTreasure + goal - firstTreasure;
            MissionRules::isTreasure(missionId))
            return CCBTreasuresLayer::opening(missionId);
        // Once the hero has reached the level, this goal still has to pass the function check
        // below.
        if (goal == yearEater && UserData::sharedInstance()->hero->getLV() < BossRules::worldBossLevel)
            return formatLocalString("str_level_open", BossRules::worldBossLevel);
        const TutorialConfig_t* const step = GameData::pTutorialConfig->getTutorialConfByFuncID(function);
        // Without a function, or without a tutorial step that opens it, nothing can hold the goal
        // back. Being locked therefore implies that step is not null, which the next line relies
        // on.
        const bool isOpen = function == 0 || !step || UserDataEx::shareInstance()->isFuncEnabled(function);
        return isOpen ? "" : step->opening();
    }

private:
    CCB_NODES(ControlButton, BtnGo)
    CCB_NODES(Label, LblLocked)
    CCB_SELECTORS(goView)

    void goView() {
        SubLayerManager::getInstance()->removeAllSubLayers();
        GameManager::sharedInstance()->helperFindRoad(goal, ShowSubLayerType::fresh);
    }

    // Written by setGoal, handed on by goView. While it is 0 the button stays hidden.
    int goal = 0;
};

// One piece of advice as a list row: picture, name, text, stars and the way to its goal. The row
// is built by a static function, so that a ListBox can call it for each item; a failed create()
// gives the list a null.
class AdviceRow : public LayoutPanel<AdviceRow, GoalRow> {
public:
    static constexpr auto layoutFile = "Helper/AdviceRow.ccbi";

    static Node* helpCell(const HelpItem_t& advice) {
        AdviceRow* const row = create();
        if (!row) return nullptr;
        row->Icon->setPicture(formatText("Helper/%d.png", advice.id));
        row->LblName->text = advice.name;
        row->LblDesc->text = advice.desc;
        // The stars run leftwards from the node's origin: three of them stand at x 0, -26 and -52.
        for (int star = 0; star < advice.star; ++star)
            if (Sprite* sprite =
                    place<Sprite>(row->Stars, Sprite::create("public/star.png"), {-26.f * star, 0}))
                sprite->setScale(0.7f);
        row->setGoal(advice.type, advice.functionID);
        return row;
    }

private:
    CCB_NODES(Sprite, Icon)
    CCB_NODES(Label, LblName, LblDesc)
    CCB_NODES(Node, Stars)
};

class AdvicePage : public LayoutPanel<AdvicePage, Node> {
public:
    static constexpr auto layoutFile = "Helper/AdvicePage.ccbi";

    void show(const HelpConf_t& topic) {
        LblTopic->text = topic.desc;
        Rows->setCells({});
        Rows->fill(topic.items, AdviceRow::helpCell);
    }

private:
    CCB_NODES(Label, LblTopic)
    CCB_NODES(ListBox, Rows)
};

class CCBHelperLayer : public LayoutPanel<CCBHelperLayer, TabWindow> {
public:
    static constexpr auto layoutFile = "Helper/CCBHelperLayer.ccbi";

private:
    void loadLayer() override {
        // The topic's ID becomes the tab's id, and makePage finds the topic again by it. The tabs
        // have to exist before the first one is shown.
        for (const auto& [id, topic] : GameData::getHelpConf()->getPageMap())
            addTab({topic.ID, ""}, topic.name);
        showFirstTab();
    }

    Node* makePage(const Tab& tab) override {
        AdvicePage* const page = AdvicePage::create();
        // The lookup must succeed for the id of every tab, as its result is dereferenced directly.
        if (page) page->show(*GameData::getHelpConf()->getHelpItemVec(tab.id));
        return page;
    }
};

// The day's activity

int timesDone(const DegreeItem_t& task) {
    // Task ids start at 1 and the counters at 0, so task 3 reads counters[2]. The count is capped
    // at what the task asks for: 5 done of 3 reads as 3. An id beyond the counters gives 0.
    const auto& counters = UserDataEx::shareInstance()->activityCounters;
    return task.id >= 1 && task.id <= std::ssize(counters) ? std::min<int>(counters[task.id - 1], task.points)
                                                           : 0;
}

// A task that asks for 0 times is finished from the start, since 0 >= 0.
bool isFinished(const DegreeItem_t& task) { return timesDone(task) >= task.points; }

class DegreeRow : public LayoutPanel<DegreeRow, GoalRow> {
public:
    static constexpr auto layoutFile = "Helper/DegreeRow.ccbi";

    static Node* taskCell(const DegreeItem_t& task) {
        DegreeRow* const row = create();
        if (!row) return nullptr;
        row->LblName->text = task.name;
        row->LblTimes->text = formatText("%d/%d", timesDone(task), task.points);
        // In this table points is how often the task must be done, and max_points is the figure
        // shown as its worth.
        row->LblPoints->text = std::to_string(task.max_points);
        row->Done->visible = isFinished(task);
        // A finished task gets goal 0, which takes away both its button and its lock text.
        row->setGoal(isFinished(task) ? 0 : task.type, task.functionID);
        return row;
    }

    // Makes the protected lockOf usable for the page, which sorts its tasks by it.
    static bool isOpen(const DegreeItem_t& task) { return lockOf(task.type, task.functionID).empty(); }

private:
    CCB_NODES(Label, LblName, LblTimes, LblPoints)
    CCB_NODES(Node, Done)
};

// The welfare window has it as a page, and CCBHelperAwardLayer by itself.
class ActiveDegreePage : public LayoutPanel<ActiveDegreePage, Node> {
public:
    static constexpr auto layoutFile = "Helper/ActiveDegreePage.ccbi";

private:
    static constexpr int chestCount = std::ssize(RewardTiers::activeDegree);
    // The last tier stands for the full bar, so the tiers have to be in ascending order.
    static constexpr u32 mostPoints = RewardTiers::activeDegree[chestCount - 1];

    CCB_NODES(Progress, Bar)
    CCB_NODES(Label, LblTotal)
    CCB_NUMBERED(ItemView, Chest, 1, chestCount)
    CCB_NUMBERED(Label, LblChest, 1, chestCount)
    CCB_NODES(ListBox, Tasks)
    CCB_RENEW(showDay())

    void showDay() {
        const u32 total = std::min<u32>(ex.getActiveDegreeTotal(), mostPoints); // the tasks are worth more
        Bar->percentage = 100.f * float(total) / mostPoints;
        LblTotal->text = formatText("%d/%d", total, mostPoints);
        for (int chest = 1; chest <= chestCount; ++chest) setAward(chest);

        // The list is a copy, because it is rearranged below and the configuration should keep its
        // order.
        std::vector<DegreeItem_t> tasks = GameData::getHelpConf()->getDegreeItems();
        // Open tasks come first, then locked ones, then finished ones in reverse order. With A
        // finished, B locked, C open, D finished and E open, this step gives B C E A D, the next C
        // E B A D, and the reversal C E B D A.
        const auto finished = std::stable_partition(tasks.begin(), tasks.end(), std::not_fn(isFinished));
        std::stable_partition(tasks.begin(), finished, DegreeRow::isOpen);
        std::reverse(finished, tasks.end());
        Tasks->fill(tasks, DegreeRow::taskCell);
    }

    // Chests count from 1 and bits from 0: chest 1 is bit 0.
    bool isClaimed(int chest) const { return hasBit(ex.helpClaimed, chest - 1); }
    bool isWaiting(int chest) const {
        return !isClaimed(chest) && u32(ex.getActiveDegreeTotal()) >= RewardTiers::activeDegree[chest - 1];
    }

    // Draws one chest, both for the whole day and after a claim. The points it needs are written
    // even if its recipe is missing or empty; the item and the tap handler are not.
    void setAward(int chest) {
        LblChest[chest]->text = std::to_string(RewardTiers::activeDegree[chest - 1]);
        const SwapItem_t* const recipe = GameData::getSwapItem(GiftRules::activityRecipe(chest));
        if (!recipe || recipe->itemsOut.empty()) return;

        ItemView* const view = Chest[chest];
        // Set only after the recipe has been found, which is why onAwardInfo can use the recipe
        // without a test.
        view->onTap = {this, [chest](ActiveDegreePage* self) { self->onChest(chest); }};
        view->setItem(recipe->itemsOut.front().item_id, recipe->itemsOut.front().count);
        const Point middle = view->getContentSize().centre();
        // Waiting excludes claimed, so a call adds at most one of these two marks.
        if (isWaiting(chest)) place(view, EffectResource::spriteWithEffect({.id = 19, .loop = true}), middle);
        if (isClaimed(chest)) place(view, Sprite::create("public/claimed_slot.png"), middle);
    }

    // A tap claims a chest that is waiting. For one that is claimed or not yet earned it lists the
    // contents instead.
    void onChest(int chest) {
        if (isWaiting(chest))
            claiming.send(
                PlatformBonusType::activeDegree, chest, {this, &ActiveDegreePage::onGetAwardComplete});
        else onAwardInfo(chest);
    }

    void onAwardInfo(int chest) {
        ListTips::Lines lines;
        // Items that the item table does not know are left out of the tip.
        for (const auto& [itemId, count] : GameData::getSwapItem(GiftRules::activityRecipe(chest))->itemsOut)
            if (const item* const gift = GameData::getItem(itemId))
                lines[itemId] = formatText("%s X%s", gift->item_name, UserData::getShortNum(count));
        OnlineTips* const tip = OnlineTips::create();
        tip->setContent(lines, Chest[chest]);
        showTip(tip);
    }

    // The bonus id in the reply is the chest number that onChest sent, so just that chest is drawn
    // again, from the claims as they now stand in helpClaimed.
    void onGetAwardComplete(const PendingClaim::Reply& reply) { setAward(int(reply.bonus_id)); }

    UserDataEx& ex = *UserDataEx::shareInstance();
    PendingClaim claiming;
};

// Nothing in the game opens it.
class CCBHelperAwardLayer : public LayoutPanel<CCBHelperAwardLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Helper/CCBHelperAwardLayer.ccbi";

private:
    CCB_NODES(Node, ContentPanel)

    void loadLayer() override {
        ContentPanel->addChild(ActiveDegreePage::create());
        touch(Priority::routedPanel, TabWindow::buttonPriority);
    }
};

} // namespace

CCB_PANEL(CCBHelperLayer)
CCB_PANEL(ActiveDegreePage)
CCB_PANEL(CCBHelperAwardLayer)
