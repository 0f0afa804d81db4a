// One player's character. What the login brings is kept just as it travels; what many rules need stands
// beside it, and what only one feature needs is that feature's State (State.h).
//
// All of it is saved, a row for each role, and a save file outlives the program that wrote it. What the clock
// alone would change is worked out when it is asked for: so a look costs no write. A row goes by its fields'
// names:
//
// - A field may be added anywhere. A role from an older file gets its first value: the one that Role() or the
//   State gives it, else 0.
// - A field that is renamed or removed loses its value. The server says so, and keeps a copy of the file.
// - A field never changes its type; give it a new name with the new type. The server does not start on a file
//   with a field that it cannot read, and names that field. The records in an array count as one type.
#pragma once

#include "Network/Messages/Friend.h"
#include "Network/Messages/Mission.h"
#include "Network/Messages/Payment.h"
#include "Network/Messages/Session.h"

#include <any>
#include <map>

struct SwapItem_t;
struct UnitBaseConf;

namespace Server {

class World;

// What the features keep; see State.h.
struct States {
    std::map<std::string, std::any> byName;
};

// The mission that was last started, and the dial of prizes after it is won.
RECORD(Fight,
       (u32, mission_id),           // 0: its result has come
       (List<item_unit_t>, limits), // the most that can be picked up
       (List<item_unit_t>, dial),   // what is still on it
       (u32, dial_price),
       (u8, free_turns),
       (u8, is_cut),     // he has logged in since, with a free turn left
       (u32, friend_id)) // whose help costs a heart when it is over; 0 for none

RECORD(MissionRecord, (u32, mission_id), (u32, stars), (u32, wins), (u32, best_combo))

enum RelationKind : u32 { befriended = 1, asking = FriendList::applies, blocked = 3 };
RECORD(Relation, (u32, user_id), (u32, kind))

RECORD(Bill, (u32, bill_id), (Str<64>, bill_no), (u32, product))

RECORD(RoleLedger,
       (u32, account_id), // 0: a resident
       (u32, zone_id),
       (u32, created),
       (u32, logins),
       (cli_user_login_ex_out, progress), // its tasks are those accepted
       (u32, energy_since),               // when the running period began; see MissionRules::energyPeriod
       (u32, last_key),
       (List<package_item_t>, stacks), // one for each item
       (List<package_equipment_t>, spare_equipment),
       (List<package_book_t>, spare_books),
       (List<star_ston_info_t>, spare_stars),
       (u8, was_equipped), // by the tutorial
       (u32, forge_cools_until),
       (u8, forge_locked),
       (u8[32], atlas_collected),
       (u8[32], atlas_claimed),
       (Fight, fight),
       (List<MissionRecord>, missions), // those won
       (u32, elite_wins_today),
       (List<u32>, tasks_done),
       (u32, bounties_today), // handed in
       (List<Relation>, relations),
       (List<feedback_info_t>, feedbacks),
       (List<Bill>, bills))

// Its user_id is the player, its role_id the hero's type. What takes something throws an Error when it is
// lacking.
struct Role : cli_user_login_out, RoleLedger {
    Role(); // with the first value of each field

    States states;

    bool fields(auto& visit) {
        return cli_user_login_out::fields(visit) && RoleLedger::fields(visit) && visit("states", states);
    }

    bool isResident() const { return account_id == 0; } // whom the server has made, and nobody plays

    u32 level() const;
    void requireLevel(i64 least) const;
    u32 vipLevel() const;

    // As the game works them out, from all that the login brings and the title.
    UnitBaseConf unit() const;
    u32 fightPoints() const;

    // Any id: one of the player's own values, an item, equipment, a book, a follower or a star stone. A gift
    // is never lost, so the bag may run over. Experience brings the reward of each new level with it.
    u32 count(u32 itemId) const;
    void give(u32 itemId, u32 amount);
    void give(const List<item_unit_t>& items);
    void take(u32 itemId, u64 amount);

    follower_info_t& addFollower(u32 cardId);
    void collect(u32 cardId); // enters it in the atlas

    u32 newKey(); // for anything that goes into the bag
    u32 wornKey(u32 slot) const { return role_id * 1000 + slot; }
    u32 usedCells() const;

    // A skill is known by its id; the last two digits say where its level is kept.
    u32 skillLevel(u32 skillId) const;
    void setSkillLevel(u32 skillId, u32 newLevel);

    // The features see to what has ended meanwhile (Occasion), energy grows back, and a new day begins. Done
    // before every rule.
    void catchUp(World& world);

    u32 energyCountdown(const World& world) const; // seconds until more of it grows back

private:
    void growEnergy(u32 now);
    void gainExp(u32 amount);
};

bool takesCell(u32 itemId); // else it is only counted
u32 dateOf(u32 time);       // yyyymmdd, by the machine's time zone

} // namespace Server
