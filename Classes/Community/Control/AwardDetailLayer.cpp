/*
 * Shows a reward in a window of eight slots and hands it over when the window closes. The
 * constructor merges the units, fills the slots and lets the window grow from a tenth of its size.
 * The full list stays in items, and onClose passes on that list, so kinds beyond the eighth are
 * not lost. An icon carries its item ID as its tag to onItemDetail.
 */
#include "Community/Control/AwardDetailLayer.h"

#include "Community/Control/QzTips.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

// The lower number hears a touch first, so the buttons come before the layer.
constexpr int ownPriority = -90, detailButtonPriority = -91;
constexpr int columns = 4, slots = 8;

AwardDetailLayer* AwardDetailLayer::createAward(const std::vector<item_unit_t>& items) {
    return new AwardDetailLayer(items);
}

AwardDetailLayer::AwardDetailLayer(const std::vector<item_unit_t>& items) : items(items) {
    setPrority(ownPriority);
    window = addNinePatch(this, "public/public_window3.png", 40, getContentSize().centre(), {520, 400});
    addTitlePlate(window, LocalLanguage::getLocalString("award_title"));
    place(window,
          QzButton::createRed("btn_get_txt", detailButtonPriority, {this, &AwardDetailLayer::onClose}),
          {260, 50})
        ->name = KeyNames::dismiss;

    const auto merged = QzTopLayer::mergeItemUnit(items);
    for (int i = 0; i < std::min<int>(merged.size(), slots); ++i) addSlot(merged[i], i);

    window->setScale(0.1f);
    window->runAction(Act::scaleTo(0.2, 1));
}

void AwardDetailLayer::addSlot(const item_unit_t& reward, int index) {
    // Index 5 is column 1 of the second line: 95 + 110 = 205 and 300 - 130 = 170.
    const Point middle{95.f + 110 * (index % columns), 300.f - 130 * (index / columns)};
    place(window, Sprite::create("public/public_frame_0.png"), middle);
    ItemSprite* const icon = CommonUtility::createButton(reward.item_id,
                                                         reward.count,
                                                         {this, &AwardDetailLayer::onItemDetail},
                                                         detailButtonPriority,
                                                         {.withName = true, .foreFrame = true});
    if (place(window, icon, middle)) icon->tag = reward.item_id;
}

void AwardDetailLayer::setTitle(const std::string& text, const std::string& font, float size) {
    // Made at the first call and reused later, so titles do not pile up.
    if (!titleLabel) {
        const Point underRibbon = window->getContentSize().at(Anchor::top) - Point{0, 28};
        titleLabel = addLabel(window, text, size, underRibbon, Colors::title, Anchor::top);
        titleLabel->box = {500, 40};
    }
    titleLabel->text = text;
    titleLabel->font = font;
    titleLabel->fontSize = size;
}

void AwardDetailLayer::onItemDetail(Node* icon) {
    QzTips::showItemTip(icon->tag, -1, static_cast<ItemSprite*>(icon)->count, nullptr, true);
}

void AwardDetailLayer::onClose() {
    // The reward goes first, because removal may destroy this layer and items with it.
    QzTopLayer::getInstance()->ShowRewards(items);
    removeFromParent();
}
