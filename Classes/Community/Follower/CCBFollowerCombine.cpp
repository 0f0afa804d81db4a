// The hub's fourth tab: enough of a follower's fragments make him, and wild ones may stand in for some.
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Follower/FollowerViews.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "HelpUtility.h"
#include "Network/AskCounts.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Utility/LocalLanguage.h"

using namespace LIB_FORMULA;
using HelpUtility::getItemCountByID;
using LocalLanguage::getLocalString;

// Its tag is the card's id.
class CCBFollowerFragmentCell : public LayoutPanel<CCBFollowerFragmentCell, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerFragmentCell.ccbi";

    Callback<u32> combine;

    // The optional has three outcomes: empty when the fragments fall short even with wild ones,
    // zero when the card's own are enough, and otherwise the number of wild ones that must fill
    // the gap.
    void setCellInfo(const item& card) {
        const std::optional<u32> wild = get_wild_fragments_needed(card.item_id, getItemCountByID);
        const bool takesWild = wild && *wild > 0;
        tag = int(card.item_id);
        roleIcon->showItem(u32(card.chip_id));
        roleNameLbl->text = card.item_name;
        showHaveAndNeed(fragmentCountLbl, getItemCountByID(u32(card.chip_id)), u32(card.chipCount));
        if (takesWild) fragmentCountLbl->color = Colors::white;
        btnCombine->setTitle(
            getLocalString(takesWild ? "follower_allmatch_fragment_used_title" : "follower_combine"));
        // The gray picture does not switch the button off: a tap still reaches onCombine, which
        // tells the player that he has too few.
        if (!wild) btnCombine->setBackground("public/public_btn_small_gray.png");
    }

private:
    CCB_NODES(SlotButton, roleIcon)
    CCB_NODES(Label, roleNameLbl, fragmentCountLbl)
    CCB_NODES(ControlButton, btnCombine)
    CCB_SELECTORS(onCombine)

    void onCombine() { combine(u32(tag)); }
};

// loadLayer gathers the cards once, showFragments builds their cells afresh when counts change,
// and a tap on a cell goes through onCombine to compose.
class CCBFollowerCombine : public LayoutPanel<CCBFollowerCombine, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerCombine.ccbi";

private:
    static constexpr u32 lastFragment = 102035;

    CCB_NODES(ListBox, listViewBg)
    CCB_SELECTORS(onDown)
    CCB_OBSERVE("REFRESH_ALLITEM_COUNT_NOTE", showFragments)

    void loadLayer() override {
        // The wild fragment makes no card of its own, but the other cards' sums depend on its
        // count, so it is asked for with them.
        std::vector<u32> fragmentIds{wildFragment};
        for (u32 id = wildFragment + 1; id <= lastFragment; ++id) {
            const item* const fragment = GameData::getItem(id);
            if (!fragment || !partnerOfCard(fragment->card_id)) continue;
            fragmentIds.push_back(id);
            cards.push_back(GameData::getItem(fragment->card_id));
        }
        // Fills the list from the counts at hand; REFRESH_ALLITEM_COUNT_NOTE fills it again later.
        showFragments();
        askOutsideCounts(fragmentIds);
    }

    void showFragments() {
        const auto cellOf = [this](const item* card) {
            CCBFollowerFragmentCell* const cell = CCBFollowerFragmentCell::create();
            if (!cell) return cell;
            cell->setCellInfo(*card);
            cell->combine = {this, &Self::onCombine};
            return cell;
        };
        listViewBg->fill(cards, cellOf);
    }

    // Rows count from zero: 10 cards in 3 columns give (10 - 1) / 3 = 3, the fourth and last row.
    // The cast comes before the subtraction because an unsigned size of 0 would wrap.
    void onDown() { listViewBg->scrollToRow((int(cards.size()) - 1) / listViewBg->columns); }

    void onCombine(u32 cardId) {
        QzTopLayer& overlay = *QzTopLayer::getInstance();
        // Worked out again at the tap, since the counts may have changed after the cell was drawn.
        const std::optional<u32> wild = get_wild_fragments_needed(cardId, getItemCountByID);
        if (!wild) {
            overlay.showOKMsgBox(getLocalString("follower_fragment_not_enough"));
        } else if (*wild == 0) {
            compose(cardId, false);
        } else {
            // For a card of 50 fragments that needs 20 wild ones, 50 - 20 = 30 of its own are used
            // up, and the message names both numbers.
            const u32 own = u32(GameData::getItem(cardId)->chipCount) - *wild;
            overlay.showOKCancelMsgBox(
                LocalLanguage::formatLocalString("follower_allmatch_fragment_used_tips", *wild, own),
                Align::centre,
                {},
                {},
                {},
                {this, [cardId](Self* self) { self->compose(cardId, true); }});
        }
    }

    void compose(u32 cardId, bool useWild) {
        composing.send([&] { return OnlineManager::sharedManager()->userFollowercompose(cardId, useWild); },
                       {this, [cardId](Self* self) {
                            // The answer may come when this tab has left the stage, and then no
                            // card pops up.
                            if (self->isOnStage()) QzTopLayer::getInstance()->popCardLayer(cardId);
                        }});
    }

    std::vector<const item*> cards; // that fragments make
    PendingRequest composing{Cmd::composeFollower, "USER_COMPOSE_NEW_FOLLOWER_SUCC"};
};

CCB_PANEL(CCBFollowerCombine)
