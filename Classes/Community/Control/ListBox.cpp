/*
 * Wraps a QzListView that is made at the first filling, when the layout has given the box its
 * size. setCells() drops null cells, bundles the others into rows if it is a grid, hands them to
 * the list and then gives their buttons the priority. From then on an optional arrow is turned
 * each frame by the list's offset. The offset runs from getMinOffset(), which is negative when
 * there is more than fits, up to 0.
 */
#include "Community/Control/ListBox.h"

#include "Controlls/Placement.h"
#include "Controlls/QzListView.h"
#include "engine/actions.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/timers.h"

#include <algorithm>

static constexpr int emptyTextTag = 1;

static const bool listBoxIsAKind = Layouts::addKind("ListBox", [](LayoutProperties& from) {
    ListBox* const box = ListBox::create({}, 0);
    from.read("columns", box->columns);
    from.read("gap", box->gap);
    from.read("horizontal", box->horizontal);
    from.readText("emptyText", box->emptyText);
    from.read("arrow", box->hasArrow);
    return box;
});

ListBox* ListBox::create(Size size, int priority) {
    auto* const box = new ListBox;
    box->setContentSize(size);
    box->setTouchPriority(priority);
    return box;
}

void ListBox::setCells(std::vector<Node*> cells) {
    // Null cells go before the rows are made, so they leave no holes in a grid.
    std::erase(cells, nullptr);
    if (!list) list = addChild(QzListView::createWith(0, getContentSize(), {}, TYPE_ALIGN::centre));
    list->distence = gap;
    list->resetarr(columns > 1 && !horizontal ? inRows(cells) : cells, !horizontal, false);
    // The cells are new and do not have the box's priority yet, so it is applied at each filling.
    setButtonPriority(getTouchPriority());
    // The arrow needs the list, because turnArrow() reads its scroll view. It is made once and
    // kept over later fillings.
    if (hasArrow && !arrow) addArrow();

    removeChildByTag(emptyTextTag);
    if (cells.empty())
        addLabel(this, emptyText, 22, getContentSize().centre(), Colors::grey)->tag = emptyTextTag;
}

bool ListBox::isEmpty() const { return !list || list->getItems().empty(); }

void ListBox::scrollToRow(int index) {
    const std::vector<Node*> rows = list ? list->getItems() : std::vector<Node*>();
    // In a grid the index is that of a row, not of a cell: with 4 columns, cell 9 is in row 9 / 4
    // = 2.
    if (index < 0 || index >= std::ssize(rows)) return;
    ScrollView* const view = list->getScrollView();
    const Size room = getContentSize();
    const Rect row = rows[index]->getBoundingBox();
    // The offset plus the row's place in the container gives its place in the view.
    const Point now = view->getOffset() + Point{row.x, row.y};
    if (horizontal ? now.x >= 0 && now.x + row.width <= room.width
                   : now.y >= 0 && now.y + row.height <= room.height)
        return; // he sees it already

    // This offset would put the row's middle on the view's middle; the clamp keeps it within the
    // scroll range. In a horizontal list 600 wide, a cell from 700 to 800 has its middle at 750
    // and wants 300 - 750 = -450. If the least offset is -300, it gets -300.
    const Point wanted = room.centre() - row.centre();
    const Point least = view->getMinOffset();
    view->setOffset({std::clamp(wanted.x, least.x, 0.f), std::clamp(wanted.y, least.y, 0.f)});
    list->resetListView(!horizontal, false); // which shows the rows that have come into sight
}

void ListBox::addArrow() {
    // The outer node takes the position and rotation, while the picture swings 7 points inside it.
    // So the swing turns along with the arrow.
    arrow = addChild(Node::create(), 1);
    if (Sprite* const picture = place(arrow, Sprite::create("public/public_arrow.png"), {14, 0}))
        picture->runAction(
            Act::forever(Act::sequence({Act::moveBy(0.5, {-7, 0}), Act::moveBy(0.5, {7, 0})})));
    schedule(this, &ListBox::turnArrow, everyFrame());
    turnArrow();
}

void ListBox::turnArrow() {
    const ScrollView* const view = list->getScrollView();
    const Point offset = view->getOffset(), least = view->getMinOffset();
    // A horizontal list starts at offset 0 and ends at the least one; a vertical list starts at
    // the least, with its top in view, and ends at 0. One point of tolerance absorbs rounding.
    const bool isAtEnd = horizontal ? offset.x < least.x + 1 : offset.y > -1;
    // Subtracting from {1, 1} mirrors the anchor: left becomes right, and top becomes bottom.
    const Point start = horizontal ? Anchor::left : Anchor::top, end = Point{1, 1} - start;
    arrow->visible = horizontal ? least.x < 0 : least.y < 0;
    arrow->position = getContentSize().at(isAtEnd ? start : end);
    arrow->rotation =
        (horizontal ? 180.f : -90.f) + (isAtEnd ? 180.f : 0.f); // the picture points to the left
}

std::vector<Node*> ListBox::inRows(const std::vector<Node*>& cells) const {
    // With a width of 600 and 4 columns each column is 150 wide, with middles at 75, 225, 375 and
    // 525. Cell 5 has column 5 % 4 = 1 and sits at 225 in the second row. Every row is as high as
    // the tallest cell of all.
    const float width = getContentSize().width, columnWidth = width / float(columns);
    float height = 0;
    for (const Node* cell : cells) height = std::max(height, cell->getBoundingBox().height);

    std::vector<Node*> rows;
    for (int index = 0; index < std::ssize(cells); ++index) {
        const int column = index % columns;
        if (column == 0) rows.emplace_back(Node::create())->setContentSize({width, height});
        place(rows.back(), cells[index], {(float(column) + 0.5f) * columnWidth, height / 2});
    }
    return rows;
}

void ListBox::setButtonPriority(int priority) {
    setTouchPriority(priority);
    // Before the first filling there is only the number to keep; setCells() applies it later.
    if (!list) return;
    list->getScrollView()->setTouchPriority(priority - 1); // it swallows nothing
    list->getContainer()->setTouchEnabled(false);          // its hidden part would cover the panel's buttons
    for (Node* row : list->getItems()) setButtonPriorities(row, priority);
}
