/*
 * Fills a popup with its texts and a strip of numbers, and on the sure button hands the number
 * chosen to the opener's callback before the popup goes.
 */
#include "Community/Control/CCBNumberSelect.h"

#include "Controlls/QzNumberView.h"

void CCBNumberSelect::setTimes(const std::string& title,
                               const std::string& description,
                               const std::string& sureText,
                               int initial,
                               int maximum,
                               int priority) {
    touch(priority, priority - 1);
    lblName->text = title;
    lblDesc->text = description;
    btnSure->setTitle(sureText);

    // The strip of an earlier call goes first, so that two never overlap.
    nodeBg->removeAllChildren();
    numbers = nodeBg->addChild(QzNumberView::create(maximum, priority - 1));
    numbers->setTimes(initial);
}

void CCBNumberSelect::onSure() {
    if (numbers) onNumberSelectSure(numbers->getTimes());
    removeFromParent();
}
