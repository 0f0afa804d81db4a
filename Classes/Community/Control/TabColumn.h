// Tabs from the top of its box down, each with a mark for when something waits there. They are as wide as the
// box, get lower where they are many, and scroll where they are more. With horizontal="true" they stand in a
// row.
//
//     <TabColumn name="Tabs" at="30,40" size="170,440"/>
//     Tabs->onSelect = {this, &Window::showPage};
//     Tabs->addTab(giftsPage, "tab_gifts");
//     Tabs->select(giftsPage);
#pragma once

#include "Controlls/ButtonHolder.h"
#include "Controlls/QzGroup.h"

class ListBox;

class TabColumn : public ButtonHolder {
public:
    static constexpr int none = -1;

    enum class Badge { redDot, fire };          // at the right: something waits
    enum class Mark { none, hot, fresh, time }; // at the left: what kind of tab it is

    TabColumn();
    static TabColumn* create(Size size, bool horizontal = false);

    Callback<int> onSelect;      // gets the id of the tab that has become the selected one
    Badge badge = Badge::redDot; // of the tabs that are added from now on

    QzSelectButton* addTab(int id, const std::string& textKey);
    QzSelectButton* addTabWithText(int id, const std::string& caption);
    QzSelectButton* getTab(int id) const;
    void removeTabs();

    void select(int id); // as a tap does, and scrolls to it; an unknown id changes nothing
    void selectNone();   // calls nobody
    int getSelected() const;
    void setBadge(int id, bool shown);
    void setMark(int id, Mark mark);

private:
    void arrange();

    const Ref<QzGroup> group = QzGroup::create();
    ListBox* list = nullptr; // while they do not fit
    bool horizontal = false;
};
