#include "Community/Control/TabColumn.h"

#include "Utility/LocalLanguage.h"
#include "engine/layout.h"

#include <algorithm>

static constexpr int badgeTag = 2048;

static const bool isAKind = Layouts::addKind(
    "TabColumn", [](LayoutProperties& from) { return TabColumn::create({}, from.get("horizontal", false)); });

TabColumn::TabColumn() {
    group->onSelect = {this, [](TabColumn* self, Node* tab) { self->onSelect(tab->tag); }};
}

TabColumn* TabColumn::create(Size size, bool horizontal) {
    auto* const column = new TabColumn;
    column->setContentSize(size);
    column->horizontal = horizontal;
    return column;
}

QzSelectButton* TabColumn::addTab(int id, const std::string& textKey) {
    auto* const tab = addChild(new QzSelectButton, 0, id);
    if (horizontal) tab->setButtonBgImage("public/public_btn_menu.png", "public/public_btn_menu_sele.png");
    else tab->setButtonBgImage("public/public_btn_menu_big.png", "public/public_btn_menu_big_sele.png");
    tab->swaps = true;
    tab->setTouchPriority(getTouchPriority());
    tab->setLbl(LocalLanguage::getLocalString(textKey), Fonts::bold, 22);
    if (Sprite* badge = tab->addImage("public/public_circle_tip.png", 3, badgeTag)) badge->visible = false;
    group->addBtn(tab);
    arrange();
    return tab;
}

void TabColumn::removeTab(int id) {
    group->removeBtn(getTab(id));
    removeChildByTag(id);
    arrange();
}

void TabColumn::arrange() {
    constexpr float gap = 8, widest = 150, highest = 64;
    const Size box = getContentSize();
    const float share = ((horizontal ? box.width : box.height) + gap) /
                            float(std::max<std::size_t>(group->getButtons().size(), 1)) -
                        gap;
    const Size size =
        horizontal ? Size{std::min(share, widest), box.height} : Size{box.width, std::min(share, highest)};

    Point middle{size.width / 2, box.height - size.height / 2};
    for (QzSelectButton* tab : group->getButtons()) {
        tab->stretchTo(size);
        tab->position = middle;
        if (Node* badge = tab->getChildByTag(badgeTag)) badge->position = {size.width - 8, size.height - 8};
        middle += horizontal ? Point{size.width + gap, 0} : Point{0, -size.height - gap};
    }
}

void TabColumn::select(int id) {
    QzSelectButton* const tab = getTab(id);
    if (!tab || tab->getTurnOn()) return;
    group->setSelectButton(tab);
    onSelect(id);
}

int TabColumn::getSelected() const {
    const Node* const tab = group->getSelectBtn();
    return tab ? tab->tag : none;
}

void TabColumn::setBadge(int id, bool shown) {
    const Node* const tab = getTab(id);
    if (Node* badge = tab ? tab->getChildByTag(badgeTag) : nullptr) badge->visible = shown;
}
