/*
 * Fits out roles from the game's loaded tables, writing straight into their records. The common
 * path sets the experience first, because the helpers after it read the role's level to choose
 * equipment, skills and a follower. The veteran takes that path too, then gets the finished story
 * and a full bag on top. Residents are matched by their place in the list of words: a missing one
 * is created and outfitted, an existing one is kept, and both are put on line.
 */
#include "localserver/Heroes.h"

#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "localserver/Lists.h"
#include "localserver/World.h"

#include <ranges>

namespace Server {

namespace {

constexpr u32 veteranLevel = 70;
constexpr u32 firstFollowerLevel = 5, firstSwordLevel = 20;

// The pointers lead into the item table itself, so they hold only as long as that table is not
// loaded again.
template <class Fits> std::vector<const item*> itemsOf(ItemClass kind, Fits fits) {
    std::vector<const item*> found;
    for (const auto& [id, thing] : GameData::getItemConfig()->getItemMap())
        if (thing.itemClass() == kind && fits(thing)) found.push_back(&thing);
    return found;
}

std::vector<const item*> followerCards(i32 quality) {
    return itemsOf(ItemClass::card, [=](const item& card) {
        return card.item_id < UserDataEx::firstExpCard && card.quarty == quality;
    });
}

// A fair player: what the long road leaves a traveller of his level

// The smithy has raised his weapon, and hardly anything else.
u32 bestGearLevel(u32 slot, u32 heroLevel) {
    constexpr u32 weapon = 1, hat = 2;
    // At level 35 the weapon may be of level 35 * 3 / 4 = 26; at level 1 the division gives 0, and
    // the maximum lifts it to 1.
    if (slot == weapon) return std::max(heroLevel * 3 / 4, 1u);
    return slot == hat && heroLevel >= 15 ? 10 : 1;
}

void wearEquipment(Role& role) {
    const u32 level = role.level();
    const auto fits = [&](const item& piece) {
        return piece.series == 0 && std::cmp_less_equal(piece.level, bestGearLevel(piece.item_type, level)) &&
               (piece.profession == 0 || std::cmp_equal(piece.profession, role.role_id));
    };
    std::map<u32, const item*> bestBySlot;
    // A new slot starts as a null pointer and is filled in the same pass, so the loop below meets
    // no null. Of two pieces of equal level the first one met stays.
    for (const item* piece : itemsOf(ItemClass::equipment, fits))
        if (const item*& best = bestBySlot[piece->item_type]; !best || best->level < piece->level)
            best = piece;

    role.equipment.clear();
    // The last value is 9 at level 35 (4 + 35 / 7); at level 3 the sum is 4 and is held down to 3.
    for (const auto& [slot, piece] : bestBySlot)
        role.equipment.push_back({role.wornKey(slot), piece->item_id, std::min(4 + level / 7, level)});
    role.was_equipped = true;
}

// He raises the four that he strikes with, and leaves the others as he learned them.
void learnSkills(Role& role) {
    const u32 level = role.level();
    for (const SkillConf_t* skill : GameData::getHeroSkillVec(role.role_id)) {
        const TaskConfig_t* const lesson = GameData::getTaskConf(skill->taskID);
        // The later of two conditions counts: the skill's own level and the one its task needs.
        // Without a task the second is 1.
        const u32 learnedAt = std::max<u32>(skill->LEVEL, lesson ? lesson->needLevel : 1);
        const u32 number = skill->ID % 100;
        const bool isRaised = number >= 1 && number <= role.skills.size();
        // A raised skill stands at 14 for level 20 (4 + 20 / 2), and at 6 for level 6, where the
        // sum of 7 would exceed the role's own level.
        if (level >= learnedAt) role.setSkillLevel(skill->ID, isRaised ? std::min(4 + level / 2, level) : 1);
    }
}

// Which card it is follows from the role, so the heroes differ and every start makes the same.
void takeFollower(Role& role) {
    constexpr i32 quality = FollowerConf_t::firstQuality + 1;
    const std::vector<const item*> cards = followerCards(quality);
    // Without a card the modulo below would divide by zero. With 7 cards, user 23 gets the one at
    // index 2.
    if (cards.empty()) return;
    role.give(cards[role.user_id % cards.size()]->item_id, 1);

    const u32 level = std::min(role.level() * 4 / 5, 35u);
    // The experience comes from the row of the level below: a role of level 20 gives 16, so row 15
    // is read. The caller starts at level 5, which gives 4, so the subtraction cannot wrap.
    const FollowerConf_t* const below = GameData::pFollowerConfig->getFollowerConf(level - 1);
    // Relies on give() having put the new follower at the end of the list.
    follower_info_t& follower = role.followers.back();
    follower.exp = below ? below->totalExp[quality - FollowerConf_t::firstQuality] : 0;
    follower.position = followerFights;
}

// The veteran

void finishStory(Role& role) {
    for (const auto& [id, task] : GameData::pTaskConfig->getTaskMap()) {
        if (task.ID > TaskConfig_t::lastMainLineId) continue;
        role.tasks_done.push_back(task.ID);
        role.progress.last_main_task = std::max<u32>(role.progress.last_main_task, task.ID);
    }
    const auto winAll = [&](u32 beforeFirst, const MissionConf_t* (*after)(u32)) {
        for (const MissionConf_t* mission = after(beforeFirst); mission; mission = after(mission->ID))
            role.missions.push_back({.mission_id = mission->ID, .stars = 3, .wins = 1});
    };
    winAll(100, GameData::getNextMainMission);
    winAll(100 + eliteMissionOffset, GameData::getNextEliteMission);
    winAll(100 + hardMissionOffset, GameData::getNextHardMission);

    // Every lesson is seen. The third word has the steps from 65 on, the level of the last bundle that he was
    // told of, and the sub-step.
    login_extension_t& kept = role.progress.extension;
    // For level 70 the third word is 0xFFFF4600.
    kept.tutorial_words = {~0u, ~0u, 0xFFFF0000 | role.level() << 8};
    kept.tutorial_bytes.fill(0xFF);

    for (const CommunitymapConf_t* town : GameData::getCmdMapConfByLevel(role.level()))
        if (std::cmp_less(town->ID, UserData::worldBossMap))
            role.map_id = std::max<u32>(role.map_id, town->ID);
}

void fillPurseAndBag(Role& role) {
    role.give({{ItemId::silver, 20'000'000},
               {ItemId::gold, 50'000},
               {ItemId::power, 500'000},
               {ItemId::nerve, 200'000},
               {ItemId::prestige, 20'000},
               {ItemId::starExp, 20'000}});

    const auto giveEach = [&](u32 count, const std::vector<const item*>& things) {
        for (const item* thing : things) role.give(thing->item_id, count);
    };
    const auto isPlainPiece = [&](const item& piece) {
        return piece.level == 1 && piece.series == 0 && std::cmp_equal(piece.profession, role.role_id);
    };
    const auto isTea = [](const item& card) { return card.item_id >= UserDataEx::firstExpCard; };
    const auto isGood = [](const item& thing) { return thing.quarty == 3 && thing.item_type > 0; };
    const auto isHeld = [](const item& token) { return token.item_id != LIB_FORMULA::trainingPotential; };

    giveEach(12, itemsOf(ItemClass::consumable, [](const item&) { return true; }));
    giveEach(200, itemsOf(ItemClass::gem, [](const item& material) { return material.level == 0; }));
    giveEach(6, itemsOf(ItemClass::gem, [](const item& gem) { return gem.level == 1 || gem.level == 2; }));
    giveEach(3, itemsOf(ItemClass::material, [](const item& pattern) { return pattern.quarty == 4; }));
    giveEach(1, itemsOf(ItemClass::equipment, isPlainPiece));
    giveEach(1, itemsOf(ItemClass::book, isGood));
    giveEach(1, itemsOf(ItemClass::starStone, isGood));
    giveEach(100, itemsOf(ItemClass::fragment, isHeld));
    giveEach(20, itemsOf(ItemClass::card, isTea));
    giveEach(2, followerCards(FollowerConf_t::firstQuality)); // twins, to promote

    constexpr u32 freeCells = 30;
    // Stands last, because usedCells() has to count the gifts above: 150 cells in use make a bag
    // of 180, unless largestBag is less.
    role.bag_capacity = std::min(role.usedCells() + freeCells, LIB_FORMULA::largestBag);
}

} // namespace

void outfit(Role& role, u32 level) {
    role.exp = GameData::getLVExp(level);
    wearEquipment(role);
    learnSkills(role);
    if (level >= firstFollowerLevel) takeFollower(role);
    if (level >= firstSwordLevel) {
        role.sword_state = UserData::swordWorn;
        role.sword_level = 1;
    }
}

// Counts residents only, from the front of the roles. Dropping more than there are leaves an empty
// view, hence the null.
const Role* residentAt(const World& world, std::size_t place) {
    auto residents = world.roles | std::views::filter(&Role::isResident) | std::views::drop(place);
    return residents.begin() == residents.end() ? nullptr : &*residents.begin();
}

void addResidents(World& world) {
    std::map<u32, u32> crowds; // by town
    for (std::size_t place = 0; place < world.words.residents.size(); ++place) {
        const Resident& resident = world.words.residents[place];
        const Role* role = residentAt(world, place);
        if (!role) {
            Role& newcomer = world.addRole(resident.hero, resident.name);
            newcomer.map_id = resident.town;
            outfit(newcomer, resident.level);
            // The remainder alone is not enough: level 22 hides its sword, while level 18 also
            // leaves 2 but has none yet.
            if (resident.level % 4 == 2 && newcomer.sword_level > 0)
                newcomer.sword_state = UserData::swordHidden;
            role = &newcomer;
        } else if (!findBy(world.roles, &Role::nickname, resident.name)) {
            // Reached only if no role bears the name, himself included, so a restart in the same
            // language changes nothing.
            world.edit(*role).nickname = resident.name; // the server speaks another language now
        }

        // The count before the increment is the spot. Spot 0 stands at (260, 70), spot 1 at (850,
        // 180), spot 2 at (980, 125) and spot 3 at (1130, 70): the height repeats after three.
        const u32 spot = crowds[resident.town]++;
        // Between the townsfolk; and after the first there is room for the players who come.
        const f32 x = spot == 0 ? 260 : 700 + 140 * spot + 10 * (spot % 2);
        world.online[role->user_id] = {.town = resident.town, .x = x, .y = 70.f + 55 * (spot * 2 % 3)};
    }
}

// Wants a new role: finishStory() appends tasks and missions, so a second run would list them
// twice.
void makeVeteran(Role& role) {
    outfit(role, veteranLevel);
    finishStory(role);
    fillPurseAndBag(role);
}

} // namespace Server
