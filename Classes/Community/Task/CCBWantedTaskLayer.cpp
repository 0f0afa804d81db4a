// The wanted board: four bounties, whose stars decide their pay. The player accepts one, follows it and
// claims it; or he pays to raise it to five stars, to have it done at once, or to see others. As the third
// tab of the tasks' panel it has that panel's tabs.
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Community/Task/TaskCell.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzLblButton.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/BountyRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/control_button.h"

#include <ranges>

namespace {
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

// Shared by the panel's touch call and the hint buttons, so that the two keep the same priority.
constexpr int bountyButtonPriority = Priority::routedPanel - 9;

// Answers a pointer into the player's own map, so look it up again for each use and do not keep
// it: the list can change with a reply. Null means that the bounty is gone.
award_task_info_t* findBounty(u32 id) {
    auto& bounties = UserDataEx::shareInstance()->wantedTasks;
    const auto found = bounties.find(id);
    return found == bounties.end() ? nullptr : &found->second;
}

i64 countBounties(WantedStatus state) {
    return std::ranges::count(
        UserDataEx::shareInstance()->wantedTasks | std::views::values, state, &award_task_info_t::state);
}

bool isBountyMet(const award_task_info_t& bounty) { return bounty.progress >= bounty.goal; }

// Works on a copy of the recipe's items, because the counts are changed below and the shared
// configuration must stay as it is. Without a recipe the pay is empty.
std::vector<item_unit_t> payOf(const award_task_info_t& bounty, const AwardTaskConfig_t& conf) {
    // The recipes of one bounty lie in a row, one for each grade: grade 1 takes swapID itself,
    // grade 3 takes swapID + 2. The grade must therefore be at least 1.
    const SwapItem_t* const recipe = GameData::getSwapItem(conf.swapID + bounty.grade - 1);
    std::vector<item_unit_t> pay = recipe ? recipe->itemsOut : std::vector<item_unit_t>{};
    for (auto& [itemId, count] : pay)
        count = Bounty::paid(itemId, count, UserData::sharedInstance()->hero->getLV());
    return pay;
}

std::string getTaskDescForVip() {
    // Picks the first allowance above the player's VIP level, which is the next one up only while
    // the table is sorted by rising level. With none above, the player has reached the top and
    // gets the other text.
    for (const auto& [vipLevel, perDay] : Bounty::allowances) {
        if (vipLevel > UserData::sharedInstance()->getVipLevel())
            return formatLocalString("daily_vip_wanted_tasks", vipLevel, perDay);
    }
    return getLocalString("max_vip_wanted");
}

class WantedtemCell : public TaskCell {
public:
    WantedtemCell(const award_task_info_t& bounty, const AwardTaskConfig_t& conf)
        : TaskCell(conf.ID, sealOf(bounty)) {
        showQuality(addName(conf.name, 20, 54), bounty.grade);
        for (int star = 0; star < Bounty::mostStars; ++star) {
            // Stars count from 0, so a grade of 3 fills stars 0, 1 and 2 and leaves the rest
            // empty. They stand 26 apart: at 32, 58, 84 and so on.
            const char* const picture = star < bounty.grade ? "public/star.png" : "public/star_empty.png";
            if (Sprite* const sprite = place(this, Sprite::create(picture), {32 + 26 * float(star), 24}))
                sprite->setScale(0.68f);
        }
    }

private:
    static Seal sealOf(const award_task_info_t& bounty) {
        // Acceptance and completion are kept apart: a bounty stays accepted when its goal is
        // reached, and progress alone tells whether it can be handed in.
        if (bounty.state == wantedAccepted) return isBountyMet(bounty) ? Seal::toHandIn : Seal::ongoing;
        return bounty.state == wantedHandedIn ? Seal::handedIn : Seal::none;
    }
};

// Draws the bounties from UserDataEx, which the replies change. Opening shows what is already
// there, renewal asks the server for the list, and GET_WANTED_TASK_LIST draws it again. Each
// drawing chooses a row, and selectTask then sets selectedId, the details and the two buttons. The
// buttons look up the bounty by that id when tapped, and its state then decides what they do.
class CCBWantedTaskLayer : public LayoutPanel<CCBWantedTaskLayer, GrayLayer>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "CCBTaskResource/CCBWantedTaskLayer.ccbi";

private:
    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(ListBox, Rows)
    CCB_NODES(ItemInfoControl, node_item_info)
    CCB_NODES(Node, Motto, info_panel, node_count, RaiseHintPlace, MoreHintPlace)
    CCB_NODES(Label, LblTitle, lblName, LblProgress, left_task_count, refresh_tip)
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ControlButton, btnLeft, btnRight)
    CCB_SELECTORS(onLeftClick, onRightClick, onRefresh)
    CCB_OBSERVE("GET_WANTED_TASK_LIST", refreshTaskList)
    CCB_RENEW(showMoreHint(); OnlineManager::sharedManager()->userGetWantedTaskList())

    void loadLayer() override {
        // Added once, since its text does not depend on the player. showButtons decides whether
        // its place is seen.
        addHint(RaiseHintPlace, raiseHint(), {this, &CCBWantedTaskLayer::onUpVipClick});
        touch(Priority::routedPanel, bountyButtonPriority);
        node_item_info->loadView({ItemId::gold, ItemId::silver}, getPrority(), true);
        refresh_tip->text = formatLocalString("CCBWantedTaskLayer_tip_5", Bounty::refreshGold);
        showBounties();
    }

    static std::string raiseHint() {
        return formatLocalString("CCBWantedTaskLayer_tip_4", Bounty::raiseVipLevel);
    }

    void showMoreHint() {
        // This hint depends on the VIP level and is made anew at each renewal, so the former one
        // has to go first or the two would lie on each other.
        MoreHintPlace->removeAllChildren();
        addHint(MoreHintPlace, getTaskDescForVip(), {this, &CCBWantedTaskLayer::onShowVipTip});
    }

    static void addHint(Node* where, const std::string& text, Callback<Node*> onTap) {
        QzLblButton* const hint =
            place(where, QzLblButton::create(text, Fonts::bold, 18, bountyButtonPriority), {});
        hint->setColor(Colors::yellow);
        hint->setLine(true, 2);
        hint->onTouchEnd = std::move(onTap);
    }

    void onExit() override {
        post("HAS_DAILY_NOTE");
        GrayLayer::onExit();
    }

    // The tabs

    void onSelectTab(int) override {
        // Existing tabs mean that the panel has been set up already; going on would add them a
        // second time.
        if (Tabs->getTab(wantedTasksTab)) return;

        Motto->visible = false;
        Tabs->addTab(acceptedTasksTab, "CCBMainTaskLayer_tip_1");
        Tabs->addTab(offeredTasksTab, "CCBMainTaskLayer_tip_2");
        Tabs->addTab(wantedTasksTab, "CCBMainTaskLayer_tip_3");
        Tabs->select(wantedTasksTab);
        // Set only after the select above. Otherwise choosing the board's own tab could run
        // selectLayer, which opens the tasks' panel in place of this one.
        Tabs->onSelect = {this, &CCBWantedTaskLayer::selectLayer};
    }

    void selectLayer(int tab) {
        Node* const tasks =
            SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::mainTasks, ShowSubLayerType::replace);
        // The number of the tab goes along, so that the other panel opens on the one that was
        // tapped.
        if (auto* const routed = dynamic_cast<RoutedPanel*>(tasks)) routed->onSelectTab(tab);
    }

    // What it shows

    void refreshTaskList() {
        showBounties();

        const UserDataEx* const ex = UserDataEx::shareInstance();
        // An empty list would also satisfy the comparison, as 0 equals 0, and would ask for new
        // bounties before any have come.
        const bool isUsedUp =
            !ex->wantedTasks.empty() && countBounties(wantedHandedIn) == std::ssize(ex->wantedTasks);
        // When all are handed in and accepts are left, new ones are requested without the price
        // check that onRefresh makes. It hangs on the note and not on showBounties, so merely
        // opening the panel does not send it.
        if (isUsedUp && ex->wantedAcceptsLeft != 0) OnlineManager::sharedManager()->userRefreshWantedTask();
    }

    void showBounties() {
        const UserDataEx* const ex = UserDataEx::shareInstance();
        // Read before the group is replaced. The place is kept and not the id, because a refresh
        // may bring entirely different bounties. Without a group, or with a negative index, it is
        // the first.
        const int selected = rowGroup ? std::max(rowGroup->getSelectIndex(), 0) : 0;

        rowGroup = QzGroup::create();
        rowGroup->onSelect = {this, &CCBWantedTaskLayer::selectTask};
        Rows->fill(ex->wantedTasks | std::views::values, [this](const award_task_info_t& bounty) -> Node* {
            const AwardTaskConfig_t* const conf = GameData::getAwardTaskConfig(bounty.task_id);
            // Id 0 is passed over silently, while any other id without configuration is logged.
            // Neither gets a row.
            if (!conf && bounty.task_id != 0) logLine("task config error or server data error!");
            if (!conf) return nullptr;
            auto* const row = new WantedtemCell(bounty, *conf);
            rowGroup->addBtn(row);
            return row;
        });

        const auto& rows = rowGroup->getButtons();
        info_panel->visible = !rows.empty();
        // The old place is cut to the new length: with place 3 kept and two rows left, the row at
        // index 1 is chosen. The check for empty rows guards the subtraction from wrapping round.
        if (!rows.empty()) rowGroup->btnTouch(rows[std::min<std::size_t>(selected, rows.size() - 1)]);

        const bool hasMore = ex->wantedAcceptsLeft != 0;
        left_task_count->text = std::to_string(ex->wantedAcceptsLeft);
        node_count->visible = hasMore;
        // The count and the hint take turns: once no accepts are left, the hint on the daily
        // allowance appears in place of the number.
        MoreHintPlace->visible = !hasMore;
    }

    void selectTask(Node* row) {
        selectedId = row->tag;
        const award_task_info_t* const bounty = findBounty(selectedId);
        const AwardTaskConfig_t* const conf = GameData::getAwardTaskConfig(selectedId);
        // The details and buttons stay as they were when either is missing, though selectedId has
        // already moved on.
        if (!bounty || !conf) return;

        LblTitle->text = conf->name;

        lblName->text = conf->desc;
        LblProgress->text = formatText("[%d/%d]", bounty->progress, bounty->goal);
        LblProgress->color = isBountyMet(*bounty) ? Color{30, 120, 40} : Color{170, 40, 30};
        Rewards->show(payOf(*bounty, *conf));
        showButtons(*bounty);
    }

    void showButtons(const award_task_info_t& bounty) {
        const bool hasMore = UserDataEx::shareInstance()->wantedAcceptsLeft != 0;
        const bool mayRaise = UserData::sharedInstance()->getVipLevel() >= Bounty::raiseVipLevel;
        // Raising is for bounties not yet accepted and below full stars. It cannot hold together
        // with isUnderWay, which needs the accepted state, so the left button can serve both.
        const bool isRaisable = hasMore && bounty.state == wantedOffered && bounty.grade < Bounty::mostStars;
        const bool isUnderWay = bounty.state == wantedAccepted && !isBountyMet(bounty);

        RaiseHintPlace->visible = isRaisable && !mayRaise;
        // The left button either raises or rushes. A player whose VIP level is too low to raise
        // sees the hint in its place. Once the goal is met there is nothing to rush, and the
        // button goes.
        btnLeft->visible = (isRaisable && mayRaise) || (hasMore && isUnderWay);
        btnLeft->setTitle(isUnderWay ? formatLocalString("CCBWantedTaskLayer_tip_20",
                                                         UserData::getShortNum(Bounty::rushSilver))
                                     : formatLocalString("CCBWantedTaskLayer_tip_17", Bounty::raiseGold));

        btnRight->visible = hasMore;
        btnRight->enabled = bounty.state != wantedHandedIn;
        // The last case left over is an accepted bounty whose goal is met. The choice must agree
        // with onRightClick, which decides by the same state and progress, or the title would
        // promise something else.
        btnRight->setTitle(getLocalString(bounty.state == wantedOffered    ? "CCBWantedTaskLayer_tip_18"
                                          : bounty.state == wantedHandedIn ? "CCBWantedTaskLayer_tip_22"
                                          : isUnderWay                     ? "CCBWantedTaskLayer_tip_21"
                                                                           : "CCBWantedTaskLayer_tip_19"));
    }

    // Its buttons. The replies' handlers take the prices and give the pay.

    void onLeftClick() {
        OnlineManager* const online = OnlineManager::sharedManager();
        const award_task_info_t* const bounty = findBounty(selectedId);
        // The bounty may have left the list since the row was drawn, so a missing one is told to
        // the player and nothing is sent.
        if (!bounty) return showLocalTip("CCBWantedTaskLayer_tip_7");

        // Any state but offered falls to the rush. That relies on showButtons, which shows this
        // button otherwise only for a bounty under way.
        if (bounty->state == wantedOffered) {
            if (checkPrice({ItemId::gold, Bounty::raiseGold}, "CCBWantedTaskLayer_tip_10"))
                online->userUpgradeWantedTask(selectedId);
        } else if (checkPrice({ItemId::silver, Bounty::rushSilver}, "CCBWantedTaskLayer_tip_11")) {
            rushing.send([&] { return online->userSetWantedTaskFinish(selectedId); },
                         {this, [](CCBWantedTaskLayer*) { EffectResource::spriteWithFrameAnim(21); }});
        }
    }

    void onRightClick() {
        const award_task_info_t* const bounty = findBounty(selectedId);
        if (!bounty) return showLocalTip("CCBWantedTaskLayer_tip_7");

        // An accepted bounty is claimed when its goal is met and followed when it is not. One
        // already handed in does not come this far, as showButtons disables the button for it.
        if (bounty->state == wantedOffered) accept(selectedId);
        else if (isBountyMet(*bounty)) OnlineManager::sharedManager()->userFinishWantedTask(selectedId, 0);
        else follow(selectedId);
    }

    void accept(int id) {
        // Bounties already accepted are held against the accepts left: with 2 left and 1 accepted
        // another can be taken, with 2 accepted it is refused.
        if (UserDataEx::shareInstance()->wantedAcceptsLeft <= countBounties(wantedAccepted))
            return showLocalTip("CCBWantedTaskLayer_tip_12");
        accepting.send([id] { return OnlineManager::sharedManager()->userAcceptWantedTask(id); },
                       {this, [](CCBWantedTaskLayer*) { EffectResource::spriteWithFrameAnim(20); }});
    }

    // The way may lead to a panel; closing that leads to the town.
    static void follow(int id) {
        // This closes the board itself too, so the method is static and has the id by value.
        // Nothing after this line may use the panel.
        SubLayerManager::getInstance()->removeAllSubLayers();

        UserDataEx* const ex = UserDataEx::shareInstance();
        // Both the id and the flag are set before the way is sought. The flag marks the followed
        // task as a bounty, and following a story task clears it.
        ex->setWantedTask(id);
        ex->setIsWantedTask(true);
        GameManager::sharedInstance()->wantedTaskFindRoad(id);
    }

    void onRefresh() {
        // Asked before the price, so that a player who could not accept any new bounty is not led
        // to pay for seeing others.
        if (UserDataEx::shareInstance()->wantedAcceptsLeft == 0)
            return showLocalTip("CCBWantedTaskLayer_tip_13");
        if (checkPrice({ItemId::gold, Bounty::refreshGold}, "CCBWantedTaskLayer_tip_15"))
            OnlineManager::sharedManager()->userRefreshWantedTask();
    }

    void onUpVipClick() {
        // Repeats the text of the hint that was tapped, and confirming leads to the same
        // privileges as the other hint.
        QzTopLayer::getInstance()->showOKCancelMsgBox(raiseHint(),
                                                      Align::centre,
                                                      {},
                                                      getLocalString("CCBWantedTaskLayer_tip_6"),
                                                      getLocalString("default_cancel_text"),
                                                      {this, &CCBWantedTaskLayer::onShowVipTip});
    }

    // Pushed, so that closing the privileges returns to the board.
    void onShowVipTip() { showVipPrivileges(ShowSubLayerType::push); }

    Ref<QzGroup> rowGroup;
    int selectedId = 0;
    PendingRequest accepting{Cmd::acceptWantedTask, "ACCEPT_WANTED_TASK_COMPLETE_NOTE"};
    // Rushing waits for the note of the list itself, the same one that makes refreshTaskList draw
    // the bounties again.
    PendingRequest rushing{Cmd::rushWantedTask, "GET_WANTED_TASK_LIST"};
};
} // namespace

CCB_PANEL(CCBWantedTaskLayer);
