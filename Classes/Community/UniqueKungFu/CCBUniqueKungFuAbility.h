// The hero among the six books that he wears, what they give him, and the books in his bag.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/SkillHero.h"
#include "Community/UniqueKungFu/BookAttributes.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Sword.h"
#include "engine/label.h"
#include "engine/sprite.h"

// Each observed note redraws just its own part, while CCB_RENEW runs all four updates. The update
// methods read UserData afresh, so they can run in any order and repeatedly; the state kept
// between them is the figure and the last count of worn books.
class CCBUniqueKungFuAbility : public LayoutPanel<CCBUniqueKungFuAbility, ButtonHolder> {
public:
    static constexpr auto layoutFile = "CCBUniqueKungFu/CCBUniqueKungFuAbility.ccbi";

private:
    CCB_NUMBERED(Sprite, SprItem, 1, 6) // by slot
    CCB_NODES(Node, NodeHero, SprLight, LblNoEffect)
    CCB_NODES(ListBox, NodeBag, NodeEffect)
    CCB_NODES(Label, LblName, LblLV, LblBagSize)
    CCB_NODES(DigitLabel, LblFightPoint)
    CCB_SELECTORS(onSoldAll, onDecomposeAll)
    CCB_OBSERVE("BAGEQUIPCHANGE_NOTE", updateEquip)
    CCB_OBSERVE("UNIQUE_KUNGFU_CHANGE_NOTE", updateBag)
    CCB_OBSERVE("BAGSIZECHANGE_NOTE", updateBagSize)
    CCB_OBSERVE("ATTRBITECHANGE_NOTE", updateFightPoint)
    CCB_OBSERVE("UNIQUE_KUNG_FU_DEAL", dealResult)
    CCB_RENEW(updateEquip(); updateBag(); updateBagSize(); updateFightPoint())

    void loadLayer() override;

    void updateEquip();
    void showEmptySlot(int slot);
    void updateEffect(const BookLines& lines);
    void callEquip();
    void callNormal();
    // A full turn takes this long, so a smaller number is faster: 1 while he runs, 40 while he
    // stands.
    void turnLight(double secondsATurn);
    void updateBag();
    void updateBagSize();
    void updateFightPoint();

    void onAddNewOne(Node* button); // its tag is the slot
    void onSoldAll() { dealByQuality(dealSell); }
    void onDecomposeAll() { dealByQuality(dealDecompose); }
    // Static, as it needs nothing from the panel: the popup gathers the books itself.
    static void dealByQuality(eUniqueKungFuDealType kind);
    void dealResult(const cli_user_decompose_book_out* result);

    // Weak because NodeHero holds the figure as its child; test it before use.
    Weak<SkillHero> figure;
    // Empty until the first updateEquip, which tells "not shown yet" from "wears none".
    std::optional<int> wornCount; // as last shown
};
