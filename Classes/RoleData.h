// A fighter of the player's side: what it has gained and wears, and the attributes that follow from that.
#pragma once

#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/EquipAttribute.h"
#include "Utility/Records.h"
#include "Utility/Saturating.h"
#include "engine/object.h"

#include <map>

// What training has added. It may have taken a little instead.
struct TrainAttribute {
    i64 hp = 0;
    i32 outAttack = 0, outDefence = 0, inAttack = 0, inDefence = 0, toughness = 0;

    bool operator==(const TrainAttribute&) const = default;
};

class RoleData : public Replaceable {
public:
    static constexpr u64 maxExp = 2'804'765'991;

    i32 roleId = 0;    // 1 to 3 for the heroes; also the look, the profession and the skill ids' thousands
    bool isOwn = true; // false in another player's profile

    // Level and attributes as of the last refreshBaseAttr(); the rest is its owner's to fill.
    UnitBaseConf unit;

    TrainAttribute trainAttribute;
    std::map<int, package_equipment_t> equipment; // worn, by slot
    std::map<int, package_book_t> books;          // likewise
    std::array<star_ston_info_t, 6> starStones{}; // a slot without an item id is empty
    std::vector<follower_info_t> followers;       // of another player; the own are in UserDataEx
    u8 swordLevel = 0;                            // 0: no flying sword
    u16 swordStars = 0;

    u64 getExp() const { return exp; }
    void setExp(u64 value) { exp = std::min(value, maxExp); }
    virtual void addExp(u64 amount);
    u32 getLV() const;

    // A piece and a book go to the slot that their item names; an unknown item is not worn.
    void addEquipItem(const package_equipment_t& piece);
    void removeEquipItem(int slot);
    bool hasEquipItem(int slot) const;
    void addUniqueKungFuItem(const package_book_t& book);
    void removeUniqueKungFuItem(int slot);
    bool hasUniqueKungFuItem(int slot) const;

    virtual void refreshBaseAttr();
    virtual int getFightPoint(); // refreshes first

    // As of the last refresh.
    i64 getMaxHp() const { return i64(unit.maxHP); }
    int getOutAttack() const { return truncated<int>(unit.outAttack); }
    int getOutDefence() const { return truncated<int>(unit.outDef); }
    int getInAttack() const { return truncated<int>(unit.inAttack); }
    int getInDefence() const { return truncated<int>(unit.inDef); }
    int getCrit() const { return truncated<int>(unit.crit); }
    int getToughness() const { return truncated<int>(unit.toughness); }
    int getReduceHurt() const { return truncated<int>(unit.reduceHurt); }
    int getAddhurt() const { return truncated<int>(unit.addHurt); }
    int getRecoverHP() const { return truncated<int>(unit.recoverHP); }

    // What equipment, star stones, helpers and a hero's sword add.
    virtual int getExtraAttr(u32 kind) const;
    int getExtraMaxHp() const { return getExtraAttr(attrHp); }
    int getExtraOutAttack() const { return getExtraAttr(attrOutAttack); }
    int getExtraOutDefence() const { return getExtraAttr(attrOutDefence); }
    int getExtraInAttack() const { return getExtraAttr(attrInAttack); }
    int getExtraInDefence() const { return getExtraAttr(attrInDefence); }

    i64 CalcPercentAttr(i64 value, u32 kind) const; // raised by each book in turn

    // The share of the fight points that one source gives.
    int getEquipBaseAddedFightPoint() const;
    int getEquipmentDiamondAddedFightPoint() const;
    int getEquipmentAttachedFightPoint() const;
    int getStarAddedFightPoint() const;
    int getTrainAddedFightPoint() const;

protected:
    RoleData() = default;

    void gainExp(u64 amount) { setExp(exp + std::min(amount, maxExp)); }
    ByAttribute<i64> trainedAndExtraAttrs() const;
    void fillUnit(const ByAttribute<i64>& attrs);

private:
    u64 exp = 0;
};
