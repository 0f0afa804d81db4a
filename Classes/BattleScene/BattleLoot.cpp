/*
 * Turns lists of possible drops into spinning icons that fall to the ground, and keeps the tallies
 * for the battle's report. addDropItem chooses a pile and trims it to what dropLimits still
 * allows; addPile puts it into the world and counts it at once. Picking up therefore only shows
 * effects and removes the icon, and the report does not depend on it. fillReport copies the
 * tallies out at the end.
 */
#include "BattleScene/BattleLoot.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/MapCoord.h"
#include "BattleScene/Terrain.h"
#include "Controlls/Placement.h"
#include "Global.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/EffectResource.h"
#include "Utility/FormatText.h"
#include "Utility/Saturating.h"
#include "engine/actions.h"
#include "engine/pictures.h"
#include "engine/random.h"

namespace {

constexpr u32 silverDrop = 0, expDrop = 1, goldDrop = 2, noDrop = u32(-1);

// The rates are percentages that lie end to end; beyond the last, nothing is chosen.
const itemDrop_t* chooseDrop(const std::vector<itemDrop_t>& list, int roll) {
    // With rates of 30 and 20, a roll of 45 passes the first, becomes 15 and takes the second. A
    // roll of 60 becomes 30, then 10, and gets nothing.
    for (const itemDrop_t& entry : list) {
        if (f32(roll) < entry.rate) return &entry;
        roll = int(f32(roll) - entry.rate);
    }
    return nullptr;
}

} // namespace

DropItem* DropItem::create(item_unit_t item) {
    SpriteFrame* const icon = Pictures::findInSheets(formatText("item_%d.png", item.item_id));
    // Null where no sheet has the picture; addPile then neither shows nor counts the pile.
    return icon ? new DropItem(item, icon) : nullptr;
}

DropItem::DropItem(item_unit_t item, SpriteFrame* icon) : item(item) {
    setFrame(icon);
    runAction(Act::forever(Act::rotateBy(0.35, 360)));
}

Rect DropItem::getUnitRect() const {
    const float height = getContentSize().height;
    // Much narrower than the icon, and its low edge is raised by 20: at a y of 100 and a height of
    // 60 it reaches from 90 to 130.
    return {position.x - 10, position.y - height / 2 + 20, 5, height - 20};
}

void DropItem::updatePos(const Terrain& terrain) {
    // The speed grows by a fixed step per call, not by elapsed time, so the pace of the fall
    // depends on how often this is called.
    speed += Global::_jump_accelerated_speed_y;
    const Blocked blocked = terrain.checkDirection(getUnitRect(), {0, speed});

    // It may start in the ground, beneath one who lay there.
    const bool risesFromGround = speed > 0 && blocked.sides == Blocked::below;
    if (!blocked.vertically() || risesFromGround) {
        position.y += speed;
        return;
    }
    // Sets the low edge of the rectangle exactly on the ground: an edge at 50 and a rectangle at
    // 47 lift it by 3.
    position.y += blocked.edge.y - getUnitRect().y;
    speed = rotation = 0;
    stopAllActions();
}

BattleLoot::BattleLoot(BattleMapUnits& world)
    : world(world), sparkle(EffectResource::createEffectAnimate(30)) {}

// What falls

void BattleLoot::addSelfExp(u32 monsterId, i32 experience) {
    exp = saturatingSum(exp, experience);
    ++kills[monsterId];
}

void BattleLoot::addDropItem(const std::vector<itemDrop_t>& list, Point position, Chance chance) {
    // Drawn before the return, so a call uses up a random number even when nothing can fall.
    const int roll = Random::below(100);
    if (list.empty() || world.mission.ID == MissionId::opening) return;

    // A forced drop takes the first entry, whatever its rate. The test below also keeps a count
    // under 1 from reaching Random::below.
    const itemDrop_t* const entry = chance == forced ? &list.front() : chooseDrop(list, roll);
    if (!entry || entry->item_id == noDrop || entry->count < 1) return;

    // A forced drop passes through here too and lowers the limit, but then falls with its full
    // count.
    const u32 allowed = getDropItemCount(entry->item_id, u32(Random::below(entry->count)) + 1);
    const u32 count = chance == forced ? u32(entry->count) : allowed;
    if (count == 0) return;

    // Only where the hero can walk.
    Point onScreen = MapCoord::layerToScreen(position);
    onScreen.x = std::clamp(onScreen.x, Global::_role_left_clip_pos_x, Global::_role_right_clip_pos_x);
    position = MapCoord::screenToLayer(onScreen);

    // A fancy mission spreads 10 pieces as five piles of 2. Below 5 the division would give empty
    // piles.
    if (world.mission.fancy == 0 || count < 5) return addPile({entry->item_id, count}, position, chance);
    for (const float aside : {-40, -20, 0, 20, 40})
        addPile({entry->item_id, count / 5}, position + Point{aside, 0}, chance);
}

u32 BattleLoot::getDropItemCount(u32 itemId, u32 wanted) {
    const auto limit = std::ranges::find(dropLimits, itemId, &item_unit_t::item_id);
    if (limit == dropLimits.end()) return wanted;

    // With 3 left and 5 wanted, 3 are allowed and the limit drops to 0. Taking the smaller number
    // keeps the unsigned limit from wrapping round.
    const u32 allowed = std::min(wanted, limit->count);
    limit->count -= allowed;
    return allowed;
}

void BattleLoot::addPile(item_unit_t pile, Point position, Chance chance) {
    DropItem* const drop = world.addChild(DropItem::create(pile), BattleMapUnits::dropZ);
    if (!drop) return;
    drop->position = position - Point{0, 80};
    drops.emplace_back(drop);
    addToItemMap(pile, chance);
}

// A thief's silver and gold stand twice in the report: among his prizes, and in the totals.
void BattleLoot::addToItemMap(item_unit_t pile, Chance chance) {
    const auto gain = [&](u32& tally) { tally = saturatingSum(tally, pile.count); };

    // Gold that falls by rate is counted among the items; only a thief's reaches the gold total.
    // His other prizes stand in thiefItems alone.
    if (pile.item_id == silverDrop) gain(silver);
    else if (chance == byRate) gain(items[pile.item_id]);
    else if (pile.item_id == goldDrop) gain(gold);

    if (chance == forced) gain(thiefItems[pile.item_id]);
}

// Picking it up

void BattleLoot::updateDropItemPos() const {
    for (DropItem* drop : drops) drop->updatePos(world.terrain());
}

void BattleLoot::onGetDropItem(const Rect& hero) {
    const auto touched = std::ranges::find_if(
        drops, [&](const DropItem* drop) { return drop->getUnitRect().intersects(hero); });
    if (touched == drops.end()) return;

    // Holds the drop while pickUp uses it, since the list gives up its own hold in the next line.
    const Ref<DropItem> drop = *touched;
    drops.erase(touched);
    pickUp(*drop);
}

void BattleLoot::collectAllItems() {
    // The list is emptied before the first pickup, so nothing called on the way can change what is
    // being walked through.
    for (DropItem* drop : std::exchange(drops, {})) pickUp(*drop);
}

void BattleLoot::pickUp(DropItem& drop) {
    Sprite* const effect = place(&world, Sprite::create(), drop.position, {0.5f, 0.2f});
    effect->setZOrder(BattleMapUnits::dropZ);
    effect->setScale(1.2f);
    effect->runAction(Act::sequence({sparkle, Act::removeSelf()}));

    const u32 id = drop.item.item_id;
    const bool isToken = id >= 100003 && id <= 100008;
    if (id == silverDrop || id == goldDrop || isToken) showDropItemTip(drop);

    if (BattleWorldDelegate* const layer = world.getDelegate())
        layer->flyItemToPortrait(id, MapCoord::layerToScreen(drop.position));
    // Comes last, because the effect, the tip and the flight to the portrait all read the drop.
    drop.removeFromParent();
}

void BattleLoot::showDropItemTip(const DropItem& drop) {
    Label* const tip = addOutlinedLabel(&world,
                                        formatText("X%d", drop.item.count),
                                        20,
                                        drop.position + Point{0, 18},
                                        Colors::white,
                                        Anchor::left);
    tip->setZOrder(BattleMapUnits::dropZ);
    tip->runAction(Act::sequence({Act::moveBy(0.5, {0, 50}), Act::removeSelf()}));
}

// The tally

u32 BattleLoot::getKillsOf(u32 monsterId) const {
    // A search instead of the index operator, which would add an entry for a monster never killed.
    const auto found = kills.find(monsterId);
    return found == kills.end() ? 0 : found->second;
}

void BattleLoot::fillReport(BattleReport& report) const {
    const auto expLimit = std::ranges::find(dropLimits, expDrop, &item_unit_t::item_id);
    // The limit is applied only here, while the tally itself grows uncut: 900 earned under a limit
    // of 600 is reported as 600.
    report.exp = expLimit == dropLimits.end() ? exp : std::min(exp, expLimit->count);
    report.silver = silver;
    report.gold = gold;
    report.kills = kills;
    report.pickedItems = items;
    report.specialItems = thiefItems;
}
