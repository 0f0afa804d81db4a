// The farm's store of seeds, which slides in from the left edge.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/SythesisPopup.h"
#include "Controlls/LayoutPanel.h"

class WareHouse : public LayoutPanel<WareHouse, Node> {
public:
    static constexpr auto layoutFile = "village/WareHouse.ccbi";
    static constexpr u32 noSeed = 0;

    Callback<u32> onChoose; // gets the seed that the player has tapped, or noSeed when his choice has ended

    void openWareHouse(bool open);
    void refresh(const std::vector<item_unit_t>& seeds);
    void useItem(u32 seedId);
    void mark(u32 seedId); // as the chosen one

    bool isEmpty() const { return counts.empty(); }
    int getCount(u32 seedId) const;
    Node* getItem(std::size_t index) const; // the slot, or null

    bool touchBegan(const Touch& touch) override; // no plot is tapped through it

private:
    CCB_NODES(ListBox, Seeds)
    CCB_SELECTORS(onShut)
    CCB_OBSERVE("REFRESH_SEED_CNT_NOTE", refreshAfterSythesis)

    void loadLayer() override;
    void onShut() { openWareHouse(false); }
    void refreshAfterSythesis(const std::vector<SythesisPopup::Change>* changes);
    void change(u32 seedId, int by);
    void refreshItems();

    std::map<u32, int, std::greater<>> counts; // the finest first
    std::vector<ItemView*> slots;
    u32 marked = noSeed;
    bool isOpen = false;
};
