/*
 * Keeps an item's id and its picture in step and reports touches to two handlers. Filling,
 * swapping and emptying all go through swapItem, and both touch methods test against the
 * background's box.
 */
#include "Controlls/CellButton.h"

#include "ResourcesManager/UIResources.h"
#include "Utility/FormatText.h"

CellButton* CellButton::create(const std::string& picture, Handler pressed, Handler left) {
    if (picture.empty()) {
        logLine("CellButton::initWithFile: file should not null!");
        return nullptr;
    }
    auto* const cell = new CellButton;
    cell->background = cell->addChild(Sprite::create(picture));
    cell->emptyPicture = picture;
    cell->pressed = pressed;
    cell->left = left;
    cell->setTouchEnabled(true);
    return cell->background ? cell : nullptr;
}

CellButton* CellButton::create(std::uint32_t uiResourceId, Handler pressed, Handler left) {
    const UIResourceInfo_t* resource = UIResources::sharedInstance()->getUIResourceWithID(uiResourceId);
    return resource ? create(resource->file, pressed, left) : nullptr;
}

int CellButton::swapItem(int id) {
    // The same id leaves the picture alone; 0 brings back the empty picture, and 7 shows
    // "item_7.png".
    if (id != itemId) background->setPicture(id ? formatText("item_%d.png", id) : emptyPicture);
    return std::exchange(itemId, id);
}

bool CellButton::appendItem(int id) {
    if (itemId) {
        logLine("The cell button is not empty.");
        return false;
    }
    swapItem(id);
    return true;
}

bool CellButton::touchBegan(const Touch& touch) {
    if (!enabled || !isShown() || !covers(touch.location)) return false;
    logLine("%d", itemId);
    pressed(this, itemId);
    return true;
}

void CellButton::touchMoved(const Touch& touch) {
    // Compares two successive points, so `left` is called once for each crossing outwards, and
    // again if the finger returns and leaves once more.
    if (covers(touch.previous) && !covers(touch.location)) left(this, itemId);
}
