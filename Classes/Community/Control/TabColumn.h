// Tabs from the top of its box down, each with a red dot for when something waits there. They are as wide as
// the box, and get lower where they are many. With horizontal="true" they stand in a row.
//
//     <TabColumn name="Tabs" at="30,40" size="170,440"/>
//     Tabs->onSelect = {this, &Window::showPage};
//     Tabs->addTab(giftsPage, "tab_gifts");
//     Tabs->select(giftsPage);
#pragma once

#include "Controlls/ButtonHolder.h"
#include "Controlls/QzGroup.h"

class TabColumn : public ButtonHolder {
public:
    static constexpr int none = -1;

    TabColumn();
    static TabColumn* create(Size size, bool horizontal = false);

    Callback<int> onSelect; // gets the id of the tab that has become the selected one

    QzSelectButton* addTab(int id, const std::string& textKey);
    void removeTab(int id);
    QzSelectButton* getTab(int id) const { return getChildByTag<QzSelectButton>(id); }

    void select(int id); // as a tap does; an unknown id changes nothing
    int getSelected() const;
    void setBadge(int id, bool shown);

private:
    void arrange();

    const Ref<QzGroup> group = QzGroup::create();
    bool horizontal = false;
};
