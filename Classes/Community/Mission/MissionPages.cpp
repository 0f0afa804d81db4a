/*
 * Lays all tiles on one wide sheet, page beside page, which a scroll list moves by a page at a
 * time. show() replaces the whole sheet, so tile pointers and the marker from before must not be
 * relied on after it; select() then puts a new marker in. Swipes report through scrollViewIndex()
 * and the arrows go through turnTo(), and both ways end in the same update of the arrows.
 */
#include "Community/Mission/MissionPages.h"

#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"

CCB_KIND(MissionPages)

// Not before its layout has given it a size.
void MissionPages::build() {
    const Size window = getContentSize();
    list = addChild(QzListScrollView::create(0, 1, window.width, 0, window));
    // Lets the list report a swipe to scrollViewIndex(), which keeps the arrows right.
    list->scrollDelegate = this;
    leftArrow = addArrow("leftbt", -1);
    rightArrow = addArrow("rightbt", 1);
}

QzButton* MissionPages::addArrow(const char* arrowName, int direction) {
    const Size window = getContentSize();
    auto* const arrow = new QzButton;
    arrow->initWithFile("public/arrow_newBig.png", 0);
    arrow->name = arrowName;
    arrow->flipX = direction > 0;
    arrow->setScale(0.6f);
    arrow->onTouchEnd = {
        this, [direction](MissionPages* self) { self->turnTo(self->list->getIndex() + direction, true); }};
    return place(this, arrow, window.centre() + Point{float(direction) * (window.width / 2 + 30), 0});
}

// Fills a page row by row from the top left, and y grows upwards. In a window of 740 by 320, index
// 7 is on page 1, column 1, row 0, so its middle is at 1110, 240.
Point MissionPages::placeOf(int index) const {
    const Size window = getContentSize();
    const int page = index / perPage, column = index % columns, row = index % perPage / columns;
    return {window.width * (float(page) + (float(column) + 0.5f) / columns),
            window.height * (1 - (float(row) + 0.5f) / rows)};
}

void MissionPages::show(const std::vector<Tile>& tiles) {
    if (!list) build();
    // Rounds up, and an empty list still gets one page. 13 tiles make 3 pages, whose last 5 places
    // are filled with the vacant picture.
    const int pages = std::max(1, (int(tiles.size()) + perPage - 1) / perPage);

    Node* const sheet = Node::create();
    sheet->setContentSize({float(pages) * getContentSize().width, getContentSize().height});
    for (int index = 0; index < pages * perPage; ++index) {
        MissionButton* tile = nullptr;
        if (index < std::ssize(tiles)) {
            const auto [missionId, open, stars] = tiles[index];
            tile = MissionButton::create(GameData::getBattleMission(missionId), open, stars, 0);
            if (!tile) logLine("There is no tile for mission %u", missionId);
        }
        if (!tile) {
            place(sheet, Sprite::create("SelectMissionResources/mission_vacant.png"), placeOf(index));
            continue;
        }
        tile->tag = int(tiles[index].missionId);
        tile->createBossImage();
        tile->onTouchEnd = {this, [tile](MissionPages* self) { self->onTap(tile); }};
        place(sheet, tile, placeOf(index));
    }

    // Read before the sheet is exchanged, so that a refresh keeps the player on his page, or on
    // the last one if there are now fewer.
    const int page = std::clamp(list->getCurIndex(), 0, pages - 1); // at which he is
    list->setContainer(sheet);
    list->setPageNum(pages);
    turnTo(page, false);
    // A list that was only just built has had no priority yet, and the tiles are new as well.
    setButtonPriority(getTouchPriority());
}

MissionButton* MissionPages::getTile(int missionId) const {
    // Null before the first show(), and for -1, which stands for no choice.
    return list && missionId > 0 ? list->getContainer()->getChildByTag<MissionButton>(missionId) : nullptr;
}

void MissionPages::select(int missionId) {
    if (marker) marker->removeFromParent();
    const MissionButton* const tile = getTile(missionId);
    if (!tile) return;

    marker = place(
        list->getContainer(), Sprite::create("SelectMissionResources/mission_select.png"), tile->position);
    // Turns the page only when the choice differs from the last one marked. Marking the same
    // mission again after a refresh leaves the player on the page he has swiped to. A tile at x
    // 1110 in a window 740 wide is on page 1.
    if (std::exchange(selected, missionId) != missionId)
        turnTo(int(tile->position.x / getContentSize().width), false);
}

void MissionPages::turnTo(int page, bool animated) {
    // Also what stops an arrow at either end.
    if (page < 0 || page >= list->getPageCount()) return;
    list->setListIndex(page, animated);
    scrollViewIndex(page);
}

void MissionPages::scrollViewIndex(int page) {
    leftArrow->visible = page > 0;
    rightArrow->visible = page + 1 < list->getPageCount();
}

// The list comes just before its tiles, so that a swipe can begin on one.
void MissionPages::setButtonPriority(int priority) {
    ButtonHolder::setButtonPriority(priority);
    if (list) list->setTouchPriority(priority - 1);
}
