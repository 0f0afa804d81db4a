/*
 * Builds the slots that show an item with a name below it, a text in the lower right corner, a
 * selection frame and a grey state. The base view is given the item, and the rest is added here as
 * children of the button. showItem() or showFollower() has to come first, because greying and the
 * icon's count work on the icon that getIcon() finds among the children. The three kinds are also
 * registered with the layouts, so that a layout can create them.
 */
#include "Community/Control/SlotButtons.h"

#include "Community/Control/ItemSprite.h"
#include "Community/Control/QzTips.h"
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "HelpUtility.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "engine/layout.h"

namespace {

// Under these tags the setters find what they added before and replace it. The second is 104.
enum SlotChildTag { slotCornerTag = 103, slotSelectionTag };
constexpr float slotCaptionHeight = 48;

template <class Button> Node* slotButtonFrom(LayoutProperties& from) {
    Button* const button = Button::create();
    from.read("captionWidth", button->captionWidth);
    return button;
}

// Registration happens while this constant is initialised. A kind that is refused ends the chain,
// so the ones after it would not be registered.
const bool slotButtonsAreKinds = Layouts::addKind("SlotButton", slotButtonFrom<SlotButton>) &&
                                 Layouts::addKind("EquipmentButton", slotButtonFrom<EquipmentButton>) &&
                                 Layouts::addKind("MaterialButton", slotButtonFrom<MaterialButton>);

} // namespace

void SlotButton::showItem(u32 id, int count) {
    setItem(id, count);
    addCaption();
}

void SlotButton::showFollower(const follower_info_t& follower) {
    setFollower(follower);
    addCaption();
}

// The frame tells the quality.
void SlotButton::addCaption() {
    const item* const shown = GameData::getItem(getItemId());
    // Without room, without an item, or with an id that the table does not know, the slot stays
    // without a name.
    if (captionWidth <= 0 || getItemId() == 0 || !shown) return;
    // The name hangs from just under the slot's lower edge, outside the button's own size.
    // inCell() keeps that room free in a list.
    Label* const caption =
        addOutlinedLabel(this, shown->item_name, 16, {side / 2, -1}, Colors::gold, Anchor::top);
    caption->box = {captionWidth, slotCaptionHeight};
    caption->shrinksToFit = true;
}

void SlotButton::setCornerText(const std::string& text, Color textColor) {
    removeChildByTag(slotCornerTag);
    Label* const corner = addOutlinedLabel(this, text, 18, {side - 5, 3}, textColor, Anchor::bottomRight);
    corner->tag = slotCornerTag;
    corner->outline.width = 2;
    shrinkInto(corner, {side - 8, side});
}

// The old frame goes first, so choosing a slot twice does not stack two frames.
void SlotButton::setSelected(bool selected) {
    removeChildByTag(slotSelectionTag);
    if (!selected) return;
    Node* const frame = place(this, Node::create(), getContentSize().centre());
    frame->tag = slotSelectionTag;
    frame->addChild(Sprite::create("public/public_bag_frame_sele.png"));
    if (Sprite* const pulse = frame->addChild(Sprite::create("public/public_bag_frame_sele.png")))
        pulse->runAction(CRUtils::createPulse());
}

ItemSprite* SlotButton::getIcon() const {
    for (Node* const child : getChildren())
        if (auto* const icon = dynamic_cast<ItemSprite*>(child)) return icon;
    return nullptr;
}

void SlotButton::setGray(bool gray) {
    if (ItemSprite* const icon = getIcon()) icon->grey = gray;
}

Node* SlotButton::inCell() {
    constexpr float margin = 6; // for the frame of a chosen one
    Node* const cell = Node::create();
    // From the bottom up: 48 for the name, the slot, then 6 of margin. The width is that of the
    // name, so a slot without one would give a cell of no width.
    cell->setContentSize({captionWidth, margin + side + slotCaptionHeight});
    place(cell, this, {captionWidth / 2, slotCaptionHeight + side / 2});
    return cell;
}

void EquipmentButton::setPiece(const package_equipment_t& piece) {
    showItem(piece.item_id);
    setCornerText(attrcal::EquipAttribute::getQualityName(piece.strengthen_level), Colors::white);
}

void MaterialButton::setNeed(item_unit_t need) {
    const u64 have = HelpUtility::getItemCountByID(need.item_id);
    showItem(need.item_id);
    if (ItemSprite* const icon = getIcon()) icon->count = int(have);
    setGray(have < need.count);
    // The empty text only creates the label, for showHaveAndNeed() to fill. It has to be shrunk
    // again after that, since setCornerText() fitted it while it was empty.
    setCornerText("", Colors::white);
    Label* const corner = getChildByTag<Label>(slotCornerTag);
    showHaveAndNeed(corner, have, need.count);
    shrinkInto(corner, {side - 8, side});
}

void showHaveAndNeed(Label* label, u64 have, u64 need) {
    // Only what the player has is shortened, while the need is written in full. Having exactly
    // enough, as in "4/4", is green.
    label->text = formatText("%s/%d", UserData::getShortNum64(have), need);
    label->color = have < need ? Colors::lightRed : Colors::green;
}
