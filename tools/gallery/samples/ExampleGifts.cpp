// An example to copy: a window of rewards. It has tabs with badges, a countdown, and a list whose rows show
// what a recipe gives and claim it. Its layouts are in assets/layouts/Examples.

#include "Community/Control/ClaimButton.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/TabColumn.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/LocalLanguage.h"

#include <algorithm>
#include <set>

namespace {

enum Page { famePage, trainingPage, festivalPage };

struct Gift {
    Page page;
    item_unit_t goal;
    u32 recipe;
};

// A real panel has these from a table, and what was claimed from the player's state.
constexpr Gift gifts[] = {
    {famePage, {ItemId::prestige, 100}, 25007},
    {famePage, {ItemId::prestige, 300}, 3161},
    {famePage, {ItemId::prestige, 1000}, 3181},
    {famePage, {ItemId::prestige, 3000}, 3184},
    {famePage, {ItemId::prestige, 9000}, 3187},
    {trainingPage, {ItemId::power, 5000}, 3021},
    {trainingPage, {ItemId::power, 20000}, 3025},
};
constexpr int secondsLeft = 26 * 3600;

// A row is a panel too, on a plain node: only its buttons take touches.
class ExampleGiftRow : public LayoutPanel<ExampleGiftRow, Node> {
public:
    static constexpr auto layoutFile = "Examples/GiftRow.ccbi";

    Callback<> claimed;

    void show(const Gift& gift, ClaimState state) {
        const item* const wanted = GameData::getItem(gift.goal.item_id);
        LblGoal->setText(LocalLanguage::formatLocalString(
            "example_goal", gift.goal.count, wanted ? wanted->item_name.c_str() : ""));
        Rewards->showRecipe(gift.recipe);
        BtnClaim->setState(state);
    }

private:
    CCB_NODES(ColorLabelTTF, LblGoal)
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ClaimButton, BtnClaim)
    CCB_SELECTORS(onClaim)

    void onClaim() { claimed(); }
};

class ExampleGifts : public LayoutPanel<ExampleGifts, GrayLayer> {
public:
    static constexpr auto layoutFile = "Examples/Gifts.ccbi";

private:
    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(ListBox, Rows)

    void loadLayer() override {
        touch(-30, -40);
        LblTime->start(secondsLeft, {this, &ExampleGifts::refresh});

        Tabs->onSelect = {this, &ExampleGifts::turnPage};
        Tabs->addTab(famePage, "example_tab_fame");
        Tabs->addTab(trainingPage, "example_tab_training");
        Tabs->addTab(festivalPage, "example_tab_festival");
        Tabs->select(famePage);
    }

    ClaimState stateOf(const Gift& gift) const {
        if (claimedRecipes.contains(gift.recipe)) return ClaimState::claimed;
        if (LblTime->secondsLeft() == 0) return ClaimState::expired;
        return canPay(gift.goal) ? ClaimState::claimable : ClaimState::notYet;
    }

    void turnPage() {
        Rows->setCells({}); // the next page begins at its start
        refresh();
    }

    void refresh() {
        Rows->fill(gifts, [&](const Gift& gift) {
            return gift.page == Tabs->getSelected() ? makeRow(gift) : nullptr;
        });
        for (const Page page : {famePage, trainingPage}) {
            Tabs->setBadge(page, std::ranges::any_of(gifts, [&](const Gift& gift) {
                               return gift.page == page && stateOf(gift) == ClaimState::claimable;
                           }));
        }
    }

    Node* makeRow(const Gift& gift) {
        ExampleGiftRow* const row = ExampleGiftRow::create();
        if (!row) return nullptr;
        row->show(gift, stateOf(gift));
        row->claimed = {this, [recipe = gift.recipe](ExampleGifts* self) { self->claim(recipe); }};
        return row;
    }

    // The window waits for the reply, not the row: rows are made anew at each change of the page.
    void claim(u32 recipe) {
        claiming.send(recipe, 1, {this, [recipe](ExampleGifts* self, const SwapResult& result) {
                                      self->onClaimed(recipe, result);
                                  }});
    }

    void onClaimed(u32 recipe, const SwapResult& result) {
        QzTopLayer::getInstance()->ShowRewards(result.gains);
        claimedRecipes.insert(recipe);
        refresh();
    }

    PendingSwap claiming;
    std::set<u32> claimedRecipes{25007};
};

} // namespace

CCB_PANEL(ExampleGifts)
