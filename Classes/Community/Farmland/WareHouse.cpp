/*
 * Keeps the number of each kind of seed and shows the kinds in ten slots. A tap only reports the
 * seed through onChoose; the owner decides and calls mark, which frames it. The counts alter
 * through change, and refreshItems then rebuilds the slots from them, so call it after altering
 * them. onChoose has to be set before the store is opened.
 */
#include "Community/Farmland/WareHouse.h"

#include "Controlls/Placement.h"
#include "engine/actions.h"
#include "engine/sprite.h"
#include "engine/touches.h"

constexpr Point openPlace{0, 30}, shutPlace{-250, 30};
constexpr int chosenFrameTag = 1;

void WareHouse::loadLayer() {
    touch(-30, -31);
    setTouchPriority(-30);
    setTouchEnabled(true);
    position = shutPlace;
    refreshItems();
}

bool WareHouse::touchBegan(const Touch& touch) { return getWorldBox().contains(touch.location); }

void WareHouse::openWareHouse(bool open) {
    // The same state again does nothing, so shutting reports noSeed once.
    if (std::exchange(isOpen, open) == open) return;
    stopAllActions();
    runAction(Act::easeSineInOut(Act::moveTo(0.5, open ? openPlace : shutPlace)));
    if (!open) onChoose(noSeed);
}

void WareHouse::refresh(const std::vector<item_unit_t>& seeds) {
    counts.clear();
    for (const auto [seedId, count] : seeds) change(seedId, int(count));
    refreshItems();
}

void WareHouse::useItem(u32 seedId) {
    change(seedId, -1);
    refreshItems();
    // Spending the last of the marked kind ends the choice, since there is nothing left to plant.
    if (seedId == marked && getCount(seedId) == 0) onChoose(noSeed);
}

void WareHouse::refreshAfterSythesis(const std::vector<SythesisPopup::Change>* changes) {
    if (!changes) return;
    for (const auto [seedId, by] : *changes) change(seedId, by);
    refreshItems();
}

void WareHouse::change(u32 seedId, int by) {
    // Kinds at 0 or below are removed, so isEmpty holds exactly when no seed is left, and a
    // missing kind less 1 leaves no entry.
    if ((counts[seedId] += by) <= 0) counts.erase(seedId);
}

int WareHouse::getCount(u32 seedId) const {
    const auto found = counts.find(seedId);
    return found == counts.end() ? 0 : found->second;
}

Node* WareHouse::getItem(std::size_t index) const { return index < slots.size() ? slots[index] : nullptr; }

void WareHouse::refreshItems() {
    constexpr int slotCount = 10;
    constexpr Size cellSize{102, 112};

    slots.clear();
    std::vector<Node*> cells;
    auto seed = counts.begin();
    while (std::ssize(cells) < slotCount) {
        Node* const cell = cells.emplace_back(Node::create());
        cell->setContentSize(cellSize);
        ItemView* const slot = slots.emplace_back(place(cell, ItemView::create(0), {cellSize.width / 2, 66}));
        if (seed == counts.end()) continue;
        slot->nameWidth = cellSize.width;
        slot->onTap = {this, [seedId = seed->first](WareHouse* self) { self->onChoose(seedId); }};
        slot->setItem(seed->first, seed->second);
        ++seed;
    }
    Seeds->setCells(cells);
    // The new slots have no frame yet, so the mark is set again.
    mark(marked);
}

void WareHouse::mark(u32 seedId) {
    marked = seedId;
    for (ItemView* slot : slots) {
        // Removed first, so that marking twice does not lay two frames over each other.
        slot->removeChildByTag(chosenFrameTag);
        if (marked == noSeed || slot->getItemId() != marked) continue;
        Sprite* const frame = Sprite::create("public/public_bag_frame_sele.png");
        if (place(slot, frame, slot->getContentSize().centre())) frame->tag = chosenFrameTag;
    }
}
