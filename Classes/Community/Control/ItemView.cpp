/*
 * Shows one thing at a time in a fixed square. setItem() and setFollower() each make an icon and
 * hand it to show(), which throws away the old children and builds frame, icon and name anew, or
 * falls back to clear() and its empty frame. itemId follows along and is 0 while the slot is
 * empty.
 */
#include "Community/Control/ItemView.h"

#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/FormatText.h"
#include "engine/layout.h"

#include <algorithm>

// The variable is there so that addKind() runs during static initialization. Priority 0 is only a
// start, to be set later through setTouchPriority().
static const bool itemViewIsAKind = Layouts::addKind("ItemView", [](LayoutProperties& from) {
    ItemView* const view = ItemView::create(0, from.get("named", false));
    from.read("nameWidth", view->nameWidth);
    return view;
});

ItemView::ItemView() {
    anchor = Anchor::centre;
    setContentSize({side, side});
    clear();
}

ItemView* ItemView::create(int priority, bool named) {
    auto* const view = new ItemView;
    view->setTouchPriority(priority);
    view->nameWidth = named ? 130 : 0;
    return view;
}

void ItemView::clear() {
    itemId = 0;
    removeAllChildren();
    place(this, Sprite::create("public/public_frame_0.png"), getContentSize().centre());
}

void ItemView::setItem(u32 id, int count) {
    ItemSprite* const icon = CommonUtility::createItemSprite(id, count, getTouchPriority());
    if (icon) icon->price = price;
    show(icon, id);
}

void ItemView::setFollower(const follower_info_t& follower) {
    show(CommonUtility::createFollowerHeadIcon(follower, getTouchPriority(), false), follower.item_id);
}

void ItemView::show(QzBaseButton* icon, u32 id) {
    const item* const shown = GameData::getItem(id);
    // Either a missing icon or a missing record empties the slot, so itemId is never left at
    // something that is not shown.
    if (!icon || !shown) return clear();
    itemId = id;
    removeAllChildren();

    // Quality starts at 1 here, as frame 0 is what clear() uses for an empty slot.
    const int quality = std::clamp<int>(shown->quarty, 1, 6);
    const Point middle = getContentSize().centre();
    place(this, Sprite::create(formatText("public/public_frame_%d.png", quality)), middle);
    shrinkInto(place(this, icon, middle), getContentSize());
    // The icon's own handler is replaced only if there is an onTap; otherwise it keeps the one it
    // was made with.
    if (onTap) icon->onTouchEnd = {this, [](ItemView* self) { self->onTap(self); }};
    icon->isSwitch = isSwitch;

    if (nameWidth <= 0) return;
    // The caption's middle is 14 points below the lower edge, outside the content size.
    Label* const caption = addLabel(this, shown->item_name, 18, {middle.x, -14});
    showQuality(caption, quality);
    caption->box = {nameWidth, 0};
    caption->shrinksToFit = true;
}
