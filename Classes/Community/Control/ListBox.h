// A list or a grid that scrolls, where a layout has left room for it. It sees to the priorities: the
// buttons of its rows have that of the panel's buttons, and the list comes just before them.
//
//     <ListBox name="Goods" at="30,30" size="600,400" columns="4" gap="8"/>        or horizontal="true"
//     Goods->fill(goods, [&](const Good& good) { return GoodsCell::create(good); });
#pragma once

#include "Controlls/ButtonHolder.h"

class QzListView;

class ListBox : public ButtonHolder {
public:
    static ListBox* create(Size size, int priority);

    // They count from the next filling.
    int columns = 1; // of a vertical one
    float gap = 8;
    bool horizontal = false;
    std::string emptyText; // shown where there is nothing else
    bool hasArrow = false; // points to what is out of sight: on to the end, and from there back

    // A cell is any node with a content size, and takes no touch but by its buttons. Null ones are left out.
    // Filled anew, the list stays where it was scrolled to; one that was emptied begins at its start.
    void setCells(std::vector<Node*> cells);

    template <class Entries, class MakeCell> void fill(const Entries& entries, MakeCell makeCell) {
        std::vector<Node*> cells;
        for (const auto& entry : entries) cells.push_back(makeCell(entry));
        setCells(std::move(cells));
    }

    bool isEmpty() const;

    // Brings that row, or that cell of a horizontal list, near the middle, unless all of it is in sight.
    void scrollToRow(int index);

    void setButtonPriority(int priority) override;

private:
    std::vector<Node*> inRows(const std::vector<Node*>& cells) const;
    void addArrow();
    void turnArrow();

    QzListView* list = nullptr;
    Node* arrow = nullptr;
};
