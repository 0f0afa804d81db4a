// Asks how often to practise inner force, and whether for pills or for gold. Nothing in the game opens it.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Controlls/QzGroup.h"
#include "engine/label.h"

class CCBInForceBatchLayer : public LayoutPanel<CCBInForceBatchLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "NerveNew/InForceBatch.ccbi";

    Callback<int, bool> onConfirm; // gets the count, and whether pills pay for it

    void setPillCount(int pills) { pillCount = pills; }

private:
    static constexpr int goldATime = 2;

    CCB_NODES(QzSelectButton, optMedicine, optGold)
    CCB_NODES(Label, optMedicineText, optGoldText, lblCount, lblCost)
    CCB_NODES(Node, spriteReduce, spriteAdd)
    CCB_SELECTOR_AS("onCultivate", onCultivateBtn)

    void loadLayer() override;
    bool withPills() const { return optMedicine->getTurnOn(); }
    void onSelect();
    void onAddBtn();
    void onReduceBtn() { setCount(std::max(count - 1, 1)); }
    void setCount(int times);
    void onCultivateBtn();

    const Ref<QzGroup> options = QzGroup::create();
    int count = 1, pillCount = 0;
};
