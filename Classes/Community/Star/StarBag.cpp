/*
 * Keeps the squares in step with the player's spare stones and animates the difference. The square
 * at an index stands for the stone at the same index of spareStars, and until a handler refreshes
 * it, it still shows the former state; comparing the two tells what has moved. Flights use a loose
 * icon made by launch, while the squares stay in place. Taps pass through onSquareClick, which
 * remembers the stone and then tells the page.
 */
#include "Community/Star/StarBag.h"

#include "Community/Control/QualitySelect.h"
#include "Community/Star/StarStoneTips.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ParticleResource.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

#include <cmath>

namespace {

class CCBStarQualitySelect : public LayoutPanel<CCBStarQualitySelect, QualitySelect> {
public:
    Callback<u32> onTransform;

private:
    void loadLayer() override {
        ask({.title = LocalLanguage::getLocalString("star_convert_all"),
             .hint = LocalLanguage::getLocalString("star_convert_hint"),
             .settingsKey = "StarQuality%d",
             .noneTextKey = "starcalc_12"});
    }

    bool onChosen(u32 mask) override {
        onTransform(mask);
        return true;
    }
};

// An S: its control points lie on the circle through both ends, one above the middle and one below.
Action* getBezierAction(Point start, Point end, double seconds) {
    const Point middle = (start + end) / 2;
    // From (0, 0) to (60, 0) the radius is 30 and aside 10, so the height is about 28.3 and the
    // control points are (20, 28.3) and (40, -28.3). With equal ends all are 0, and the max keeps
    // rounding from giving a negative root.
    const float radius = (start - middle).length(), aside = (end.x - start.x) / 6;
    const float height = std::sqrt(std::max(radius * radius - aside * aside, 0.f));
    return Act::curveTo(seconds, middle + Point{-aside, height}, middle + Point{aside, -height}, end);
}

} // namespace

CCB_KIND(StarBag)
CCB_PANEL(CCBStarQualitySelect)

StarBag::StarBag() {
    constexpr int columns = 4;
    for (int index = 0; index < int(LIB_FORMULA::starBagSize); ++index) {
        StarBagItem* const square = squares.emplace_back(addChild(StarBagItem::create()));
        // Filled row by row from the top: index 5 is column 1 of row 1, at (135, 274).
        square->position = {45.f + 90 * (index % columns), 380.f - 106 * (index / columns)};
        square->onItemClick = {this, &StarBag::onSquareClick};
    }
}

StarBagItem* StarBag::squareOf(u32 stoneKey) const {
    const auto& stones = UserDataEx::shareInstance()->spareStars;
    const std::size_t index =
        std::ranges::find(stones, stoneKey, &star_ston_info_t::star_key) - stones.begin();
    // A key that is not found gives stones.size(), which fails this test, as does a stone beyond
    // the last square.
    return index < std::min(stones.size(), squares.size()) ? squares[index] : nullptr;
}

void StarBag::onSquareClick(StarBagItem* square) {
    const item* const record = GameData::getItem(square->getStone().item_id);
    if (!record || isStarShard(*record)) return;
    // Set before the callback, so that the page can already read it through selectedStone().
    selected = square->getStone();
    onItemClick(square);
}

// Stones come and go

// One that is no longer listed has become starlight, or a shard.
void StarBag::getStarList() {
    const auto& stones = UserDataEx::shareInstance()->spareStars;
    int turn = 0;
    for (std::size_t index = 0; index < squares.size(); ++index) {
        const star_ston_info_t gone = squares[index]->getStone();
        const item* const record = GameData::getItem(gone.item_id);
        // flyAway reads the square's old stone, so it has to start before the refresh. The search
        // is by key, so a stone that only changed its square does not fly.
        if (record && std::ranges::count(stones, gone.star_key, &star_ston_info_t::star_key) == 0)
            flyAway(squares[index], turn++, isStarShard(*record) ? shardPlace : starlightPlace);
        squares[index]->setItem(stones[index]);
    }
}

void StarBag::receive(const star_ston_info_t& stone, const Node* from, double delay, double seconds) {
    StarBagItem* const square = squareOf(stone.star_key);
    if (!square) return;
    // flyTo takes the icon from the square's stone and hides its content, and setItem replaces
    // both, so it must come first.
    square->setItem(stone);
    flyTo(from, square, delay, seconds);
}

void StarBag::askToConvertAll() {
    if (auto* const popup = QzTopLayer::getInstance()->showPopup<CCBStarQualitySelect>())
        popup->onTransform = {OnlineManager::sharedManager(), &OnlineManager::userAutoTransformStar};
}

void StarBag::equipStar(const cli_user_equip_star_out* move) {
    constexpr double flightSeconds = 0.5;
    // Without a seat the squares are still refreshed, just without flights. seatAt is tested as
    // well, since calling an empty std::function throws.
    StarBagItem* const seat = move && seatAt ? seatAt(move->slot) : nullptr;
    const auto& stones = UserDataEx::shareInstance()->spareStars;
    for (std::size_t index = 0; index < std::min(stones.size(), squares.size()); ++index) {
        StarBagItem* const square = squares[index];
        if (square->getStone() == stones[index]) continue;
        square->setItem(stones[index]);
        if (!seat) continue;
        // In a swap both run: the formerly worn stone flies to the square and the new one to the
        // seat. Each icon comes from its target, so the seat must show its new stone by now.
        if (square->hasStone()) flyTo(seat, square, 0, flightSeconds);
        if (seat->hasStone()) flyTo(square, seat, 0, flightSeconds);
    }
    if (!seat || !seat->hasStone()) return;
    if (Node* sparks = seat->addChild(ParticleResource::createSynthesisNewItemAni())) {
        sparks->position = {};
        sparks->visible = false;
        // The sparks stay hidden for 0.5 seconds, appear as the stone lands and go a second later.
        sparks->runAction(
            Act::sequence({Act::delay(flightSeconds), Act::show(), Act::delay(1), Act::removeSelf()}));
    }
}

// Flights, above all else in the window

static Point middleFor(const Node* icon, const Node* node) {
    return node->toSpaceOf(icon->getParent(), node->getContentSize().centre());
}

// Never null, so that a missing picture keeps no square hidden.
Node* StarBag::launch(u32 itemId, const Node* from) {
    constexpr int flightZ = 101;
    // The icon needs its parent first, since middleFor converts into that parent's space.
    Sprite* const icon = (getParent() ? getParent() : this)->addChild(Sprite::create(), flightZ);
    icon->setPicture(formatText("item_%d.png", itemId));
    icon->position = middleFor(icon, from);
    return icon;
}

void StarBag::flyTo(const Node* from, StarBagItem* to, double delay, double seconds) {
    Node* const icon = launch(to->getStone().item_id, from);
    icon->visible = false;
    to->setItemShow(false);
    icon->runAction(Act::sequence({Act::delay(delay),
                                   Act::show(),
                                   getBezierAction(icon->position, middleFor(icon, to), seconds),
                                   Act::call(to, [](StarBagItem* square) { square->setItemShow(true); }),
                                   Act::removeSelf()}));
}

void StarBag::flyAway(const StarBagItem* square, int turn, const Node* counter) {
    if (!counter) return;
    Node* const icon = launch(square->getStone().item_id, square);
    Action* const flight =
        Act::together({Act::moveTo(0.5, middleFor(icon, counter)), Act::scaleTo(0.5, 0.5f)});
    // Flights leave 0.03 seconds apart, so the third, turn 2, starts after 0.06.
    icon->runAction(Act::sequence({Act::delay(0.03 * turn), flight, Act::removeSelf()}));
}
