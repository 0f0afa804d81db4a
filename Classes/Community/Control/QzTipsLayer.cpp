#include "Community/Control/QzTipsLayer.h"

#include "Community/Control/EquipTips.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"

QzTipsLayer::QzTipsLayer() {
    tag = layerTag;
    setPrority(priority);
    addChild(Node::create())->name = KeyNames::wayOut; // in the corner, where no tip has its buttons
}

void QzTipsLayer::setTips(QzTips* first, QzTips* second) {
    tip = addChild(first);
    compareTip = addChild(second);
}

void QzTipsLayer::onEnter() {
    GrayLayer::onEnter();
    if (!centred || !tip) return;
    centre(tip);
    if (!compareTip) return;
    centre(compareTip);

    auto* const piece = dynamic_cast<EquipTips*>(tip);
    auto* const worn = dynamic_cast<EquipTips*>(compareTip);
    if (piece && worn) piece->setCompareEquip(worn->getFightPoint());

    // Their tops are level, and it is the taller one that stays in the middle: so neither leaves the screen.
    constexpr float gap = 10;
    const Size right = tip->getContentSize(), left = compareTip->getContentSize();
    const float height = std::max(right.height, left.height);
    tip->position += {(right.width + gap) / 2, (height - right.height) / 2};
    compareTip->position += {-(left.width + gap) / 2, (height - left.height) / 2};
}

bool QzTipsLayer::touchBegan(const Touch&) {
    removeFromParent();
    return true;
}

void showTip(QzTips* tip, QzTips* compareTip) {
    QzTipsLayer* const layer = QzTipsLayer::create();
    layer->setTips(tip, compareTip);
    QzTopLayer::getInstance()->addChild(layer);
}
