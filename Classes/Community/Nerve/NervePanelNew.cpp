/*
 * Draws a hero's meridians as a strip of pages and moves between them. The free functions turn a
 * level and a page into the round and the table rows on view; setLevel() has the pages redraw
 * themselves from these, and lightUp() then plays the opening of fresh points on the balls just
 * drawn. That order matters, because a redraw throws out the old balls together with the actions
 * running on them. A tap travels from the slot through its page to the owner of the panel. During
 * a glide the panel's page is already the goal, while the strip catches up at the end.
 */
#include "Community/Nerve/NervePanelNew.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "Utility/EquipAttribute.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/control_button.h"

#include <cmath>
#include <numbers>

using namespace NervePages;

// Takes off the points of the pages before, then counts whole rounds. At level 70 page 0 gives 70
// / 64 + 1 = 2, but page 1 gives 62 / 64 + 1 = 1, since its second round starts only at row 73.
// From level 0 up the difference is -56 at the least, which the division cuts to 0, so round 1
// remains. The cap matters when a page has filled its last round and the sum would lead past the
// table.
int NervePages::roundShown(int page, int level) {
    constexpr int lastRound = RoleNerveConfig::maxRows / pointsARound;
    return std::min((level - pointsAPage * page) / pointsARound + 1, lastRound);
}

// Rows count from 1, so round 2 of page 1 begins at 64 + 8 + 1 = 73.
int NervePages::firstRowShown(int page, int level) {
    return (roundShown(page, level) - 1) * pointsARound + page * pointsAPage + 1;
}

std::string NervePages::getNerveName(int page, int level) {
    return LocalLanguage::formatLocalString(formatText("CCBNerveDetailNew_tip_%d", 8 + page),
                                            roundShown(page, level));
}

// One meridian: a seated figure, and a thread through its points that shines as far as they are open.
class CCBNerveNewScrollItem : public LayoutPanel<CCBNerveNewScrollItem, Node> {
public:
    static constexpr auto layoutFile = "NerveNew/NerveNewScrollItem.ccbi";

    Callback<Point, int> onSlot;

    void setItem(int page, int level);
    void upgrade(int row);

private:
    CCB_NODES(Sprite, Bg)
    CCB_NODES(Node, Threads, Points)
    CCB_NUMBERED(ControlButton, Slot, 0, 7)
    CCB_SELECTORS(onSlotClick)

    void addThread(Point from, Point to, bool open);
    void addPoint(int slot, int round, int level);
    void onSlotClick(Node* button) { onSlot(button->getWorldBox().centre(), firstRow + button->tag); }

    // The row of slot 0, set by setItem(). Taps, addPoint() and upgrade() all reckon from it.
    int firstRow = 1;
};

void CCBNerveNewScrollItem::setItem(int page, int level) {
    // clang-format off
    static constexpr Point places[pages][pointsAPage] = {
        {{224.1, 463}, {53.6, 396.1}, {343.1, 369.7}, {213.5, 283.6}, {374.3, 247.4}, {69.2, 197.2}, {194.4, 96.8}, {324.6, 77.7}},
        {{232.7, 463}, {164.2, 363.3}, {318, 323}, {89.1, 281.9}, {236, 221.4}, {317.7, 150.3}, {88.2, 173.1}, {230.7, 53.6}},
        {{333, 449.2}, {140, 401.3}, {223.9, 338.9}, {128.8, 261.2}, {353.4, 288.5}, {310.8, 150.3}, {272.2, 65.7}, {93.4, 157.5}},
        {{136.5, 448}, {303.6, 423.2}, {225.7, 326.8}, {355.2, 243.5}, {92.5, 287.1}, {234.8, 200.4}, {313.7, 62.2}, {148.6, 133.3}},
        {{308.8, 461.3}, {162.4, 406.5}, {319, 359.7}, {296.4, 271.2}, {73.5, 290.6}, {157, 224.6}, {162.5, 133.3}, {337.8, 64}},
        {{327.8, 428.4}, {145.2, 437.6}, {208.4, 340.7}, {348.3, 274.6}, {85.6, 321.7}, {222.7, 229.8}, {153.8, 81.5}, {292.9, 143.4}},
        {{317.4, 464.7}, {277.5, 356.2}, {141.7, 404.8}, {78.7, 254.3}, {215.8, 248.8}, {358.6, 222.8}, {138.3, 107.4}, {310.2, 96.8}},
        {{105.4, 354.7}, {191, 459.5}, {329.5, 450.9}, {324.2, 345.8}, {116.7, 216.2}, {267.6, 240.1}, {292.9, 126.2}, {193.6, 76.3}},
    };
    // clang-format on

    firstRow = firstRowShown(page, level);
    Bg->setPicture(formatText("NerveNew/%d.png", page + 1));
    Threads->removeAllChildren();
    Points->removeAllChildren();
    for (int slot = 0; slot < pointsAPage; ++slot) {
        // Comes before addPoint(), which reads its place from the slot.
        Slot[slot]->position = places[page][slot];
        // A thread shines if the point at its far end is open: with firstRow 65 and level 67,
        // those that lead to slots 1 and 2.
        if (slot > 0) addThread(places[page][slot - 1], places[page][slot], firstRow + slot <= level);
        addPoint(slot, roundShown(page, level), level);
    }
}

void CCBNerveNewScrollItem::addThread(Point from, Point to, bool open) {
    Sprite* const thread = place(
        Threads, Sprite::create(open ? "NerveNew/thread_open.png" : "NerveNew/thread.png"), (from + to) / 2);
    if (!thread) return;
    const Point way = to - from;
    // One picture serves for every gap: it lies at the midpoint and is stretched to the distance,
    // so from {0, 0} to {30, 40} it becomes 50 long.
    thread->scaleX = way.length() / thread->getContentSize().width;
    thread->rotation = -std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
}

// Each of ten rounds has a ball of its own. A point that is not open yet still has that of the round before.
void CCBNerveNewScrollItem::addPoint(int slot, int round, int level) {
    // Rounds 1 to 10 have balls 1 to 10, and round 11 starts again with ball 1.
    const int row = firstRow + slot, ballOfRound = (round - 1) % 10 + 1;
    const bool isNext = row == level + 1;
    // The row has to be in the table, as the result is used at once. The cap in roundShown() keeps
    // it within maxRows.
    const RoleNerveConf_t& point = *GameData::getRoleNerve(row);
    const Point at = Slot[slot]->position;

    if (isNext) {
        if (Sprite* halo = place(Points, Sprite::create("NerveNew/next_point.png"), at))
            halo->runAction(Act::forever(Act::sequence({Act::fadeTo(0.8, 90), Act::fadeTo(0.8, 255)})));
    }
    // The next point already gets the ball of this round, but grey until it is opened.
    const int look = row <= level || isNext ? ballOfRound : ballOfRound - 1;
    if (Sprite* ball =
            place(Points, Sprite::create(formatText("InForceResources/inforce_ball_%d.png", look)), at)) {
        // By this tag upgrade() finds the ball again.
        ball->tag = slot;
        ball->grey = isNext;
    }

    const auto addLine = [&](const std::string& text, float below, Color color) {
        addOutlinedLabel(Points, text, 16, at - Point{0, below}, color)->outline.width = 2;
    };
    const std::string attribute = attrcal::EquipAttribute::getTypeName(point.effect_type);
    addLine(formatText("%s +%d", attribute, point.effect_value), 33, isNext ? Colors::green : Colors::white);
    if (isNext)
        addLine(LocalLanguage::formatLocalString("str_cost_zhenqi", point.need_air), 52, Colors::title);
}

// Does nothing for a row that this page does not show: one before firstRow is caught here, and one
// past the last slot finds no ball. So lightUp() can offer every row to every page.
void CCBNerveNewScrollItem::upgrade(int row) {
    constexpr unsigned burst = 31;
    Node* const ball = row >= firstRow ? Points->getChildByTag(row - firstRow) : nullptr;
    if (!ball) return;
    ball->runAction(Act::fadeIn(1));
    place(Points, EffectResource::spriteWithEffect({.id = burst}), ball->position);
}

// The strip

void NervePanelNew::loadLayer() {
    const Size size = stripPlace->getContentSize();
    Node* const container = Node::create();
    container->setContentSize({size.width * pages, size.height});
    for (int index = 0; index < pages; ++index) {
        CCBNerveNewScrollItem* const item = container->addChild(CCBNerveNewScrollItem::create());
        if (!item) break;
        item->position.x = size.width * index;
        // Looks up the panel's own callback at the time of the tap, so the owner can set it after
        // loading.
        item->onSlot = {this, [](NervePanelNew* self, Point at, int row) { self->onSlotClick(at, row); }};
        items.push_back(item);
    }
    strip = stripPlace->addChild(QzListScrollView::create(0, pages, size.width, 0, size, container));
    strip->scrollDelegate = this;
}

void NervePanelNew::setButtonPriority(int priority) {
    ButtonHolder::setButtonPriority(priority);
    // The strip is made in loadLayer(), so the panel must have been loaded by now.
    strip->setTouchPriority(priority - 1);
}

void NervePanelNew::setLevel(int level) {
    for (int index = 0; index < std::ssize(items); ++index) items[index]->setItem(index, level);
}

void NervePanelNew::lightUp(int firstRow, int lastRow) {
    // No page shows a row more than a round behind the level, so older ones are skipped: of rows 1
    // to 200 the loop takes 136 to 200.
    for (CCBNerveNewScrollItem* item : items)
        for (int row = std::max(firstRow, lastRow - pointsARound); row <= lastRow; ++row) item->upgrade(row);
}

// Serves both as a jump without a glide and as the last step of scroll(), where it gives the strip
// its new index and its touches back.
void NervePanelNew::showPage(int wanted) {
    strip->getContainer()->stopAllActions();
    strip->setListIndex(wanted, false);
    strip->setTouchEnabled(true);
    scrollViewIndex(wanted);
}

void NervePanelNew::scroll(int wanted) {
    if (wanted < 0 || wanted >= pages || wanted == page) return;
    const double seconds = 0.5 * std::abs(wanted - strip->getCurIndex());
    strip->setListIndex(strip->getCurIndex(), false); // ends a glide that a finger has begun
    strip->setTouchEnabled(false);
    page = wanted;

    Node* const container = strip->getContainer();
    // Drops an earlier glide along with its closing call, so that only the latest goal is
    // reported.
    container->stopAllActions();
    container->runAction(
        Act::sequence({Act::moveTo(seconds, {-stripPlace->getContentSize().width * page, 0}),
                       Act::call(this, [](NervePanelNew* self) { self->showPage(self->page); })}));
}

void NervePanelNew::scrollViewIndex(int reached) {
    page = reached;
    onScrollOver(page);
}
