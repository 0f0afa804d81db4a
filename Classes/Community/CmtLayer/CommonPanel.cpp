#include "Community/CmtLayer/CommonPanel.h"

#include "Community/SubLayerManager.h"
#include "Controlls/QzButton.h"
#include "Controlls/TouchLayer.h"

static constexpr Size cell{90, 95};

CommonPanel::CommonPanel() {
    setPicture("CCBCommunityResource/tip_frame.png", {0, 0, 138, 104}, {30, 30, 40, 40});
    anchor = {0.85f, 1};
}

void CommonPanel::setInfo(int slots, int columnCount) {
    columns = std::max(columnCount, 1);
    rows = (slots + columns - 1) / columns;
    setContentSize({columns * cell.width + 33, rows * cell.height + 60});
}

void CommonPanel::addIconBtn(const std::string& image, kUIMenuTag menuTag) {
    if (SubLayerManager::isLocked(menuTag)) return;
    QzButton* const icon = addChild(QzButton::create(image, Priority::routedPanel - 1), 0, menuTag);
    if (!icon) return;

    const int column = iconCount % columns, row = iconCount / columns;
    icon->position = {column * cell.width + 60, (rows - row) * cell.height - 15};
    icon->onTouchEnd = {this, [](CommonPanel* self, Node* pressed) { self->onIcon(pressed); }};
    ++iconCount;
}
