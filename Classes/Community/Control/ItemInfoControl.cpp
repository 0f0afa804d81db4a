#include "Community/Control/ItemInfoControl.h"

#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"

CCB_KIND(ItemInfoControl)

static std::optional<kUIMenuTag> wayToMore(int id) {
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

u32 ItemInfoControl::getItemCountByID(int id) {
    const UserData* const user = UserData::sharedInstance();
    switch (id) {
    case ItemId::silver:
        return user->getyxb();
    case ItemId::gold:
        return user->getGold();
    case ItemId::power:
        return user->getPower();
    case ItemId::nerve:
        return user->getNerveValue();
    case ItemId::energy:
        return user->getEnery();
    case ItemId::prestige:
        return user->getPrestige();
    default:
        return 0;
    }
}

void ItemInfoControl::loadView(const std::vector<int>& ids, int priority, bool withAddButtons) {
    for (const auto& [id, count] : std::exchange(lastCounts, {})) removeChildByTag(id);
    basePriority = priority;
    float x = 0;
    for (int id : ids) {
        place(this, createUserInfoNode(id, withAddButtons), {x, 0})->tag = id;
        lastCounts[id] = getItemCountByID(id);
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
    addLabel(backing, UserData::getShortNum(getItemCountByID(id)), 18, {74, middle})->tag = countTag;

    if (withAdd && wayToMore(id)) {
        QzButton* const add = QzButton::create("public/public_add.png", basePriority - 99);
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

static void resetNode(Label* label) {
    label->color = Colors::white;
    label->visible = true;
}

static void blinkInfo(Label* label, Color color) {
    label->stopAllActions();
    label->color = color;
    label->runAction(Act::sequence({Act::blink(1, 3), Act::call(label, resetNode)}));
}

void ItemInfoControl::refreshUserInfo() {
    for (auto& [id, shown] : lastCounts) {
        const Node* const backing = getChildByTag(id);
        Label* const label = backing ? backing->getChildByTag<Label>(countTag) : nullptr;
        const u32 count = getItemCountByID(id);
        if (!label || count == shown) continue;
        label->text = UserData::getShortNum(count);
        blinkInfo(label, count > shown ? Colors::green : Colors::red);
        shown = count;
    }
}

// A panel that the router has kept must not come back with old numbers.
void ItemInfoControl::onEnter() {
    Node::onEnter();
    refreshUserInfo();
}
