// The popup with which the whole game shows up to ten rewards. They drop into their slots one after the
// other.

#include "AudioResource.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "engine/actions.h"

namespace {

// The slots fill in a chain: updateAwardEffect() drops one icon, its landing runs onLanded(), and
// that starts the next index.
class CCBPrayAward : public LayoutPanel<CCBPrayAward, GrayLayer>, public AwardPopup {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBPrayAward.ccbi";

    void loadAwards(const std::vector<item_unit_t>& items) override {
        awards = items;
        arrangeSlots();
        updateAwardEffect(0);
    }

private:
    static constexpr int slotCount = 10, slotsInRow = 5;

    CCB_NODES(Node, sprBg, Rays)
    CCB_NODES(ControlButton, btnGet, btnClose)
    CCB_SELECTORS(onGet)

    void loadLayer() override {
        touch(-110, -111);
        Rays->runAction(Act::forever(Act::rotateBy(12, 360)));
    }

    Node* slot(int index) const { return sprBg->getChildByTag(index + 1); }

    // The layout has them as for ten. Fewer move together, into the middle.
    void arrangeSlots() {
        const int count = std::ssize(awards);
        // The distances are measured between slots 0, 1 and 5. Without these three, the slots stay
        // as the layout has them.
        if (!slot(0) || !slot(1) || !slot(slotsInRow)) return;
        const float column = slot(1)->position.x - slot(0)->position.x;
        const float row = slot(0)->position.y - slot(slotsInRow)->position.y;
        for (int index = 0; index < slotCount; ++index) {
            Node* const frame = slot(index);
            if (!frame) continue;
            // With 7 awards, index 6 is in the second row, which holds 7 - 5 = 2, so it moves (5 -
            // 2) / 2 = 1.5 columns. The first row is full and does not move.
            const int inItsRow = std::min(count - index / slotsInRow * slotsInRow, slotsInRow);
            frame->visible = index < count;
            // Added to the layout's own position, so this counts on one loadAwards() for each
            // popup. A single row also moves by half the distance between the rows.
            frame->position +=
                {float(slotsInRow - inItsRow) * column / 2, count <= slotsInRow ? -row / 2 : 0};
        }
    }

    void updateAwardEffect(int index) {
        // The chain ends after the last award, or at a slot the layout does not have.
        if (index >= std::ssize(awards) || !slot(index)) return;
        const auto [itemId, count] = awards[index];
        ItemSprite* const icon = CommonUtility::createItemSprite(
            itemId, count, getPrority() - 1, {.withName = true, .foreFrame = true});
        // An item without an icon leaves its slot empty, and the next has its turn at once.
        if (!icon) return updateAwardEffect(index + 1);

        // The tag carries the index through the animation to onLanded().
        place(slot(index), icon, slot(index)->getContentSize().centre())->tag = index;
        if (auto* name = icon->getChildByTag<Label>(CommonUtility::iconNameTag)) showItemName(name, itemId);
        showMarks(icon, false);
        icon->opacity = 0;
        icon->setScale(10);
        icon->runAction(
            Act::sequence({Act::together({Act::easeBackOut(Act::scaleTo(0.4, 1)), Act::fadeIn(0.4)}),
                           Act::call(this, &CCBPrayAward::onLanded)}));
    }

    void onLanded(Node* icon) {
        AudioResource::shareAudioResource()->playEffect("music/star.mp3");
        showMarks(icon, true);
        updateAwardEffect(icon->tag + 1);
    }

    static void showMarks(Node* icon, bool shown) {
        for (Node* mark : icon->getChildren()) mark->visible = shown;
    }

    void onGet() {
        // The whole list goes out, also those awards that have not dropped yet.
        QzTopLayer::getInstance()->ShowRewards(awards);
        removeFromParent();
    }

    std::vector<item_unit_t> awards;
};

} // namespace

CCB_PANEL(CCBPrayAward)
