// The board of the events that the server publishes: an overview, and a tab for each. Most events are a list
// of rewards, which stands here; the others have a page of their own.

#include "Community/Activity/EventPage.h"
#include "Community/Control/ClaimRow.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Community/Control/TabWindow.h"
#include "Community/MenuTag.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/EventRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/timers.h"

#include <set>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// The game's own words for the kinds that it knows; the server's for any other.
std::string titleOf(const EventPage::Heading& heading) {
    const std::string& own = getLocalString(formatText("event_title_%d", heading.bulletin_id));
    return own.empty() ? heading.title.str() : own;
}

class RewardListPage : public LayoutPanel<RewardListPage, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/RewardListPage.ccbi";

    void setContent(const Heading& heading, const Lines& received) override {
        kind = heading.bulletin_id;
        lines = received;
        showEventHeader(this, heading);
        if (kind == EventKind::loginDays)
            LblCount->text = formatLocalString("str_current_logins_days", heading.button_text);
        if (isTotal() && !lines.empty()) {
            const char* const key = kind == EventKind::consumeTotal ? "txt_has_gold_2" : "txt_has_gold_1";
            LblCount->text = formatLocalString(key, UserData::getShortNum(lines.front().progress));
        }
        if (LblCount->text.empty()) Rows->setContentSize({680, 408});
        showRows();
    }

private:
    CCB_NODES(Label, LblCount)
    CCB_NODES(ListBox, Rows)

    bool isTotal() const {
        return kind == EventKind::rechargeTotal || kind == EventKind::consumeTotal ||
               kind == EventKind::feedback;
    }

    // 0 for an event that only shows what there is.
    u32 claimType() const {
        switch (kind) {
        case EventKind::feedback:
            return EventRules::feedbackClaim;
        case EventKind::limitedPurchase:
            return PlatformBonusType::goldPackage;
        case EventKind::rechargeTotal:
            return EventRules::rechargeClaim;
        case EventKind::consumeTotal:
            return EventRules::consumeClaim;
        case EventKind::loginDays:
            return PlatformBonusType::loginDays;
        }
        return 0;
    }

    // What can be claimed comes first, and what was claimed last.
    void showRows() {
        std::vector<ClaimRow*> rows;
        for (const u32 status : {EventRules::claimable, EventRules::notReached, EventRules::claimed})
            for (u32 number = 1; number <= lines.size(); ++number)
                if (std::min<u32>(lines[number - 1].status, EventRules::claimed) == status)
                    rows.push_back(createItem(number));
        showClaimRows(Rows, rows);
    }

    ClaimRow* createItem(u32 number) {
        ClaimRow* const row = ClaimRow::create();
        if (!row) return nullptr;
        const bulletin_node_t& line = lines[number - 1];
        const bool isClaimed = line.status >= EventRules::claimed;
        const bool isBought = isClaimed && kind == EventKind::limitedPurchase;
        const auto setGoal = [row](const char* emblem, u32 figure, const char* key, const auto&... more) {
            row->setGoal(formatText("BonusNew/goal_%s.png", emblem),
                         UserData::getShortNum(figure),
                         formatLocalString(key, figure, more...));
        };

        switch (kind) {
        case EventKind::feedback:
        case EventKind::rechargeTotal:
            setGoal("gold", line.threshold, "txt_new_sliver_range");
            break;
        case EventKind::consumeTotal:
            setGoal("spend", line.threshold, "txt_new_re_cost_sliver");
            break;
        case EventKind::limitedPurchase:
            setGoal("gold", line.id, "event_price");
            row->BtnGet->setLbl(getLocalString(isBought ? "MallItemCell_tip_15" : "word_buy"));
            row->BtnGet->isHarmless = false;
            row->Rewards->price = QzTips::noPrice;
            break;
        case EventKind::weeklyOffers:
            row->setGoal("BonusNew/goal_day.png",
                         {},
                         getLocalString(formatText("event_weekday_%d", std::min(number, 7u))));
            break;
        case EventKind::vipGifts:
            setGoal("vip",
                    number,
                    "txt_new_reward_for_vip",
                    std::min(line.progress, line.threshold),
                    line.threshold);
            break;
        case EventKind::loginDays:
            setGoal("day", line.id, line.id == 1 ? "event_login_day" : "event_login_days");
            break;
        }

        if (kind == EventKind::weeklyOffers || kind == EventKind::vipGifts) row->Rewards->showRecipe(line.id);
        else row->Rewards->show(line.items);
        row->setState(claimStateOf(isClaimed && !isBought, line.status == EventRules::claimable),
                      {this, [number](RewardListPage* self) { self->onGet(number); }},
                      getLocalString(isBought ? "CCBLimitShop_tip_12" : "txt_new_re_no_fit_tip"));
        row->BtnGet->visible = claimType() != 0;
        return row;
    }

    void onGet(u32 number) {
        Price price;
        if (kind == EventKind::limitedPurchase) price = {{ItemId::gold, lines[number - 1].id}};
        if (!price.empty() && !checkPrice(price.front(), "txt_new_lose_in_sliver")) return;
        claiming.send(claimType(), number, {this, &RewardListPage::getBonusSucc}, {}, price);
    }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        QzTopLayer::getInstance()->ShowRewards(reply.items);
        lines[reply.bonus_id - 1].status = EventRules::claimed;
        showRows();
        post("BULLETIN_INFO_REFRESH", int(reply.bonus_id));
    }

    u32 kind = 0;
    Lines lines;
    PendingClaim claiming;
};

// An event in the overview.
class EventBlock : public LayoutPanel<EventBlock, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/EventBlock.ccbi";

    void show(const EventPage::Heading& heading) {
        endDate = heading.end_date;
        isEndless = EventPage::isEndless(heading);
        Emblem->setPicture(formatText("CCBAcitveResource/event_%d.png", heading.bulletin_id));
        LblTitle->text = heading.title.str().empty() ? titleOf(heading) : heading.title.str();
        LblAbout->setText(EventPage::descriptionOf(heading));
        makeRoom();
        updateTimeTxt();
        schedule(this, &EventBlock::updateTimeTxt, every(1));
    }

private:
    CCB_NODES(Node, Frame)
    CCB_NODES(Sprite, Emblem)
    CCB_NODES(Label, LblTitle, LblTime)
    CCB_NODES(ColorLabelTTF, LblAbout)

    // The layout has room for two lines.
    void makeRoom() {
        const float more = std::max(LblAbout->getContentSize().height - 56, 0.f);
        setContentSize({getContentSize().width, getContentSize().height + more});
        for (Node* child : getChildren()) child->position.y += more;
        LblAbout->position.y -= more / 2;
        Frame->setContentSize(getContentSize());
        Frame->position = getContentSize().centre();
    }

    void updateTimeTxt() {
        int days = 0, hours = 0, minutes = 0, seconds = 0;
        const i64 left = std::min<i64>(EventPage::secondsUntilEndOf(endDate), INT32_MAX);
        CommonUtility::decodeDiffSeconds(int(left), days, hours, minutes, seconds);
        LblTime->text = isEndless   ? getLocalString("str_forever")
                        : left <= 0 ? getLocalString("str_activity_for_allInfo_is_over_time")
                        : days > 0
                            ? formatLocalString("str_activity_for_allInfo_over_time", days, hours, minutes)
                            : formatLocalString("daily_recharge_time_down_hours", hours, minutes);
    }

    u32 endDate = 0;
    bool isEndless = false;
};

class CCBBulletinBoardLayer : public LayoutPanel<CCBBulletinBoardLayer, TabWindow> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBBulletinBoard.ccbi";

    // The tabs may still be on their way.
    void selectActivity(int kind) override {
        if (!showTab(kind)) Global::_bulletin_tab_index = kind;
    }

    void showPage(Page page) override {
        if (page == Page::prayer) selectActivity(EventKind::prayer);
    }

private:
    CCB_SELECTOR_AS("onClose", onCloseBoard)
    CCB_SELECTORS(onAddGold, onAddMoney)
    CCB_OBSERVE("USER_GET_ONE_ACTIVITY_BULLETIN_INFO_LIST_NOTE", onGetAllActivityInfo)
    CCB_OBSERVE("USER_GET_ACTIVITY_BULLETIN_INFO_NOTE", onGetBulletinInfo)
    CCB_OBSERVE("USER_GET_ONE_ACTIVITY_BULLETIN_INFO_NOTE", onGetBulletinInfoDetail)
    CCB_OBSERVE("BULLETIN_INFO_REFRESH", onRefreshInfo)
    CCB_RENEW(askForEvents())

    void loadLayer() override { showFirstTab(); } // its tabs are still to come

    void askForEvents() {
        online.userGetActivityBulletinInfoList(0);
        online.userGetActivityBulletinInfo();
        if (getShownTab() > int(EventKind::overview)) online.userGetOneActivityBulletinInfo(getShownTab());
    }

    void onGetAllActivityInfo(const cli_user_get_bullentin_show_list_out* reply) {
        if (!reply) return;
        overview = reply->heads;
        for (std::size_t index = 0; index < std::min(reply->heads.size(), reply->groups.size()); ++index)
            takeLines(reply->heads[index].bulletin_id, reply->groups[index]);
        if (getShownTab() == EventKind::overview) showAllInfo();
        refreshMarks();
    }

    // Not every server fills the status of the sums of gold: what he has claimed stands in his own words.
    void takeLines(u32 kind, const EventPage::Lines& received) {
        EventPage::Lines& lines = linesByKind[kind] = received;
        if (kind != EventKind::rechargeTotal && kind != EventKind::consumeTotal) return;
        const UserDataEx& ex = *UserDataEx::shareInstance();
        const u32 word = kind == EventKind::rechargeTotal ? ex.rechargeActivity : ex.consumeActivity;
        for (std::size_t index = 0; index < lines.size(); ++index) {
            bulletin_node_t& line = lines[index];
            if (hasBit(bitField(word, 0, 8), index)) line.status = EventRules::claimed;
            else if (line.status == EventRules::notReached && line.progress >= line.threshold)
                line.status = EventRules::claimable;
        }
    }

    void onGetBulletinInfo(const cli_user_get_activity_bulletin_out* reply) {
        if (!reply) return;
        std::vector<EventPage::Heading> headings = reply->heads;
        std::ranges::stable_partition(
            headings, [](auto& heading) { return heading.bulletin_id == EventKind::godOfWealth; });

        if (!overview.empty()) addTab({EventKind::overview, "event_title_0", "", {}, TabColumn::Mark::fresh});
        addTab({EventKind::doubleExp, nullptr}); // only the town's clock leads there, listed or not
        running.clear();
        for (const EventPage::Heading& heading : headings) {
            const u32 kind = heading.bulletin_id;
            if (kind < 1 || kind > EventKind::last || heading.list_state == EventRules::isOver) continue;
            running.insert(kind);
            addTab({int(kind),
                    "",
                    pageClassOf(kind),
                    [this, kind] { return hasGift(kind); },
                    heading.mark <= 3 ? TabColumn::Mark(heading.mark) : TabColumn::Mark::none,
                    "",
                    [this, kind] { return running.contains(kind); }},
                   titleOf(heading));
        }
        offerTabs();
        if (getShownTab() != TabColumn::none) return;
        if (!showTab(Global::_bulletin_tab_index) && !showTab(EventKind::overview)) showFirstTab();
    }

    static const char* pageClassOf(u32 kind) {
        static constexpr std::pair<u32, const char*> pages[] = {
            {EventKind::treasureBowl, "CCBTreasureBowl"},
            {EventKind::share, "CCBShareActivityLayer"},
            {EventKind::doubleExp, "CCBDoubleExp"},
            {EventKind::prayer, "CCBPray"},
            {EventKind::invitation, "CCBBonusInvite"},
            {EventKind::giftExchange, "CCBGiftExchangeLayer"},
            {EventKind::godOfWealth, "CCBGodOfWeathLayer"},
            {EventKind::troubleHero, "CCBTroubleHeroRecharge"},
        };
        for (const auto& [itsKind, page] : pages)
            if (itsKind == kind) return page;
        return "RewardListPage";
    }

    bool hasGift(u32 kind) {
        using namespace EventKind;
        if (kind == invitation) return UserDataEx::shareInstance()->hasInviteBonus();
        const bool isFree = kind == feedback || kind == rechargeTotal || kind == consumeTotal ||
                            kind == loginDays || kind == troubleHero ||
                            (kind == godOfWealth && isBagAboutToGo());
        return isFree &&
               std::ranges::count(linesByKind[kind], EventRules::claimable, &bulletin_node_t::status) > 0;
    }

    // The god of wealth's line is claimable on each of his days. But he counts only until the bag is opened,
    // so nothing calls for that before the last one.
    bool isBagAboutToGo() {
        const EventPage::Lines& bag = linesByKind[EventKind::godOfWealth];
        const bool isEmpty = bag.empty() || (bag.front().threshold == 0 && bag.front().progress == 0);
        return !isEmpty && std::ranges::any_of(overview, [](const EventPage::Heading& heading) {
            return heading.bulletin_id == EventKind::godOfWealth &&
                   heading.end_date == UserDataEx::shareInstance()->lastLoginDate;
        });
    }

    Node* makePage(const Tab& tab) override {
        Global::_bulletin_tab_index = tab.id;
        if (tab.id == EventKind::overview) showAllInfo();
        else online.userGetOneActivityBulletinInfo(tab.id);
        return nullptr;
    }

    void showAllInfo() {
        if (!getPage()) setPage(ListBox::create(pageSize, buttonPriority));
        static_cast<ListBox*>(getPage())->fill(overview, [](const EventPage::Heading& heading) {
            EventBlock* const block =
                heading.list_state == EventRules::isOver ? nullptr : EventBlock::create();
            if (block) block->show(heading);
            return block;
        });
    }

    void onGetBulletinInfoDetail(const cli_user_get_one_bulletin_info_out* reply) {
        if (!reply || int(reply->bulletin.head.bulletin_id) != getShownTab()) return;
        const EventPage::Heading& heading = reply->bulletin.head;
        if (heading.list_state == EventRules::isOver) return sayItIsOver(heading.bulletin_id);

        takeLines(heading.bulletin_id, reply->nodes);
        if (!getPage()) setPage(CCBDefine::createCCBNode(pageClassOf(heading.bulletin_id)));
        if (auto* const event = dynamic_cast<EventPage*>(getPage())) {
            event->setContent(heading, linesByKind[heading.bulletin_id]);
            setButtonPriorities(getPage(), buttonPriority);
        }
        refreshMarks();
    }

    void sayItIsOver(u32 kind) {
        std::erase_if(overview, [kind](auto& heading) { return heading.bulletin_id == kind; });
        running.erase(kind);
        Global::_bulletin_tab_index = TabColumn::none; // or the fresh board would say it again
        showTab(firstTab());
        offerTabs();
        QzTopLayer::getInstance()->showOKMsgBox(
            getLocalString("str_current_activity_has_done"),
            Align::centre,
            {},
            getLocalString("str_known"),
            {this, [](CCBBulletinBoardLayer*) { EventPage::reloadBoard(); }});
    }

    void onRefreshInfo(const int* number) {
        EventPage::Lines& lines = linesByKind[getShownTab()];
        if (number && *number >= 1 && *number <= std::ssize(lines))
            lines[*number - 1].status = EventRules::claimed;
        if (getShownTab() == EventKind::doubleExp) showTab(EventKind::doubleExp);
        post("HAS_DAILY_NOTE");
    }

    void onAddGold() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::recharge, ShowSubLayerType::push);
    }
    void onAddMoney() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::worldMap, ShowSubLayerType::push);
    }

    void onCloseBoard() {
        Global::_bulletin_tab_index = TabColumn::none;
        removeFromParent();
    }

    OnlineManager& online = *OnlineManager::sharedManager();
    std::set<u32> running; // the events that have a tab
    std::vector<EventPage::Heading> overview;
    std::map<u32, EventPage::Lines> linesByKind;
};

} // namespace

CCB_PANEL(RewardListPage)
CCB_PANEL(CCBBulletinBoardLayer)
