// Around the temple: its page in the hub, its rewards for waves and for the week's rank, and that ranking.

#include "Community/Control/CCBIntroduction.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Raid.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/ArenaRules.h"
#include "Rules/PastimeRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

#include <ranges>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

void showTempleRules(kIntroductionType kind) {
    if (auto* const rules = QzTopLayer::getInstance()->showPopup<CCBIntroduction>(true))
        rules->setContent(kind, -100);
}

// The temple's page in the hub: sample prizes, turning lights, and the ways to the temple and to
// its rules.
class CCBDharmaInfo : public LayoutPanel<CCBDharmaInfo, Node> {
public:
    static constexpr auto layoutFile = "CCBLimiteLessMission/CCBDharmaInfo.ccbi";

private:
    CCB_NUMBERED(ItemView, Prize, 1, 6)
    CCB_NUMBERED(Node, Light, 1, 4)
    CCB_SELECTORS(onGo, onDetail)

    void loadLayer() override {
        // Prize counts from 1, so place is raised before each use. The six ids fill slots 1 to 6
        // exactly, and a seventh would need another slot in the layout.
        for (int place = 0; const u32 itemId : {102022, 102015, 102028, 30626, 21101, 2})
            Prize[++place]->setItem(itemId, 0);
        // Half a turn in five seconds, repeated without end.
        for (Node* light : Light) light->runAction(Act::forever(Act::rotateBy(5, 180)));
    }

    void onGo() {
        if (UserDataEx::shareInstance()->isFuncEnabled(Function::temple, true))
            GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::temple, ShowSubLayerType::push);
    }

    void onDetail() { showTempleRules(kIntroductionType::temple); }
};

// The reward window, with a tab for waves and one for the week's rank. Both are drawn from the
// same reply, kept in run, and kind decides how its fields are read. After a claim the state is
// asked for again, and its reply either redraws the cells or, while claimsAll is set, sends the
// next claim.
class CCBDharmaReward : public LayoutPanel<CCBDharmaReward, GrayLayer>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "CCBLimiteLessMission/CCBDharmaReward.ccbi";

    // Goes through the tabs, so that the lit tab and kind cannot part; an unknown kind changes
    // nothing.
    void onSelectTab(int kind) override { Tabs->select(kind); }

private:
    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(ListBox, Tiers)
    CCB_NODES(ControlButton, btnGet)
    CCB_SELECTORS(onInfo, onGet)
    CCB_OBSERVE("GET_KILLMONSTER_NOTE", onGetOnlineInfo)
    CCB_RENEW(ask())
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void loadLayer() override {
        touch(-30, -50);
        // Must be set before the select() below, whose call to selectTab() is what sets up the
        // first view.
        Tabs->onSelect = {this, &CCBDharmaReward::selectTab};
        Tabs->addTab(Temple::wavePrize, "temple_tab_waves");
        Tabs->addTab(Temple::weekPrize, "temple_tab_week");
        Tabs->select(Temple::wavePrize);
    }

    void selectTab(int selected) {
        kind = selected;
        // A run of claims ends with the change of tab; otherwise the next reply would go on
        // claiming for the new kind.
        claimsAll = false;
        // An empty list also tells onGetOnlineInfo() that the view has just opened and should
        // scroll.
        Tiers->setCells({});
        // A week has one rank and so one prize, which is taken by a tap on its cell.
        btnGet->visible = kind == Temple::wavePrize;
        renew();
    }

    void ask() { online.userGetTempleActivityInfo(); }

    bool isReached(u32 tier) const {
        // For waves, every tier up to the one reached counts: wave 7 reaches tiers 1 to 7. For the
        // week only the tier equal to the rank does, so rank 3 reaches tier 3 alone, and rank 0
        // reaches none.
        return kind == Temple::wavePrize ? tier <= run.wave : tier == run.week_rank;
    }
    bool isClaimed(u32 tier) const {
        // Tier 1 is bit 0, so a wave value of 5, binary 101, means that tiers 1 and 3 are claimed.
        // The week has a single flag for all ranks, and isReached() ties it to the player's own.
        return isReached(tier) && (kind == Temple::wavePrize ? hasBit(run.wave_prizes_claimed, tier - 1)
                                                             : run.week_prize_claimed);
    }
    u32 firstClaimable() const {
        // With wave 4 reached and tiers 1 and 2 claimed this gives 3. Tiers start at 1, which
        // leaves 0 free to mean that nothing waits.
        for (u32 tier = 1; tier <= Temple::waves; ++tier)
            if (isReached(tier) && !isClaimed(tier)) return tier;
        return 0;
    }

    void onGetOnlineInfo(const cli_user_get_temple_activity_info_out* reply) {
        if (!reply) return;
        run = *reply;
        // While claiming all, each new state sends the next claim and skips the redraw; the cells
        // are filled again once nothing is left.
        if (claimsAll && firstClaimable()) return claim(firstClaimable());
        // Ends the run and shows one tip for all of its claims.
        if (std::exchange(claimsAll, false)) showLocalTip("txt_damoyuan_has_get_success");

        // Read before the fill, after which the list is no longer empty. Later replies then leave
        // the player's scroll position alone.
        const bool opens = Tiers->isEmpty();
        // iota leaves out its end, hence the + 1 for the last tier to be included.
        Tiers->fill(std::views::iota(1u, Temple::waves + 1), [this](u32 tier) { return createNode(tier); });
        const u32 ofInterest = kind == Temple::weekPrize ? run.week_rank : firstClaimable();
        // Tiers count from 1 and rows from 0: with 3 columns, tier 8 is in row (8 - 1) / 3 = 2.
        if (opens && ofInterest > 0) Tiers->scrollToRow(int(ofInterest - 1) / Tiers->columns);
    }

    // Builds the cell of one tier from the current run and kind. A lit frame means reached and a
    // grey caption means claimed; a tier that is reached but unclaimed also glows and can be
    // tapped.
    Node* createNode(u32 tier) {
        Node* const cell = Node::create();
        cell->setContentSize({114, 128});
        addNinePatch(
            cell, isReached(tier) ? "public/row_light.png" : "public/row.png", 12, {57, 64}, {114, 128});
        const char* const key = kind == Temple::wavePrize ? "CCBDharmaReward_tip_1" : "CCBDharmaReward_tip_2";
        addLabel(
            cell, formatLocalString(key, tier), 19, {57, 110}, isClaimed(tier) ? Colors::grey : Colors::gold);

        const SwapItem_t* const recipe = GameData::getSwapItem(Temple::prizeRecipe(kind, tier));
        // Without a recipe there is no prize to draw, and the cell keeps just its frame and
        // caption.
        if (!recipe || recipe->itemsOut.empty()) return cell;
        const bool waits = isReached(tier) && !isClaimed(tier);
        ItemView* const view = place(cell, ItemView::create(0), {57, 50});
        // tier is captured by value, because the tap comes long after this call has returned.
        if (waits) view->onTap = {this, [tier](CCBDharmaReward* self) { self->claim(tier); }};
        view->setItem(recipe->itemsOut.front().item_id, recipe->itemsOut.front().count);

        if (isClaimed(tier)) place(cell, Sprite::create("public/claimed_slot.png"), view->position);
        if (Sprite* glow =
                waits ? place(cell, Sprite::create("public/public_bag_frame_sele.png"), view->position)
                      : nullptr) {
            // For a second the frame swells to 1.09 and fades out; then it jumps back to 0.95 at
            // full opacity and starts over.
            glow->runAction(
                Act::forever(Act::sequence({Act::together({Act::scaleTo(1, 1.09f), Act::fadeOut(1)}),
                                            Act::scaleTo(0.01, 0.95f),
                                            Act::fadeTo(0, 255)})));
        }
        return cell;
    }

    void onGet() {
        // Set before the first claim is sent, since the handlers of its reply go by it. Only that
        // claim is sent here, and the rest follow one by one from onGetOnlineInfo().
        claimsAll = firstClaimable() != 0;
        if (claimsAll) claim(firstClaimable());
        else QzTopLayer::getInstance()->ShowTip(getLocalString("CCBDharmaReward_tip_3"));
    }

    // Both a tapped cell and the button for all come through here, and the prize kind is that of
    // the tab on view.
    void claim(u32 tier) {
        claiming.send([&] { return online.userGetTempleActivityPrize(kind, tier); },
                      {this, &CCBDharmaReward::getBonusSucc});
    }

    void getBonusSucc() {
        // In a run of claims the tip is held back until the last one, so that it does not show
        // after each.
        if (!claimsAll) showLocalTip("txt_damoyuan_has_get_success");
        // run is not changed by hand after a claim; the reply to this request brings the new
        // claimed state.
        online.userGetTempleActivityInfo();
    }

    void onRefused(const Refusal* refusal) {
        // The note tells of any refused command, so those of others are passed over.
        if (!refusal || refusal->command != Cmd::getTemplePrize) return;
        // Without this, the next state would send the refused claim again, as its tier still
        // counts as claimable.
        claimsAll = false;
        if (refusal->denies(Cmd::getTemplePrize)) online.userGetTempleActivityInfo();
    }

    void onInfo() { showTempleRules(kIntroductionType::templeRanking); }

    OnlineManager& online = *OnlineManager::sharedManager();
    cli_user_get_temple_activity_info_out run;
    // Serves as the tab's id, as the prize kind in the request and as the key to the recipe, so
    // all three must use the same values.
    u32 kind = Temple::wavePrize;
    bool claimsAll = false; // each state that comes leads to the next claim
    PendingRequest claiming{Cmd::getTemplePrize, "GET_DHARMA_REWARD_NOTE"};
};

// The week's best in the temple. Nothing in the game opens it.
class CCBDharmaRank : public LayoutPanel<CCBDharmaRank, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBLimiteLessMission/CCBDharmaRank.ccbi";

private:
    CCB_NUMBERED(Sprite, Head, 1, 3)
    CCB_NUMBERED(Label, LblTop, 1, 3)
    CCB_NODES(ListBox, Rows)
    CCB_NODES(Label, LblOwn)
    CCB_SELECTORS(onGet)
    CCB_OBSERVE("GET_USER_RANK_NOTE", onGetOnlineRankInfo)
    CCB_OBSERVE("GET_KILLMONSTER_NOTE", onGetOnlineInfo)
    CCB_RENEW(OnlineManager::sharedManager()->userGetRankInfo(RankKind::temple))
    CCB_RENEW(OnlineManager::sharedManager()->userGetTempleActivityInfo())

    void loadLayer() override { touch(Priority::routedPanel, -40); }

    // The player's own line comes from the temple's state and not from the ranking, so it is
    // filled even if he is not among the ranks listed. The two replies may come in either order.
    void onGetOnlineInfo(const cli_user_get_temple_activity_info_out* run) {
        if (run)
            LblOwn->text = formatLocalString(
                "temple_own_rank", fitToShow(user.nickname), run->week_rank, run->week_score);
    }

    void onGetOnlineRankInfo(const cli_user_rank_info_out* ranking) {
        if (ranking)
            Rows->fill(ranking->ranks, [this](const rank_info_t& entry) { return createItem(entry); });
    }

    // The best three stand above the list.
    Node* createItem(const rank_info_t& entry) {
        // Head and LblTop are numbered 1 to 3, the same as the ranks, so the rank is their index;
        // the lower bound keeps a rank of 0 away from them. These three return null because they
        // have no row.
        if (entry.rank >= 1 && entry.rank <= 3) {
            Head[entry.rank]->visible = true;
            Head[entry.rank]->setPicture(headOfRole(entry.unit_id));
            LblTop[entry.rank]->text =
                formatText("%d. %s\n%d", entry.rank, fitToShow(entry.nick), entry.score);
            return nullptr;
        }
        // The player's own row stands out in green.
        const Color color = entry.user_id == user.userId ? Color{150, 255, 0} : Colors::white;
        Node* const row = Node::create();
        row->setContentSize({700, 38});
        addNinePatch(row, "public/row.png", 12, {350, 19}, {700, 38});
        // Rank, name and score are centred at 70, 350 and 630, evenly spaced over a row 700 wide.
        addLabel(row, std::to_string(entry.rank), 22, {70, 19}, color);
        addLabel(row, fitToShow(entry.nick), 22, {350, 19}, color);
        addLabel(row, std::to_string(entry.score), 22, {630, 19}, color);
        return row;
    }

    void onGet() {
        Node* const rewards = GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::templeRewards,
                                                                                   ShowSubLayerType::push);
        // The cast gives null both when no window came and when it does not take tabs, and then
        // nothing more happens.
        if (auto* const tabs = dynamic_cast<RoutedPanel*>(rewards)) tabs->onSelectTab(Temple::weekPrize);
    }

    const UserData& user = *UserData::sharedInstance();
};

} // namespace

// The three classes are local to this unit, so they are made by the names registered here.
CCB_PANEL(CCBDharmaInfo)
CCB_PANEL(CCBDharmaReward)
CCB_PANEL(CCBDharmaRank)
