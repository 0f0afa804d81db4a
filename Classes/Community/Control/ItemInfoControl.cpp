/*
 * Lays out one backing per currency, 160 points apart, with an icon, a CurrencyLabel that keeps
 * its own number current, and perhaps a button to get more. The currency's id ties it together: it
 * is the tag of the backing, by which loadView() removes it later, and of the button, from which
 * onAddClick() finds the panel to open.
 */
#include "Community/Control/ItemInfoControl.h"

#include "Community/Control/CurrencyLabel.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/FormatText.h"

CCB_KIND(ItemInfoControl)

static std::optional<kUIMenuTag> wayToMore(int id) {
    // Decides both whether a currency can have a button and where that leads; an id without a case
    // gets none.
    switch (id) {
    case ItemId::silver:
        return MenuTag::worldMap;
    case ItemId::gold:
        return MenuTag::recharge;
    case ItemId::power:
        return MenuTag::eventBoard;
    default:
        return {};
    }
}

void ItemInfoControl::loadView(const std::vector<int>& ids, int priority, bool withAddButtons) {
    // The exchange stores the new ids and loops over the old ones, so a second call replaces the
    // row and leaves children with other tags alone.
    for (int id : std::exchange(shownIds, ids)) removeChildByTag(id);
    basePriority = priority;
    float x = 0;
    for (int id : ids) {
        place(this, createUserInfoNode(id, withAddButtons), {x, 0})->tag = id;
        x += 160;
    }
}

Node* ItemInfoControl::createUserInfoNode(int id, bool withAdd) {
    Sprite* const backing = Sprite::create();
    backing->setPicture("public/public_num_bg.png");
    const auto [right, middle] = backing->getContentSize().at(Anchor::right);

    if (Sprite* icon =
            place(backing, Sprite::create(formatText("item_%d.png", id)), {0, middle}, Anchor::left))
        icon->setScale(0.5f);
    place(backing, CurrencyLabel::create(id), {74, middle})->tag = countTag;

    if (withAdd && wayToMore(id)) {
        // Well ahead of the panel's pages and lists, but not of a box that is opened over it.
        const int ahead = std::max(basePriority - 99, Priority::messageBox + 1);
        // A smaller number is asked first. The button wants 99 less than the panel but stays above
        // the message box's number; std::min() then keeps it from falling behind its own panel
        // where that limit is the larger number.
        QzButton* const add = QzButton::create("public/public_add.png", std::min(ahead, basePriority));
        add->onTouchEnd = {this, &ItemInfoControl::onAddClick};
        add->tag = id;
        place(backing, add, {right - 15, middle}, Anchor::left)->setZOrder(100);
    }
    return backing;
}

void ItemInfoControl::onAddClick(Node* button) {
    if (const auto way = wayToMore(button->tag))
        SubLayerManager::getInstance()->showSubLayerByTag(*way, ShowSubLayerType::push);
}
