/*
 * Lays out a set of tab buttons in its box and tells onSelect which one was chosen. A group holds
 * the buttons and the selection, and each button's tag is the id its caller gave, so every lookup
 * goes by tag. Each added tab leads to arrange(), which sizes them all anew and moves them into a
 * scrolling list once they would get too low. Badges and marks are tagged children of the buttons,
 * which is how later calls find them.
 */
#include "Community/Control/TabColumn.h"

#include "Community/Control/ListBox.h"
#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"
#include "engine/layout.h"

#include <algorithm>

static constexpr int badgeTag = 2048, kindMarkTag = 2049;

// Nothing reads the bool; its initialiser is there to register the kind at start-up, so that
// layouts can name it.
static const bool tabColumnIsAKind = Layouts::addKind(
    "TabColumn", [](LayoutProperties& from) { return TabColumn::create({}, from.get("horizontal", false)); });

TabColumn::TabColumn() {
    // The group reports the button itself, and its tag is passed on as the id.
    group->onSelect = {this, [](TabColumn* self, Node* tab) { self->onSelect(tab->tag); }};
}

TabColumn* TabColumn::create(Size size, bool horizontal) {
    auto* const column = new TabColumn;
    column->setContentSize(size);
    column->horizontal = horizontal;
    return column;
}

QzSelectButton* TabColumn::addTab(int id, const std::string& textKey) {
    return addTabWithText(id, LocalLanguage::getLocalString(textKey));
}

QzSelectButton* TabColumn::addTabWithText(int id, const std::string& caption) {
    auto* const tab = addChild(new QzSelectButton, 0, id);
    if (horizontal) tab->setButtonBgImage("public/public_btn_menu.png", "public/public_btn_menu_sele.png");
    else tab->setButtonBgImage("public/public_btn_menu_big.png", "public/public_btn_menu_big_sele.png");
    tab->swaps = true;
    tab->setTouchPriority(getTouchPriority());
    tab->setLbl(caption, Fonts::bold, 20);
    const char* const picture = badge == Badge::fire ? "public/tab_fire.png" : "public/public_circle_tip.png";
    // The badge is made with the tab but stays hidden until setBadge() shows it.
    if (Sprite* sprite = tab->addImage(picture, 3, badgeTag)) sprite->visible = false;
    group->addBtn(tab);
    arrange();
    return tab;
}

QzSelectButton* TabColumn::getTab(int id) const {
    for (QzSelectButton* tab : group->getButtons())
        if (tab->tag == id) return tab;
    return nullptr;
}

void TabColumn::removeTabs() {
    // It walks a copy, since removeBtn() changes the group's own list, and the Ref keeps each tab
    // alive until it is detached.
    for (const Ref<QzSelectButton>& tab : std::vector(group->getButtons())) {
        group->removeBtn(tab);
        tab->detach();
    }
    // The pointer is cleared as the list goes, so that the next arrange() starts without one.
    if (list) std::exchange(list, nullptr)->detach();
}

void TabColumn::arrange() {
    constexpr float gap = 8, widest = 150, highest = 64, lowest = 48, scrolling = 58;
    const std::vector<Node*> tabs(group->getButtons().begin(), group->getButtons().end());
    const Size box = getContentSize();
    // n tabs have n - 1 gaps between them, hence one gap is added before dividing and taken off
    // after. In a box 440 high, 5 tabs get 448 / 5 - 8 = 81.6, which is cut to 64; 8 tabs get
    // exactly 48 and still fit; 9 would get about 41.8, so they scroll at 58 each. Counting at
    // least one tab avoids a division by zero.
    const float share =
        ((horizontal ? box.width : box.height) + gap) / float(std::max<std::size_t>(tabs.size(), 1)) - gap;
    // Only a column scrolls; the tabs of a row just get narrower.
    const bool scrolls = !horizontal && share < lowest;
    const Size size = horizontal ? Size{std::min(share, widest), box.height}
                                 : Size{box.width, scrolls ? scrolling : std::min(share, highest)};

    // This is the centre of the first tab, and y grows upwards. With a height of 64 in a box of
    // 440 the centres are at 408, 336 and so on, 72 apart.
    Point middle{size.width / 2, box.height - size.height / 2};
    for (QzSelectButton* tab : group->getButtons()) {
        tab->stretchTo(size);
        tab->visible = true;
        // Tabs that scroll get their places from the list, as its cells.
        if (!scrolls) place(this, tab, middle);
        if (Node* sprite = tab->getChildByTag(badgeTag))
            sprite->position = {size.width - 14, size.height - 14};
        if (Node* mark = tab->getChildByTag(kindMarkTag)) mark->position.y = size.height;
        middle += horizontal ? Point{size.width + gap, 0} : Point{0, -size.height - gap};
    }

    if (scrolls && !list) list = addChild(ListBox::create(box, getTouchPriority()));
    if (scrolls) list->setCells(tabs);
    else if (list) std::exchange(list, nullptr)->detach();
}

void TabColumn::select(int id) {
    QzSelectButton* const tab = getTab(id);
    // A tab that is already on is left alone, so onSelect is not called again for it. Whoever
    // wants that has to call selectNone() first.
    if (!tab || tab->getTurnOn()) return;
    group->setSelectButton(tab);
    if (list) list->scrollToRow(group->getSelectIndex());
    // This comes last, so that getSelected() already gives the new id to the one who is called.
    onSelect(id);
}

void TabColumn::selectNone() { group->setSelectButton(nullptr); }

int TabColumn::getSelected() const {
    const Node* const tab = group->getSelectBtn();
    return tab ? tab->tag : none;
}

void TabColumn::setBadge(int id, bool shown) {
    const Node* const tab = getTab(id);
    if (Node* sprite = tab ? tab->getChildByTag(badgeTag) : nullptr) sprite->visible = shown;
}

static Sprite* createRibbon(const char* picture, const char* textKey) {
    Sprite* const ribbon = Sprite::create(picture);
    if (ribbon)
        addLabel(ribbon, LocalLanguage::getLocalString(textKey), 14, ribbon->getContentSize().centre());
    return ribbon;
}

void TabColumn::setMark(int id, Mark mark) {
    Node* const tab = getTab(id);
    if (!tab) return;
    // The old mark goes first, so a tab has one at most, and Mark::none merely clears it.
    tab->removeChildByTag(kindMarkTag);
    Sprite* const sprite = mark == Mark::hot     ? createRibbon("public/tab_ribbon_hot.png", "tab_mark_hot")
                           : mark == Mark::fresh ? createRibbon("public/tab_ribbon_new.png", "tab_mark_new")
                           : mark == Mark::time  ? Sprite::create("public/tab_time.png")
                                                 : nullptr;
    if (sprite) sprite->setScale(0.85f); // clear of a long caption
    tab->addChild(place(tab, sprite, {0, tab->getContentSize().height}, Anchor::topLeft), 3, kindMarkTag);
}
