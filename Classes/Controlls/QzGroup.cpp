/*
 * Keeps select buttons exclusive by taking over their tap callback, so that a tap on one reaches
 * btnTouch(). No index is stored: the selection is read from the buttons themselves, so it follows
 * changes made to them directly.
 */
#include "Controlls/QzGroup.h"

#include <algorithm>

void QzGroup::addBtn(QzSelectButton* button) {
    // A second entry for the same button would shift the indices of those after it.
    if (!button || std::count(buttons.begin(), buttons.end(), button)) return;
    buttons.emplace_back(button);
    button->onTouchEnd = {this, &QzGroup::btnTouch};
}

void QzGroup::removeBtn(QzSelectButton* button) { std::erase(buttons, button); }

int QzGroup::getSelectIndex() const {
    const auto found =
        std::ranges::find_if(buttons, [](QzSelectButton* button) { return button->getTurnOn(); });
    return found == buttons.end() ? -1 : int(found - buttons.begin());
}

QzSelectButton* QzGroup::getSelectBtn() const {
    const int index = getSelectIndex();
    return index < 0 ? nullptr : buttons[index];
}

void QzGroup::setSelectButton(QzSelectButton* button) {
    for (QzSelectButton* other : buttons) {
        if (other != button) other->unselet();
    }
    if (button) button->selet();
}

void QzGroup::setSelectButtonByIndex(int index) {
    if (index >= 0 && index < std::ssize(buttons)) setSelectButton(buttons[index]);
}

void QzGroup::btnTouch(Node* button) {
    // A disabled button that is on stays on, so two can be on at once; getSelectIndex() then
    // answers the earlier one.
    for (QzSelectButton* other : buttons) {
        if (other == button) other->selet(); // code calls this too, in a finger's place
        else if (other->getEnable()) other->unselet();
    }
    onSelect(button);
}
