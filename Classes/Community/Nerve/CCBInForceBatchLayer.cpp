/*
 * Lets the player choose between pills and gold and set a number of times, then passes both to
 * onConfirm and closes. The choice of payment decides the limit, the colours and the wording of
 * the cost, and the limit is worked out again at each step up. Nothing is paid here: that is left
 * to whoever set onConfirm.
 */
#include "Community/Nerve/CCBInForceBatchLayer.h"

#include "Controlls/CCBUtils.h"
#include "Controlls/QzDownButton.h"
#include "Controlls/QzTopLayer.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBInForceBatchLayer)

void CCBInForceBatchLayer::loadLayer() {
    if (auto* minus = CCBUtils::createDownButton(
            "public/public_btn_red_reduce.png", "public/public_btn_red_reduce_light.png", 0, spriteReduce))
        minus->onTouchBegin = {this, &CCBInForceBatchLayer::onReduceBtn};
    if (auto* plus = CCBUtils::createDownButton(
            "public/public_btn_red_add.png", "public/public_btn_red_add_light.png", 0, spriteAdd))
        plus->onTouchBegin = {this, &CCBInForceBatchLayer::onAddBtn};
    touch(-40, -41);

    for (QzSelectButton* option : std::array<QzSelectButton*, 2>{optMedicine, optGold}) {
        option->setTouchRect({-15, -15, 160, 50});
        options->addBtn(option);
    }
    // Set before btnTouch(), so that the first choice already finds its handler.
    options->onSelect = {this, &CCBInForceBatchLayer::onSelect};
    options->btnTouch(optMedicine);
}

void CCBInForceBatchLayer::onSelect() {
    optMedicineText->color = withPills() ? Colors::green : Colors::yellow;
    optGoldText->color = withPills() ? Colors::yellow : Colors::green;
    // The count starts again because the limits differ: 30 pills allow 30 times, but 30 gold only
    // 15.
    setCount(1);
}

void CCBInForceBatchLayer::onAddBtn() {
    // Whole division drops the odd coin: 7 gold pay for 3 times.
    const i64 most = withPills() ? pillCount : UserData::sharedInstance()->getGold() / goldATime;
    if (count < most) return setCount(count + 1);
    showLocalTip(withPills() ? "CCBInForceBatchLayer_tip_1" : "CCBInForceBatchLayer_tip_2");
}

void CCBInForceBatchLayer::setCount(int times) {
    count = times;
    lblCount->text = std::to_string(count);
    lblCost->text =
        withPills()
            ? LocalLanguage::formatLocalString("CCBInForceBatchLayer_tip_3", count)
            : LocalLanguage::formatLocalString("CCBInForceBatchLayer_tip_4", count * goldATime, count);
}

void CCBInForceBatchLayer::onCultivateBtn() {
    onConfirm(count, withPills());
    removeFromParent();
}
