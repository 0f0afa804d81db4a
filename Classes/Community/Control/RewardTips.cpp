/*
 * Turns lists of items into the text of tips. CommonTips and OnlineTips highlight the touched icon
 * and leave the drawing to showLines(), which stacks labels upwards and measures them to size the
 * frame. BodyguardInfoTips puts its labels at fixed places instead, and GiftTips builds its
 * content from the rows of QzTips.
 */
#include "Community/Control/RewardTips.h"

#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

void ListTips::showLines(const std::string& heading, const Lines& lines, float fontSize, float lineHeight) {
    constexpr float edge = 20;
    // The height doubles as the position of the next line. At a line height of 20, two items stand
    // at 20 and 40, the heading at 80 after an empty line, and the frame ends up 120 high.
    Size size{220, edge};
    const auto add = [&](const std::string& text, Color textColor) {
        const Label* const label = addTextLabel(text, textColor, {edge, size.height}, fontSize);
        size.width = std::max(size.width, label->getContentSize().width + 2 * edge);
        size.height += lineHeight;
    };
    for (const auto& [itemId, text] : lines) add(text, colorOf(itemId));
    size.height += lineHeight;
    add(heading, Colors::yellow);
    setContentSize({size.width, size.height + lineHeight});
}

ListTips::Lines CommonTips::linesOf(const std::vector<item_unit_t>& contents) {
    Lines lines;
    // Merging comes first because a second entry for an item would overwrite its line in the map
    // instead of adding to the count.
    for (const auto& [itemId, count] : QzTopLayer::mergeItemUnit(contents)) {
        const item* const record = GameData::getItem(itemId);
        if (!record) continue;
        const bool isGem = record->item_type >= 101 && record->item_type <= 110;
        lines[itemId] =
            isGem ? formatLocalString("MallItemCell_tip_13", record->level, record->item_name, count)
                  : formatText("%s X%d", record->item_name, count);
    }
    return lines;
}

void CommonTips::setContent(const std::string& heading, const Lines& lines, Node* icon) {
    setSelectFrame(icon, true);
    showLines(heading, lines, 16, rowHeight);
}

void OnlineTips::setContent(const Lines& rewards, Node* icon) {
    setSelectFrame(icon, true);
    showLines(getLocalString("onlinetip_1"), rewards, 20, 26);
}

void BodyguardInfoTips::setContent(int quality) {
    setContentSize({290, 190});
    addTextLabel(getLocalString("bodyguardinfo_1"), Colors::gold, {20, 145}, 18);

    float y = 120;
    const u32 level = UserData::sharedInstance()->hero->getLV();
    // These go downwards, at 120, 80 and 40 for the first three. A missing picture costs only the
    // icon: the count is still written.
    for (const auto& [itemId, count] : LIB_FORMULA::get_escore_gift(level, quality, 0)) {
        if (Sprite* const icon = place(this, Sprite::create(formatText("item_%d.png", itemId)), {70, y}))
            icon->setScale(0.5f);
        addLabel(this, std::to_string(count), 18, {110, y}, Colors::white, Anchor::left);
        y -= 40;
    }
}

void GiftTips::setGiftInfo(u32 giftItemId) {
    const item* const gift = GameData::getItem(giftItemId);
    if (!gift) return logLine("There is no gift %u to describe", giftItemId);

    // Rows grow from the bottom, so the contents are added first and the header last, and
    // endRows() can size the frame only after both.
    startRows(280, 24, false);
    if (const SwapItem_t* const recipe = GameData::getSwapItem(gift->effect)) {
        for (const auto& [itemId, count] : recipe->itemsOut) {
            if (const item* const content = GameData::getItem(itemId))
                addRow(formatText("%s X%d", content->item_name, count), colorOf(itemId));
        }
    } else {
        // A gift without a recipe has its own name as the only row.
        addRow(gift->item_name, Colors::white);
    }
    addSplitRow();
    addHeader(giftItemId, {gift->item_name, Colors::title});
    endRows();
}
