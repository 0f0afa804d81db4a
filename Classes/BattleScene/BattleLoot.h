// What a fight yields. A drop counts from the moment it falls, within the limits that the server has set:
// picking it up is for the eye, and what still lies about at the end is not lost.
#pragma once

#include "ResourcesManager/ItemLists.h"
#include "engine/sprite.h"

struct BattleReport;
class BattleMapUnits;
class Terrain;

// An item on the map. It jumps up spinning, and lies upright where it lands.
class DropItem : public Sprite {
public:
    static DropItem* create(item_unit_t item); // null when no loaded sheet has its icon

    const item_unit_t item;

    void updatePos(const Terrain& terrain);
    Rect getUnitRect() const; // a narrow upright strip

private:
    DropItem(item_unit_t item, SpriteFrame* icon);

    float speed = 10; // upwards, a frame
};

class BattleLoot {
public:
    enum Chance { byRate, forced }; // a forced drop is a thief's prize: sure, whole, and counted apart

    explicit BattleLoot(BattleMapUnits& world);

    std::vector<item_unit_t> dropLimits; // what may still drop; of experience, the most that counts

    void addSelfExp(u32 monsterId, i32 experience); // and one more kill
    void addSilver(u32 amount) { addToItemMap({0, amount}, byRate); }
    void
    addDropItem(const std::vector<itemDrop_t>& list, Point position, Chance chance = byRate); // one of it

    void updateDropItemPos() const;
    void onGetDropItem(const Rect& hero); // the first that he touches
    void collectAllItems();
    const std::vector<Ref<DropItem>>& getDrops() const { return drops; }

    u32 getKillsOf(u32 monsterId) const;
    void fillReport(BattleReport& report) const;

private:
    u32 getDropItemCount(u32 itemId, u32 wanted);
    void addPile(item_unit_t pile, Point position, Chance chance);
    void addToItemMap(item_unit_t pile, Chance chance);
    void pickUp(DropItem& drop);
    void showDropItemTip(const DropItem& drop);

    BattleMapUnits& world;
    Ref<Action> sparkle; // kept, so that no pick-up reads a file
    std::vector<Ref<DropItem>> drops;

    u32 exp = 0, silver = 0, gold = 0;
    std::map<u32, u32> kills, items, thiefItems;
};
