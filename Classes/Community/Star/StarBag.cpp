#include "Community/Star/StarBag.h"

#include "Community/Control/QualitySelect.h"
#include "Community/Star/StarStoneTips.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ParticleResource.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CostFormulas.h"
#include "Utility/LocalLanguage.h"
#include "Utility/OutsideCounts.h"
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
    const float radius = (start - middle).length(), aside = (end.x - start.x) / 6;
    const float height = std::sqrt(std::max(radius * radius - aside * aside, 0.f));
    return Act::curveTo(seconds, middle + Point{-aside, height}, middle + Point{aside, -height}, end);
}

void setStarShards(u32 count) {
    OutsideCounts::store({LIB_FORMULA::starShards}, {{LIB_FORMULA::starShards, count}});
    post("REFRESH_ALLITEM_COUNT_NOTE");
}

// A place is a role's id * 1000 + a seat. Null for one that is not the player's.
star_ston_info_t* wornStoneAt(u32 place) {
    RoleData* const role = UserData::sharedInstance()->getRoleByID(place / 1000);
    const u32 seat = place % 1000;
    return role && seat >= 1 && seat <= role->starStones.size() ? &role->starStones[seat - 1] : nullptr;
}

} // namespace

CCB_KIND(StarBag)
CCB_PANEL(CCBStarQualitySelect)

StarBag::StarBag() {
    constexpr int columns = 4;
    for (int index = 0; index < int(LIB_FORMULA::starBagSize); ++index) {
        StarBagItem* const square = squares.emplace_back(addChild(StarBagItem::create()));
        square->position = {45.f + 90 * (index % columns), 380.f - 106 * (index / columns)};
        square->onItemClick = {this, &StarBag::onSquareClick};
    }
}

StarBagItem* StarBag::getEmptyStarBagItemInBag() const {
    const auto square = std::ranges::find_if(squares, &StarBagItem::isEmpty);
    return square == squares.end() ? nullptr : *square;
}

StarBagItem* StarBag::getStarBagItemInBag(u32 stoneKey) const {
    for (StarBagItem* square : squares)
        if (square->hasStone() && square->getStone().star_key == stoneKey) return square;
    return nullptr;
}

void StarBag::onSquareClick(StarBagItem* square) {
    const item* const record = GameData::getItem(square->getStone().item_id);
    if (!record || isStarShard(*record)) return;
    selected = square->getStone();
    onItemClick(square);
}

// Stones come

void StarBag::getStarList(const cli_user_get_star_list_out* list) {
    if (!list) return;
    for (std::size_t index = 0; index < squares.size(); ++index) {
        const bool lies = index < list->stones.size() && list->stones[index].slot == 0;
        squares[index]->setItem(lies ? list->stones[index] : star_ston_info_t{});
    }
    setStarShards(list->shards);
}

void StarBag::receive(const star_ston_info_t& stone, const Node* from, double delay, double seconds) {
    StarBagItem* const square = getEmptyStarBagItemInBag();
    if (!square) return;
    square->setItem(stone);
    flyTo(from, square, delay, seconds);
}

// Stones go

void StarBag::transformStar() {
    if (StarBagItem* square = getStarBagItemInBag(selected.star_key))
        flyToStarStoneExp(square, 0, starlightPlace);
}

void StarBag::askToConvertAll() {
    auto* const popup = QzTopLayer::getInstance()->showPopup<CCBStarQualitySelect>();
    if (!popup) return;
    popup->onTransform = {this, [](StarBag* self, u32 mask) {
                              self->qualityMask = mask;
                              OnlineManager::sharedManager()->userAutoTransformStar(mask);
                          }};
}

void StarBag::autoTransformStar() {
    int turn = 0;
    u32 shards = OutsideCounts::get(LIB_FORMULA::starShards);
    for (StarBagItem* square : squares) {
        const item* const record =
            square->hasStone() ? GameData::getItem(square->getStone().item_id) : nullptr;
        if (record && isStarShard(*record)) {
            ++shards;
            flyToStarStoneExp(square, turn++, shardPlace);
        } else if (record && (isStarDust(*record) || hasBit(qualityMask, record->quarty - 2))) {
            flyToStarStoneExp(square, turn++, starlightPlace);
        }
    }
    setStarShards(shards);
}

// Wearing and taking off are both an exchange between a square and a seat, of which one may be empty.
void StarBag::equipStar(const cli_user_equip_star_out* move) {
    constexpr double flightSeconds = 0.5;
    if (!move) return;
    star_ston_info_t* const worn = wornStoneAt(move->slot);
    StarBagItem* const square = move->operation == StarOperation::wear ? getStarBagItemInBag(move->star_key)
                                                                       : getEmptyStarBagItemInBag();
    if (!worn || !square) return;

    star_ston_info_t takenOff = std::exchange(*worn, square->getStone());
    takenOff.slot = 0;
    if (worn->item_id != 0) worn->slot = move->slot;
    square->setItem(takenOff);
    post("ATTRBITECHANGE_NOTE"); // at which the seats are shown anew

    StarBagItem* const seat = seatAt ? seatAt(move->slot) : nullptr;
    if (!seat) return;
    if (square->hasStone()) flyTo(seat, square, 0, flightSeconds);
    if (!seat->hasStone()) return;
    flyTo(square, seat, 0, flightSeconds);
    if (Node* sparks = seat->addChild(ParticleResource::createSynthesisNewItemAni())) {
        sparks->position = {};
        sparks->visible = false;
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

// And empties the square.
void StarBag::flyToStarStoneExp(StarBagItem* square, int turn, const Node* counter) {
    if (counter) {
        Node* const icon = launch(square->getStone().item_id, square);
        Action* const flight =
            Act::together({Act::moveTo(0.5, middleFor(icon, counter)), Act::scaleTo(0.5, 0.5f)});
        icon->runAction(Act::sequence({Act::delay(0.03 * turn), flight, Act::removeSelf()}));
    }
    square->removeItem();
}
