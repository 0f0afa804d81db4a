// The row of currencies at the top of shops and windows. A number that changes blinks, green or red. Layouts
// can contain it; the first currency's middle is at its place, and the others follow 160 points apart.
//
//     Currencies->loadView({ItemId::gold, ItemId::silver}, getPrority(), true);
#pragma once

#include "Controlls/LayoutPanel.h"

class ItemInfoControl : public Node {
public:
    static constexpr int countTag = 777; // of the number, in the child whose tag is the currency's id

    static ItemInfoControl* create() { return new ItemInfoControl; }

    // `priority` is the panel's. Silver, gold and power can have a button that leads to more.
    void loadView(const std::vector<int>& ids, int priority, bool withAddButtons);

private:
    Node* createUserInfoNode(int id, bool withAdd);
    void onAddClick(Node* button);

    int basePriority = 0;
    std::vector<int> shownIds;
};
