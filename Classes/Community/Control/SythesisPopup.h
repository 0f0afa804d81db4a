// The popup that makes a finer seed, or a finer sword shard, out of several of the grade below. The farm, the
// sword's window and the bag add one to themselves:
//
//     if (auto* popup = addChild(CCBSeedSythesisLayer::create(), 1)) popup->loadView(seedId, owned);
#pragma once

#include "Community/Control/ItemView.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/LayoutPanel.h"

class SythesisPopup : public LayoutPanel<SythesisPopup, GrayLayer> {
public:
    // After each combining, its note carries two of these in a std::vector: what went, and what came.
    struct Change {
        u32 itemId;
        i32 by;
    };

    void loadView(u32 itemId, int ownedCount); // an item without a recipe leaves it empty

protected:
    virtual u32 recipeFor(u32 itemId) const = 0;
    virtual const char* lackKey() const = 0;
    virtual const char* changeNote() const = 0;

private:
    enum ButtonTag { combineAll = 101, combineOnce = 102 };

    CCB_NODES(ItemView, spr_item, spr_item_new)
    CCB_NODES(Label, lbl_item, lbl_item_new, lbl_item_cnt)
    CCB_NODES(ControlButton, btn_sythesis_sigle, btn_sythesis_all, btn_close)
    CCB_SELECTORS(onSythesisClick, onCloseClick)

    void loadLayer() override { touch(-90, -91); }
    void showCount();
    void onSythesisClick(Node* button);
    void onSythesisCbk(const SwapResult& result);
    virtual void onCloseClick() { removeFromParent(); }

    u32 source = 0;
    int owned = 0, needed = 0;
    PendingSwap combining;
};

class CCBSeedSythesisLayer : public LayoutPanel<CCBSeedSythesisLayer, SythesisPopup> {
public:
    static constexpr auto layoutFile = "village/CCBSeedSythesisLayer.ccbi";

private:
    u32 recipeFor(u32 seedId) const override { return seedId + 452; }
    const char* lackKey() const override { return "str_lack_seed_to_combine"; }
    const char* changeNote() const override { return "REFRESH_SEED_CNT_NOTE"; }
    void onCloseClick() override;
};

class CCBSwordSythesisLayer : public LayoutPanel<CCBSwordSythesisLayer, SythesisPopup> {
public:
    static constexpr auto layoutFile = "CCBFlySword/CCBSwordSythesisLayer.ccbi";

private:
    u32 recipeFor(u32 shardId) const override { return shardId == 21102 ? 10332 : 10331; }
    const char* lackKey() const override { return "str_lack_chip_to_combine_sword"; }
    const char* changeNote() const override { return "REFRESH_SWORD_CNT_NOTE"; }
};
