/*
 * Writes an item's count and a gem's grade on its button, finding both labels again by their tags,
 * so that one button can be used for one item after another.
 */
#include "Community/Control/BagItemButton.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

void BagItemButton::setItemNum(int count, int itemId) {
    const Size size = getContentSize();
    const std::string text = count < 0 ? "∞" : "X" + UserData::getShortNum(count);
    if (Label* const label = getChildByTag<Label>(countTag)) {
        label->text = text;
    } else if (count > 1 || count < 0 || oneVisible) {
        addChild(addOutlinedLabel(this, text, 20, {size.width - 5, 0}, Colors::white, Anchor::bottomRight),
                 2,
                 countTag);
    }

    // The old grade always goes first; an ID outside 20701 to 20999, or one without a config, then
    // leaves the corner empty.
    removeChildByTag(gradeTag);
    const item* const gem = itemId >= 20701 && itemId <= 20999 ? GameData::getItem(itemId) : nullptr;
    if (!gem) return;
    const std::string grade = LocalLanguage::formatLocalString("BagItemButton_tip_1", gem->level);
    const Point corner = size.at(Anchor::topRight) - Point{5, 2};
    addChild(addOutlinedLabel(this, grade, 18, corner, Colors::white, Anchor::topRight), 10, gradeTag);
}
