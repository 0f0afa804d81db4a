/*
 * Chooses the popup for an item and gives the tips their common frame and rows. An item is tried
 * as a book, then as a follower, and otherwise gets a plain tip for equipment or stuff. A tip's
 * content is stacked from the bottom up: startRows sets the lowest line, each row raises rowY, and
 * endRows turns the height reached into the tip's size. So rows are added in the reverse of their
 * reading order, the header last.
 */
#include "Community/Control/QzTips.h"

#include "Community/Control/BagItemButton.h"
#include "Community/Control/EquipTips.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/StuffTips.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/QualityColors.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/log.h"

#include <cmath>

// Which popup an item gets

// The card that tells of the follower behind this item, or 0.
static u32 followerCardOf(const item& record) {
    constexpr int followerFragment = 402;
    constexpr u32 firstPartner = 1000; // partners and their fragments are numbered alike

    const u32 id = record.item_id;
    if (record.itemClass() == ItemClass::card) {
        // Three cards with consecutive ids stand for experience and have no follower to show.
        const bool isExpCard = id >= UserDataEx::firstExpCard && id < UserDataEx::firstExpCard + 3;
        return isExpCard ? 0 : id;
    }
    if (record.itemClass() != ItemClass::fragment || record.item_type != followerFragment ||
        id <= wildFragment)
        return 0;
    // The fragment's distance from the wild one is the partner's: wildFragment + 5 belongs to
    // partner 1005. The wild fragment itself belongs to nobody and was turned away above.
    const PartnerConf_t* const partner = GameData::getPartnerConf(firstPartner + id - wildFragment);
    return partner ? partner->item_id[0] : 0;
}

static bool showBookTip(u32 itemId, Node* icon) {
    if (itemClassOf(itemId) != ItemClass::book || !GameData::getItem(itemId)) return false;
    auto* const tip = dynamic_cast<BookTip*>(CCBDefine::createCCBNode("UniqueKungFuTip"));
    if (tip) tip->showBook(icon, itemId);
    // False if the popup could not be made, so that showItemTip goes on to the next kind.
    return tip;
}

static bool showFollowerCard(u32 itemId) {
    const item* const record = GameData::getItem(itemId);
    const u32 card = record ? followerCardOf(*record) : 0;
    // Where that panel is not registered, the item falls back to a plain tip.
    if (!card || !panels().contains("CCBShowFollowInfo")) return false;
    QzTopLayer::getInstance()->showFollowerInfo(card, -1);
    return true;
}

static void showPlainTip(u32 itemId, int price, int count, Node* icon, bool squareFrame) {
    const item* const record = GameData::getItem(itemId);
    if (!record) return logLine("There is no item %u to show a tip for", itemId);
    // A total price tells the count where none is given: 300 at 100 apiece makes 3. The test of
    // price_buy also keeps the division from zero.
    if (count == 0 && price > 0 && record->price_buy > 0) count = price / record->price_buy;

    QzTips* tip = nullptr;
    if (record->itemClass() == ItemClass::equipment) {
        // There is no piece in the bag to describe, so one at level 1 stands in for it.
        package_equipment_t fresh{.item_id = itemId, .strengthen_level = 1};
        fresh.gem_slots[0] = 1;
        EquipTips* const piece = EquipTips::create();
        piece->setEquipInfo(UserData::sharedInstance()->hero,
                            fresh,
                            EquipTips::noButtons,
                            icon,
                            price == QzTips::salePrice,
                            squareFrame);
        tip = piece;
    } else {
        StuffTips* const stuff = StuffTips::create();
        stuff->setStuffInfo(icon, itemId, count, price == QzTips::salePrice, false, squareFrame);
        tip = stuff;
    }
    // Comes after the content is set, because hidePrice moves the children that are there by then.
    if (price == QzTips::noPrice) tip->hidePrice();
    else if (price > 0) tip->setPriceText(price);

    showTip(tip);
}

void QzTips::showItemTip(u32 itemId, int price, int count, Node* icon, bool squareFrame) {
    if (!showBookTip(itemId, icon) && !showFollowerCard(itemId))
        showPlainTip(itemId, price, count, icon, squareFrame);
}

void QzTips::NEWshowItemTip(u32 itemId, int price, int count, Node* icon) {
    showPlainTip(itemId, price, count, icon, true);
}

// The frame

QzTips::QzTips() { setPicture("public/public_bottom_tips_frame.png", {0, 0, 64, 64}, {20, 20, 24, 24}); }

QzTips::~QzTips() {
    // The highlight hangs in the icon, outside the tip, and would otherwise stay behind.
    if (highlight) highlight->removeFromParent();
}

void QzTips::setSelectFrame(Node* icon, bool square) {
    // Without an icon an earlier highlight is kept.
    if (!icon) return;
    if (highlight) highlight->removeFromParent();
    const char* const picture = square ? "public/public_bag_frame_sele.png" : "public/btn_circle_sele.png";
    highlight = place(icon, Sprite::create(picture), icon->getContentSize().centre());
    if (highlight) highlight->tag = highlightTag;
}

void QzTips::setPriceText(int price) {
    if (!priceLabel) return;
    priceLabel->text = LocalLanguage::formatLocalString("buy_d_money", price);
    priceLabel->visible = true;
}

void QzTips::hidePrice() {
    if (!priceLabel) return;
    for (Node* child : getChildren()) {
        // What stands above the price drops by one row to close the gap; what is level with it or
        // below stays.
        if (child->position.y > priceLabel->position.y) child->position.y -= rowHeight;
    }
    // Clearing the pointer makes a second call do nothing, so the tip cannot shrink twice.
    std::exchange(priceLabel, nullptr)->removeFromParent();
    setContentSize({getContentSize().width, getContentSize().height - rowHeight});
}

void QzTips::close() {
    // Takes away the parent and the tip with it, so the tip must not be used afterwards. One that
    // was never shown has no parent and is left alone.
    if (getParent()) getParent()->removeFromParent();
}

Sprite* QzTips::addSplitLine(Point position) {
    constexpr float length = 260;
    Sprite* const line = place(this, Sprite::create("public/tips_line.png"), position, Anchor::bottomLeft);
    if (line) line->setScale(length / line->getContentSize().width);
    return line;
}

Label* QzTips::addTextLabel(
    const std::string& text, Color textColor, Point position, float fontSize, const std::string& font) {
    Label* const label = addLabel(this, text, fontSize, position, textColor, Anchor::bottomLeft);
    label->font = font;
    label->align = Align::left;
    keepReadable(label);
    return label;
}

Color QzTips::colorOf(u32 itemId) {
    const item* const record = GameData::getItem(itemId);
    // An unknown item is coloured as quality 1.
    return itemQualityColor(record ? record->quarty : 1);
}

// Rows

void QzTips::startRows(float tipWidth, float sideMargin, bool aboveButtons) {
    width = tipWidth;
    margin = sideMargin;
    // The higher start leaves the foot of the tip free for buttons.
    rowY = aboveButtons ? 70 : 30;
}

Label* QzTips::addRow(const std::string& text, Color textColor, float indent) {
    Label* const label = addTextLabel(text, textColor, {margin + indent, rowY});
    // Measured before the box is narrowed, to learn how much the wrapping adds. If one line is 20
    // high and the wrapped text 40, the row takes rowHeight + 20.
    const Size oneLine = label->getContentSize();
    if (const float room = width - 2 * margin - indent; oneLine.width > room) label->box.width = room;
    rowY += rowHeight + label->getContentSize().height - oneLine.height;
    return label;
}

void QzTips::addColumns(const std::vector<Line>& lines, float indent) {
    constexpr float gap = 8;
    // Two columns with the gap between them: a width of 300, a margin of 20 and no indent give a
    // step of 134 and columns of 126.
    const float step = (width - 2 * margin - indent + gap) / 2;
    // Goes to the top of the block first, so that the lines can be filled in downwards and read
    // from left to right. Three lines take two rows.
    rowY += rowHeight * ((lines.size() + 1) / 2);

    std::vector<Label*> labels;
    // Starting from the column's width means that the text can shrink but never grow.
    float widest = step - gap;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const Point corner{margin + indent + step * (i % 2), rowY - rowHeight * (i / 2 + 1)};
        labels.push_back(addTextLabel(lines[i].text, lines[i].color, corner));
        // A single line is not measured, since the second column is free for it to run into.
        if (lines.size() > 1) widest = std::max(widest, labels.back()->getContentSize().width);
    }
    // All share one factor, so the lines keep the same size: with columns of 126 and a widest text
    // of 168, a size of 20 becomes 15.
    for (Label* label : labels) label->fontSize = std::floor(label->fontSize * ((step - gap) / widest));
}

void QzTips::addSplitRow() {
    if (Sprite* const line = addSplitLine({margin, rowY + rowHeight / 2}))
        line->scaleX = (width - 2 * margin) / line->getContentSize().width;
    rowY += rowHeight;
}

void QzTips::addDescription(const std::string& text) {
    if (text.empty()) return;
    addRow(text, Colors::white);
    // Added after the text and therefore above it, parting it from the rows that follow.
    addSplitRow();
}

void QzTips::addHeader(u32 itemId, const Line& title, const std::string& remark) {
    constexpr float iconSide = 82, textIndent = iconSide + 12;
    const float bottom = rowY + 8, room = width - 2 * margin - textIndent;

    Node* const icon =
        addIcon("public/public_frame_0.png", CommonUtility::getItemIcon(itemId), {margin, bottom});
    const item* const record = GameData::getItem(itemId);
    if (icon && record && CommonUtility::getPartnerResourceId(itemId) > 0) {
        Sprite* const border = Sprite::create(formatText("public/fore_frame_%d.png", record->quarty));
        icon->addChild(place(icon, border, icon->getContentSize().centre()), 2);
    }

    // The title has the height of the icon, less that of the remark below it.
    const auto addBeside = [&](const Line& line, float size, float y, float height) {
        Label* const label = addTextLabel(line.text, line.color, {margin + textIndent, bottom + y}, size);
        label->box = {room, height};
        label->shrinksToFit = true;
        label->verticalAlign = VerticalAlign::centre;
    };
    // With a remark, the title gets the upper 82 - 28 = 54 and the remark 24 of the rest, 4 above
    // the icon's foot; without one, the title has all 82.
    const float remarkHeight = remark.empty() ? 0 : 28;
    if (!remark.empty()) addBeside({remark, Colors::green}, 16, 4, remarkHeight - 4);
    addBeside(title, 18, remarkHeight, iconSide - remarkHeight);
    rowY = bottom + iconSide;
}

// Must come last, for the height is known only when the rows are in. 26 is the space above the top
// one.
void QzTips::endRows() { setContentSize({width, rowY + 26}); }

Node* QzTips::addIcon(const std::string& frame, const std::string& picture, Point lowerLeft) {
    constexpr int behindAllPanels = 1;
    BagItemButton* const icon = BagItemButton::create(frame, behindAllPanels);
    if (icon) icon->setImage(picture);
    return place(this, icon, lowerLeft, Anchor::bottomLeft);
}

QzButton* QzTips::addButton(const std::string& caption, float x, int priority, Callback<Node*> onTap) {
    QzButton* const button = QzButton::create("public/public_btn_red_small.png", priority);
    if (!button) return nullptr;
    button->setLbl(caption, Fonts::bold, 18);
    button->onTouchEnd = onTap;
    // The height is fixed at buttonY whatever the rows do, so a tip with buttons needs startRows
    // with `aboveButtons`.
    return place(this, button, {x, buttonY});
}

Node* QzTips::host(Node* panel) {
    // The frame shrinks to nothing, and the hosted panel, placed at its origin, brings its own
    // look.
    setContentSize({});
    return place(this, panel, {});
}
