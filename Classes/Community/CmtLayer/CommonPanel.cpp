/*
 * Lays out menu icons in a grid and shows a count and a dot on each. setInfo fixes columns, rows
 * and frame size, and every icon added or removed then places all of them anew. A tap clears the
 * tutorial's tip and goes on to the callback given to setBtnCb. The badges are refreshed with each
 * added icon and each HAS_DAILY_NOTE.
 */
#include "Community/CmtLayer/CommonPanel.h"

#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/MenuBadges.h"
#include "Community/Control/NoticeCoat.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/TouchLayer.h"

namespace {
constexpr Size iconCell{90, 95};

void showIconCount(Node* icon, int count) {
    constexpr int countTag = 101;

    // The old badge goes first, so that a refresh does not stack them and a count of zero leaves
    // none.
    icon->removeChildByTag(countTag);
    if (count <= 0) return;
    Sprite* const badge =
        place(icon, Sprite::create("Community/count_badge.png"), icon->getContentSize().at({0.9f, 0.86f}));
    if (!badge) return;
    badge->tag = countTag;
    addLabel(badge, count > 9 ? "9+" : std::to_string(count), 16, badge->getContentSize().centre());
}
} // namespace

CommonPanel::CommonPanel() {
    setPicture("CCBCommunityResource/tip_frame.png", {0, 0, 138, 104}, {30, 30, 40, 40});
    anchor = {0.85f, 1};
}

void CommonPanel::setInfo(int slots, int columnCount) {
    // At least one column, as both the rows and the places of the icons are found by dividing by
    // it.
    columns = std::max(columnCount, 1);
    // Rounds up: 9 slots in 4 columns give 3 rows, and a frame of 393 by 325.
    rows = (slots + columns - 1) / columns;
    setContentSize({columns * iconCell.width + 33, rows * iconCell.height + 40});
    reSortIcon();
}

void CommonPanel::addIconBtn(const std::string& image, kUIMenuTag menuTag) {
    if (SubLayerManager::isLocked(menuTag)) return;
    QzButton* const icon = addChild(QzButton::create(image, Priority::routedPanel - 1), 0, menuTag);
    if (!icon) return;

    addMenuCaption(icon, menuTag);
    icon->onTouchEnd = {this, &CommonPanel::onShowSubViewByTag};
    icons.emplace_back(icon);
    reSortIcon();
    showBadges();
}

void CommonPanel::removeIconBtn(kUIMenuTag menuTag) {
    // An icon is held both in the list and as a child, so it must leave both. The others then
    // close the gap.
    std::erase_if(icons, [menuTag](const Node* icon) { return icon->tag == menuTag; });
    removeChildByTag(menuTag);
    reSortIcon();
}

void CommonPanel::onShowSubViewByTag(Node* icon) {
    panelHooks().removeControlTip();
    onIcon(icon);
}

void CommonPanel::reSortIcon() {
    for (int index = 0; Node* const icon : icons) {
        // Fills rows from the top left, with y growing upwards. In 4 columns and 3 rows, index 0
        // lies at (61, 263) and index 5, in the second column of the second row, at (151, 168).
        icon->position = {index % columns * iconCell.width + 61,
                          (rows - index / columns) * iconCell.height - 22};
        ++index;
    }
}

void CommonPanel::showBadges() {
    for (Node* const icon : icons) {
        const auto menu = kUIMenuTag(icon->tag);
        showIconCount(icon, menuCount(menu));
        setNoticeCoat(icon, hasMenuDot(menu), menu == MenuTag::wantedTasks); // its count stands on the right
    }
}
