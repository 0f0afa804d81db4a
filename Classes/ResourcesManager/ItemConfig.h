// Everything that a player can own. The id alone tells an item's class, and the class which of its fields
// mean something.
#pragma once

#include "Utility/ConfReader.h"

// The player's own values, which lists of rewards name as if they were items. A record only gives them
// a name and an icon.
namespace ItemId {
enum : u32 { silver, heroExp, gold, power, nerve, energy, prestige, forceExp, starExp };
}

enum class ItemClass : u32 {
    none = 0,
    consumable = 1, // boxes too
    gem = 2,
    material = 3,
    equipment = 4,
    otherMaterial = 5,
    card = 6,
    book = 7,
    fragment = 10,
    starStone = 11,
};

constexpr ItemClass itemClassOf(u32 itemId) { return ItemClass(itemId / 10000); }

inline constexpr u32 wildFragment = 102000; // stands in for any follower's

// The parts of an item's record. Those of other classes than its own stay 0.
namespace ItemFields {

std::vector<u32> parseMissions(const char* text);

struct Common {
    CONF_FIELDS((u32, item_id, required),
                (Str<63>, item_name, required),
                (i32, profession), // 0: any
                (i32, level),
                (i32, quarty, 1),
                (i32, price_buy),
                (i32, price_sell),
                (i32, piece_gold),
                (i32, max, 1),
                (i32, item_type), // equipment: its slot; a gem: 100 + the kind of attribute that it adds
                (Parsed<parseMissions>, missionid),
                (Str<127>, description))
};

// All but books and fragments.
struct Effect {
    CONF_FIELDS((i32, effect)) // of a gem, the amount that it adds
};

struct Consumable {
    CONF_FIELDS((i32, last_val), (u8, used))
};

struct Gem {
    CONF_FIELDS((i32[2], Position))
};

// Equipment, and star stones, whose values are whole numbers.
struct BaseAttributes {
    CONF_FIELDS((u32, base_hp),
                (f32, base_outatt),
                (f32, base_inatt),
                (f32, base_outdef),
                (f32, base_indef),
                (f32, base_crit),
                (f32, base_defcrit))
};

struct Equipment {
    CONF_FIELDS((i32, series), (f32, equip_fac))
};

struct Card {
    CONF_FIELDS((i32, partnerID),
                (i32, startExp),
                (CommaList<7>, helper),
                (f32, quarty_fac),
                (i32, chip_id), // its fragment
                (i32, chipCount),
                (CommaList<3>, way))
};

struct Book {
    CONF_FIELDS(
        (u32, life), (u32, outAtt), (u32, inAtt), (u32, outDef), (u32, inDef), (u32, crit), (u32, toughness))
};

struct StarStone {
    CONF_FIELDS((i32, base_exp), (u32, addhurt), (u32, reduce_hurt))
};

} // namespace ItemFields

struct item : ItemFields::Common,
              ItemFields::Effect,
              ItemFields::Consumable,
              ItemFields::Gem,
              ItemFields::BaseAttributes,
              ItemFields::Equipment,
              ItemFields::Card,
              ItemFields::Book,
              ItemFields::StarStone {
    u32 card_id = 0; // of a fragment: the card that names it, if that comes later in the file

    ItemClass itemClass() const { return itemClassOf(item_id); }
};

class ItemConfig {
public:
    using KungFuMap = std::map<u32, const item*>;

    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const item* getItem(u32 id) const;
    const RecordMap<u32, item>& getItemMap() const { return items; }
    const KungFuMap& getUniqueKungFuMap() const { return books; }

    // The first piece of level 1 for that slot that this profession may wear.
    const item* getEquipmentWithProfessionAndType(u8 profession, u8 type) const;

    // The gem of the same kind one level above or below.
    const item* getNextLvGem(u32 gemId) const;
    const item* getPreLvGem(u32 gemId) const;

private:
    void add(item record);
    const item* gemBeside(const item& gem, int step) const;

    RecordMap<u32, item> items;
    KungFuMap books;
    RecordMap<std::pair<i32, i32>, u32> gemByTypeAndLevel;
    std::map<std::pair<i32, i32>, u32> starterByProfessionAndType;
};
