// Select buttons of which one is selected at a time. It is no node: its owner keeps it in a Ref, and once it
// is gone its buttons call nobody.
#pragma once

#include "Controlls/QzSelectButton.h"

class QzGroup : public Object {
public:
    static QzGroup* create() { return new QzGroup; }

    Callback<Node*> onSelect; // gets the button that the player has chosen

    void addBtn(QzSelectButton* button); // takes over its onTouchEnd
    void removeBtn(QzSelectButton* button);
    const std::vector<Ref<QzSelectButton>>& getButtons() const { return buttons; }

    QzSelectButton* getSelectBtn() const; // null for none
    int getSelectIndex() const;           // -1 for none

    // Neither calls anybody. Null selects none; an index outside the group changes nothing.
    void setSelectButton(QzSelectButton* button);
    void setSelectButtonByIndex(int index);

    void btnTouch(Node* button); // selects it, unselects the enabled others, and calls onSelect

private:
    std::vector<Ref<QzSelectButton>> buttons;
};
