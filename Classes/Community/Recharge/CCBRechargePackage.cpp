// What a single payment of each size would earn, a page for each. It only shows. Nothing in the game opens
// it.
#include "Community/Control/RewardSlots.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzListScrollView.h"
#include "Utility/LocalLanguage.h"

namespace {

class CCBRechargePackage : public LayoutPanel<CCBRechargePackage, GrayLayer>, public QzScrollDelegate {
public:
    static constexpr auto layoutFile = "Recharge/RechargePackage.ccbi";

private:
    static constexpr u32 bands[] = {100, 200, 500, 1000}; // a page lies between two of them
    // Four bounds make three pages, and these use the recipes 22021 to 22023 in order.
    static constexpr int pageCount = std::size(bands) - 1, firstRecipe = 22021, buttonPriority = -24;

    CCB_NODES(Node, PagePlace)
    CCB_NODES(DigitLabel, Title)
    CCB_NODES(Label, LblValue, LblDesc)
    CCB_SELECTORS(onLeftClick, onRightClick)

    void loadLayer() override {
        touch(-20, buttonPriority);
        const Size size = PagePlace->getContentSize();
        Node* const strip = Node::create();
        // As wide as all pages together, so that page 2 starts at twice the width of the place.
        strip->setContentSize({pageCount * size.width, size.height});
        for (int page = 0; page < pageCount; ++page) {
            RewardSlots* const rewards = RewardSlots::create(size, buttonPriority);
            rewards->align = Align::centre;
            rewards->named = true;
            place(strip, rewards, {page * size.width, 0}, Anchor::bottomLeft)->showRecipe(firstRecipe + page);
        }
        // The list gets -25, one below the -24 of the slots inside it, so that the two do not
        // share a priority.
        pages = PagePlace->addChild(
            QzListScrollView::create(0, pageCount, size.width, buttonPriority - 1, size, strip));
        pages->scrollDelegate = this;
        // Fills in the texts for the first page, which has been reached without any scrolling.
        scrollViewIndex(0);
    }

    void onLeftClick() { scroll(pages->getIndex() - 1); }
    void onRightClick() { scroll(pages->getIndex() + 1); }

    void scroll(int page) {
        // Makes the arrows do nothing at either end, and keeps the index within bands.
        if (page < 0 || page >= pageCount) return;
        pages->setListIndex(page, true);
        // Changes the texts at once instead of waiting for the animated list to arrive.
        scrollViewIndex(page);
    }

    // Reads two neighbouring bounds, so page may be 2 at most: that one shows "500-1000" and the
    // text "swap_gift_22023".
    void scrollViewIndex(int page) override {
        Title->text = std::to_string(bands[page]);
        LblValue->text = formatText("%d-%d", bands[page], bands[page + 1]);
        LblDesc->text = LocalLanguage::getLocalString(formatText("swap_gift_%d", firstRecipe + page));
    }

    QzListScrollView* pages = nullptr;
};

} // namespace

CCB_PANEL(CCBRechargePackage)
