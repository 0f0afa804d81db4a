/*
 * Holds what a role wears and has trained, and derives its attributes and fight points from that.
 * Training, helpers, equipment and star stones are summed into one value for each kind, and
 * refreshBaseAttr writes these into unit. Changing equipment does not itself recompute unit, so it
 * needs a refresh before it is read. The methods for added fight points each rate one source alone
 * and leave unit as it is.
 */
#include "RoleData.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/HeroFormulas.h"
#include "Rules/Limits.h"
#include "UserDataEx.h"
#include "engine/notifications.h"

#include <ranges>

using namespace LIB_FORMULA;

namespace {

// An entry whose item_id is 0 counts as an empty slot, just like a missing one.
bool holdsItem(const auto& slots, int slot) {
    const auto found = slots.find(slot);
    return found != slots.end() && found->second.item_id != 0;
}

// The order must match the numbers of the attribute kinds, which index the result. The leading 0
// fills place 0, for which no trained value exists.
ByAttribute<i64> byKind(const TrainAttribute& trained) {
    return {0,
            trained.hp,
            trained.outAttack,
            trained.outDefence,
            trained.inAttack,
            trained.inDefence,
            trained.toughness};
}

// The fight points of what `attribute(source, kind)` answers for all sources.
int fightPointOf(const auto& sources, auto attribute) {
    // Starts at zero because each source is added on top. The formula runs once on the totals, not
    // once for each source.
    AttrArray attrs{};
    for (const auto& source : sources)
        for (const u32 kind : allAttributes) attrs[kind] += u32(attribute(source, kind));
    return cal_role_fight_by_attrs(attrs);
}

} // namespace

void RoleData::addExp(u64 amount) {
    gainExp(Limits::countedGain(exp, amount));
    // Depends on the amount asked for, not on what countedGain made of it.
    if (amount != 0) post("ATTRBITECHANGE_NOTE");
}

u32 RoleData::getLV() const { return GameData::getLV(exp); }

// What is worn

void RoleData::addEquipItem(const package_equipment_t& piece) {
    const item* record = GameData::getItem(piece.item_id);
    if (!record) return;
    // The item's type is the slot, so a new piece replaces the one of the same type. An item
    // without a record is ignored, and no note is posted.
    equipment[record->item_type] = piece;
    post("EQUIPCHANGE_NOTE");
}

void RoleData::removeEquipItem(int slot) {
    // erase returns how many entries went, so clearing an empty slot posts nothing.
    if (equipment.erase(slot)) post("EQUIPCHANGE_NOTE");
}

bool RoleData::hasEquipItem(int slot) const { return holdsItem(equipment, slot); }

void RoleData::addUniqueKungFuItem(const package_book_t& book) {
    // The type is the slot here too, but no note is posted for books.
    if (const item* record = GameData::getItem(book.item_id)) books[record->item_type] = book;
}

void RoleData::removeUniqueKungFuItem(int slot) { books.erase(slot); }

bool RoleData::hasUniqueKungFuItem(int slot) const { return holdsItem(books, slot); }

// Attributes

int RoleData::getExtraAttr(u32 kind) const {
    // Has to come first, as kind indexes the helpers' array below.
    if (!isAttribute(kind)) return 0;

    // The player's own role takes its helpers from UserDataEx; any other role uses the list it
    // carries itself.
    i64 sum = lentByHelpers(isOwn ? UserDataEx::shareInstance()->followers : followers)[kind];
    for (const auto& [slot, piece] : equipment) sum += get_equipment_attr(piece, kind);
    for (const star_ston_info_t& stone : starStones) sum += get_star_ston_attr(stone, kind);
    return int(sum);
}

i64 RoleData::CalcPercentAttr(i64 value, u32 kind) const {
    // Each book works on the result of the one before, so their effects build on each other.
    // Without books the value comes back unchanged.
    for (const auto& [slot, book] : books) value = calc_uniquekungfu_attr(book, kind, value);
    return value;
}

ByAttribute<i64> RoleData::trainedAndExtraAttrs() const {
    // The books are not counted in these sums; their share is worked out separately by
    // CalcPercentAttr.
    ByAttribute<i64> attrs = byKind(trainAttribute);
    for (const u32 kind : allAttributes) attrs[kind] += getExtraAttr(kind);
    return attrs;
}

void RoleData::fillUnit(const ByAttribute<i64>& attrs) {
    unit.level = getLV();
    setAttributes(unit, attrs);
}

void RoleData::refreshBaseAttr() { fillUnit(trainedAndExtraAttrs()); }

// Fight points

int RoleData::getFightPoint() {
    // Refreshes unit first so that the points match what is worn now; this is why the method is
    // not const.
    refreshBaseAttr();
    return unit.getFightPoint();
}

int RoleData::getEquipBaseAddedFightPoint() const {
    return fightPointOf(std::views::values(equipment), [](const package_equipment_t& piece, u32 kind) {
        // Looks only at the item and its strengthening; gems and attached attributes are rated by
        // the two methods below.
        return get_equipment_base_attr(piece.item_id, piece.strengthen_level, kind);
    });
}

int RoleData::getEquipmentDiamondAddedFightPoint() const {
    return fightPointOf(std::views::values(equipment), get_equipment_gem_attr);
}

int RoleData::getEquipmentAttachedFightPoint() const {
    return fightPointOf(std::views::values(equipment), get_equipment_attach_attr);
}

int RoleData::getStarAddedFightPoint() const { return fightPointOf(starStones, get_star_ston_attr); }

int RoleData::getTrainAddedFightPoint() const {
    // Needs no start values, as the transform writes one element for each kind. Both arrays must
    // therefore have the same length.
    AttrArray gained;
    std::ranges::transform(
        byKind(trainAttribute), gained.begin(), [](i64 value) { return saturatingSum(0, value); });
    return cal_role_fight_by_attrs(gained);
}
