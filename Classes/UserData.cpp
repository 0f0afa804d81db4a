/*
 * Holds the shared record of the player and applies the rules for changing it: amounts are kept
 * within limits, and notes are posted after the fields are written. Things that lie in stacks are
 * reached through pocketFor(), which picks the map for an item's class, while equipment and books
 * have maps of their own. At a login resetData() puts a fresh record in place and keeps a snapshot
 * of the equipment, which findWashed() later compares with the new bag. Energy runs on a timer
 * that setEneryTime() starts and refreshEnery() stops.
 */
#include "UserData.h"

#include "GameHooks.h"
#include "Global.h"
#include "OutsideCounts.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/Limits.h"
#include "Rules/MissionRules.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "Utility/Saturating.h"
#include "engine/notifications.h"
#include "engine/settings.h"
#include "engine/timers.h"

#include <fmt/format.h>

#include <ranges>

namespace {

// This key carries no zone or user id, unlike those from settingsKey(), so the choice holds for
// whoever plays with these settings.
constexpr auto hiddenPlayerKey = "hidden_player";

void announceValues() { post("SETUSERATTR_NOTE"); }

// Warns of a hoard that grows on, a little below Limits::mostHeld.
void setHeld(u32& held, u32 value, const char* nameKey) {
    constexpr u32 hoard = 2'100'000'000;
    // The exchange stores the value in any case and yields the old one for the comparison. Going
    // from 2,099,999,999 to 2,100,000,000 warns, and so does each later rise; setting the same
    // value again or a lower one stays quiet.
    if (std::exchange(held, value) < value && value >= hoard)
        gameHooks().showTip(LocalLanguage::formatLocalString("txt_resource_too_much",
                                                             LocalLanguage::getLocalString(nameKey)));
}

// A part of the bag in which things lie in stacks, and how its changes are announced.
struct Pocket {
    UserData::ItemMap UserData::*stacks;
    const char* note;
};
constexpr Pocket itemPocket{&UserData::bagItems, "BAGITEMCHANGE_NOTE"};
constexpr Pocket stuffPocket{&UserData::bagStuff, "BAGSTUFFCHANGE_NOTE"};
constexpr Pocket cardPocket{&UserData::bagCards, "BAGCARDCHANGE_NOTE"};

// Null for equipment, books and ids that are no items, since none of these lie in stacks. Callers
// must test for it before they use the map.
const Pocket* pocketFor(u32 itemId) {
    switch (itemClassOf(itemId)) {
    case ItemClass::consumable:
        return &itemPocket;
    case ItemClass::gem:
    case ItemClass::material:
        return &stuffPocket;
    case ItemClass::card:
        return &cardPocket;
    default:
        return nullptr;
    }
}

// Replaces the whole map, so an empty list empties it. Of two records with the same key the first
// one stays, because emplace() does not overwrite.
template <class Record> void refill(std::map<u32, Record>& byKey, const std::vector<Record>& records) {
    byKey.clear();
    for (const Record& record : records) byKey.emplace(record.key, record);
}

// Counts entries, not amounts: each piece of equipment and each book has an entry of its own.
u32 countEntries(const auto& byKey, u32 itemId) {
    return u32(std::ranges::count(byKey, itemId, [](const auto& entry) { return entry.second.item_id; }));
}

auto findRole(auto& roles, i32 roleId) {
    return std::ranges::find(roles, roleId, [](const auto& role) { return role->roleId; });
}

} // namespace

UserData* UserData::sharedInstance() {
    static auto* const instance = forever(new UserData);
    return instance;
}

// resetData() builds its fresh record through here too, so the stored choice and the cleared
// reminder flags also apply after a change of player.
UserData::UserData() : hiddenPlayer(Settings::getBool(hiddenPlayerKey)) { resetNoWarningFlags(); }

void UserData::resetData(u32 nextUserId) {
    // Must come before the hero's contents are replaced below, for what he wears is part of the
    // snapshot. One that findWashed() has not used yet is kept, so a second reset does not
    // overwrite it with a half-filled state.
    if (equipsBeforeLogin.empty()) equipsBeforeLogin = allEquips();
    const Ref<UserData> fresh = new UserData;
    *hero = std::move(*fresh->hero); // he himself stays, for others watch him

    // A lost connection logs the same hero in again, in the middle of a fight or before an open window. What
    // these go by stays, until a reply brings it anew.
    if (userId != 0 && userId == nextUserId) return;

    UserDataEx freshEx;
    // Moves the listed fields into the fresh record, which then replaces this one as a whole. A
    // field that is not listed falls back to its initial value, so a new one that must outlast the
    // login has to be added to a list here.
    const auto keep = [](auto& from, auto& to, auto... fields) {
        ((to.*fields = std::move(from.*fields)), ...);
    };

    // With these he logs in.
    keep(*this,
         *fresh,
         &UserData::hero,
         &UserData::accountId,
         &UserData::accountName,
         &UserData::sdkAccountId,
         &UserData::sessionToken,
         &UserData::zoneId,
         &UserData::zoneName,
         &UserData::loginRoleId);
    keep(*ex, freshEx, &UserDataEx::serverTime);

    // A level may be gained while he leaves for the login, and what he has paid for waits for his word. If
    // another comes, the login's reply drops them.
    keep(*this, *fresh, &UserData::washed, &UserData::trained, &UserData::equipsBeforeLogin);
    keep(*ex, freshEx, &UserDataEx::celebratedLevel, &UserDataEx::lastHero);

    *ex = std::move(freshEx);
    *this = std::move(*fresh);
    OutsideCounts::clear();
    Global::QQFriendInfoArr.clear();
    Global::GameFriendInfoArr.clear();
    // Ends the energy count-down of the player who leaves; the next call of setEneryTime() starts
    // another.
    unscheduleAll(this);
    post("PLAYER_GONE_NOTE"); // for the rooms above that keep something of his
}

// For zone 3, user 1234567 and the word "town" this gives "3_1234567_town".
std::string UserData::settingsKey(const std::string& word) const {
    return formatText("%d_%d_%s", zoneId, i32(userId), word);
}

// Currencies

void UserData::setyxb(u32 value) { setHeld(yxb, value, "str_silver"); }
void UserData::setPower(u32 value) { setHeld(power, value, "str_power"); }
void UserData::setPrestige(u32 value) { setHeld(prestige, value, "txt_reputation"); }
void UserData::setNerveValue(u32 value) { setHeld(nerveValue, value, "str_nerve"); }

void UserData::setredHearts(u32 value) {
    redHearts = value;
    announceValues();
}

void UserData::addYXB(i64 amount) {
    setyxb(Limits::changed(yxb, amount));
    announceValues();
}

void UserData::addPower(i64 amount) {
    setPower(Limits::changed(power, amount));
    announceValues();
}

void UserData::addPrestige(i64 amount) {
    setPrestige(Limits::changed(prestige, amount));
    announceValues();
}

void UserData::addNerve(i64 amount) {
    setNerveValue(Limits::changed(nerveValue, amount));
    announceValues();
}

void UserData::addStarStoneExp(i64 amount) {
    if (amount == 0) return;
    starStoneExp = Limits::changed(starStoneExp, amount);
    announceValues();
}

void UserData::addGold(i64 amount) {
    if (amount == 0) return;

    // A price beyond the balance was not really paid, so it does not count towards the rewards for spending.
    if (const i64 spent = -amount; spent > 0 && spent <= gold) {
        // With 500 gold, an amount of -200 adds 200 to costGold, while -600 adds nothing. The test
        // needs the old balance, so gold itself changes only afterwards. The sum is made in 64
        // bits and capped, so it cannot overflow the i32.
        costGold = i32(std::min<i64>(costGold + spent, INT32_MAX));
        addToBitField(ex->consumeActivity, 8, 24, u32(spent));
    }
    gold = Limits::changed(gold, amount);
    announceValues();
}

void UserData::setBuyGoldSpec(u32 value) {
    buyGoldSpec = value;
    // The level follows from both sums together, and setBuyGold() does not work it out anew. Set
    // buyGold first, or the level rests on the old value.
    const i32 total = i32(std::min<i64>(i64(buyGold) + buyGoldSpec, INT32_MAX));
    vipLevel = u16(GameData::pVipConf->getVipLvByCostGold(total));
    announceValues();
    post("HAS_DAILY_NOTE");
}

std::string UserData::getShortNum64(u64 number) {
    if (number < 100'000) return std::to_string(number);
    const int worth = std::atoi(LocalLanguage::getLocalString("d_wan_worth").c_str());
    // A text that is no number makes atoi() return 0; the lower bound of 1000 keeps the divisions
    // below from dividing by zero.
    const u64 unit = u64(std::max(worth, 1000)), large = unit * unit;
    if (number < large) return LocalLanguage::formatLocalString("d_wan", number / unit);
    // Keeps three digits or so, cut off and not rounded. With a unit of 10,000 the large unit is
    // 100,000,000: 234,567,890 has 100 parts of 1,000,000 each, which gives 234 and shows 2.34;
    // 1,234,567,890 has 10 parts and shows 12.3.
    const u64 parts = number < 10 * large ? 100 : number < 100 * large ? 10 : 1; // of the large unit, to show
    return fmt::format("{}{}",
                       double(number / (large / parts)) / double(parts),
                       LocalLanguage::getLocalString("d_large_unit"));
}

// Energy

void UserData::setEnery(u32 value) {
    energy = value;
    post("SETUSERATTR_NOTE", false);
}

void UserData::addEnery(i64 amount) {
    energy = Limits::changed(energy, amount);
    announceValues();
}

void UserData::setEneryTime(i32 seconds) {
    energyTime = seconds;
    // A count of 0 or less starts no timer, but does not stop one that is already running.
    if (seconds > 0) scheduleFree(this, &UserData::refreshEnery, every(1));
}

// The server's reply brings the next count-down. A request that could not be sent is tried again next second.
void UserData::refreshEnery() {
    // Runs once a second. From 2 the count goes to 1 and 0, and the third call sends the request.
    // While energy is full it counts on below 0, so the request goes out on the first call after
    // some is spent. The subtraction is done in double, where even the lowest i32 cannot overflow.
    if (energyTime > 0 || energy >= maxEnergy) energyTime = truncated<i32>(energyTime - 1.0);
    else if (gameHooks().requestEnergyRecovery()) unschedule(this, &UserData::refreshEnery);
}

void UserData::setBuyEneryCount(u32 count) {
    buyEnergyCount = count;
    announceValues();
}

void UserData::addBuyEneryCount(int count) { setBuyEneryCount(saturatingSum(buyEnergyCount, count)); }

// Roles

PartnerData* UserData::getBattleRoleData(int slot) const {
    const auto found = battlePartners.find(slot);
    return found == battlePartners.end() ? nullptr : found->second;
}

std::vector<PartnerData*> UserData::partnersInBattle() const {
    std::vector<PartnerData*> roles;
    // Empty slots are skipped, so a place in the list is not a slot number: with slots 1 and 3
    // filled, the partner from slot 3 stands at index 1.
    for (int slot = 1; slot <= 3; ++slot)
        if (PartnerData* const partner = getBattleRoleData(slot)) roles.push_back(partner);
    return roles;
}

std::vector<RoleData*> UserData::getBattleRoleArray() const {
    std::vector<RoleData*> roles{hero};
    std::ranges::copy(partnersInBattle(), std::back_inserter(roles));
    return roles;
}

std::vector<PartnerData*> UserData::getAllPartner(int exceptRoleId) const {
    std::vector<PartnerData*> roles = partnersInBattle();
    roles.insert(roles.end(), partners.begin(), partners.end());
    // Only the local list loses the role; battlePartners and partners stay as they are. An id of
    // -1 excludes nobody.
    if (const auto found = findRole(roles, exceptRoleId); exceptRoleId != -1 && found != roles.end())
        roles.erase(found);
    return roles;
}

RoleData* UserData::getBattleRoleByID(u32 roleId) const {
    const std::vector<RoleData*> roles = getBattleRoleArray();
    const auto found = findRole(roles, i32(roleId));
    return found == roles.end() ? nullptr : *found;
}

RoleData* UserData::getRoleByID(u32 roleId) const {
    if (RoleData* const role = getBattleRoleByID(roleId)) return role;
    const auto found = findRole(partners, i32(roleId));
    return found == partners.end() ? nullptr : *found;
}

void UserData::removePartnerByID(int roleId) {
    // Looks only among the partners out of battle; one who stands in a battle slot is not removed.
    if (const auto found = findRole(partners, roleId); found != partners.end()) partners.erase(found);
}

void UserData::addExp(u64 amount) {
    if (amount == 0) return;
    // The amount is not divided: each role in battle gets all of it.
    for (RoleData* const role : getBattleRoleArray()) role->addExp(amount);
}

u32 UserData::getLastSkill() const {
    // Searches from the highest slot down, so with skills in slots 2 and 3 the one in slot 3 is
    // returned.
    for (int slot = 4; slot >= 1; --slot)
        if (hero->skills[slot] != 0) return hero->skills[slot];
    return 0;
}

// Paying for improvements

void UserData::nerveUpgrade(u32 nerveCost, u32 goldCost, u32 pointsOpened) {
    // The cast must come before the minus: negating a u32 of 5 would give 4,294,967,291, a gain
    // instead of a price. Both prices are taken even when no point was opened.
    addNerve(-i64(nerveCost));
    addGold(-i64(goldCost));
    if (pointsOpened == 0) return;
    hero->addNerveLevel(int(std::min(pointsOpened, RoleNerveConfig::maxRows)));
    gameHooks().nerveUpgrade(int(hero->getNerveLevel()));
}

// The pointer leads into the role's own equipment, so callers change the worn piece itself. It
// must not be kept once that piece may have been taken off.
package_equipment_t* UserData::findWornPiece(u32 key) const {
    for (RoleData* role : getBattleRoleArray()) {
        for (auto& [slot, piece] : role->equipment)
            if (piece.key == key) return &piece;
    }
    return nullptr;
}

void UserData::strengthenEquipment(u32 key, u32 silver, u32 levels) {
    // Taking at most what is there keeps the unsigned balance from wrapping: a price of 500 with
    // 300 in hand leaves 0.
    yxb -= std::min(yxb, silver);
    if (package_equipment_t* const piece = findWornPiece(key)) {
        piece->strengthen_level += levels;
        gameHooks().equipmentLvChange(int(piece->strengthen_level));
    }
    announceForging();
}

void UserData::upgradeEquipment(u32 key, u32 newKey, u32 itemId, u32 strengthenLevel) {
    if (package_equipment_t* const piece = findWornPiece(key)) {
        // The price belongs to the piece before the upgrade, so it is looked up before item_id is
        // overwritten below.
        if (const auto* const upgrade = GameData::getEquipmentUpgradeConf(piece->item_id))
            yxb -= std::min(yxb, u32(upgrade->money));
        piece->key = newKey;
        piece->item_id = itemId;
        piece->strengthen_level = strengthenLevel;
    }
    gameHooks().requestBag();
    announceForging();
}

void UserData::announceForging() {
    announceValues();
    post("ATTRBITECHANGE_NOTE");
    post("EQUIPMENT_CHANGE_NOTE");
}

// The bag

u32 UserData::getItemCount(u32 itemId) const {
    // For equipment and books the answer is the number of entries. For the rest it is the sum over
    // the stacks, as one item may lie in several.
    if (itemClassOf(itemId) == ItemClass::equipment) return countEntries(bagEquips, itemId);
    if (itemClassOf(itemId) == ItemClass::book) return countEntries(bagBooks, itemId);

    u32 count = 0;
    if (const Pocket* const pocket = pocketFor(itemId)) {
        for (const auto& [key, stack] : this->*pocket->stacks)
            if (stack.item_id == itemId) count = saturatingSum(count, stack.count);
    }
    return count;
}

std::optional<package_item_t> UserData::getFirstItem(u32 itemId) const {
    if (const Pocket* const pocket = pocketFor(itemId)) {
        // The map is ordered by key, so this finds the stack with the lowest key. The caller gets
        // a copy, and changing it does not touch the bag.
        for (const auto& [key, stack] : this->*pocket->stacks)
            if (stack.item_id == itemId) return stack;
    }
    return std::nullopt;
}

void UserData::setBagItems(const std::vector<package_item_t>& items) {
    refill(bagItems, items);
    post(itemPocket.note);
}

void UserData::setBagStuff(const std::vector<package_item_t>& items) {
    refill(bagStuff, items);
    post(stuffPocket.note);
}

void UserData::setBagCards(const std::vector<package_item_t>& items) {
    refill(bagCards, items);
    post(cardPocket.note);
}

void UserData::setEquips(const std::vector<package_equipment_t>& pieces) {
    refill(bagEquips, pieces);
    post("BAGEQUIPCHANGE_NOTE");
}

void UserData::setBagUniqueKungFu(const std::vector<package_book_t>& books) { refill(bagBooks, books); }

void UserData::increaseBag(package_item_t stack) {
    const Pocket* const pocket = pocketFor(stack.item_id);
    if (!pocket || itemClassOf(stack.item_id) == ItemClass::material) return;

    // Tries one key after another until a cell is free or holds the same item. If cell 5 holds
    // another item and cell 6 this one, a stack with key 5 is added to cell 6. The key is advanced
    // in the stack itself, so a stored record always agrees with its place in the map.
    for (;; ++stack.key) {
        const auto [cell, wasFree] = (this->*pocket->stacks).try_emplace(stack.key, stack);
        if (wasFree) return;
        if (cell->second.item_id == stack.item_id) {
            cell->second.count = Limits::changed(cell->second.count, stack.count);
            return;
        }
    }
}

void UserData::reduceBag(u32 key, u32 itemId, u32 count) {
    if (itemClassOf(itemId) == ItemClass::equipment) return removeBagEquipItem(key);
    const Pocket* const pocket = pocketFor(itemId);
    if (!pocket) return;

    ItemMap& stacks = this->*pocket->stacks;
    if (const auto cell = stacks.find(key); cell != stacks.end()) {
        // A stack of 3 from which 5 are taken is erased, so its count never falls below 1. The 2
        // that remain are not taken from another stack.
        if (cell->second.count > count) cell->second.count -= count;
        else stacks.erase(cell);
    }
    post(pocket->note);
}

void UserData::removeBagItemByID(int itemId) {
    if (itemClassOf(u32(itemId)) == ItemClass::material) return;
    if (const auto stack = getFirstItem(u32(itemId))) reduceBag(stack->key, stack->item_id, 1);
}

void UserData::addBagEquipItem(const package_equipment_t& piece) {
    bagEquips[piece.key] = piece;
    ++bagUsed;
    post("BAGSIZECHANGE_NOTE");
    post("BAGEQUIPCHANGE_NOTE");
}

void UserData::removeBagEquipItem(u32 key) {
    // Worn pieces are not looked at, and a key that is not in the bag changes nothing and posts
    // nothing.
    if (!bagEquips.erase(key)) return;
    lastEquips.erase(key);
    post("BAGEQUIPCHANGE_NOTE");
}

void UserData::addBagUniqueKungFuItem(const package_book_t& book) {
    bagBooks[book.key] = book;
    ++bagUsed;
}

void UserData::removeBagUniqueKungFuItem(u32 key) {
    // The number of used cells falls only if the book was really there, so removing it twice does
    // not count twice.
    if (bagBooks.erase(key)) --bagUsed;
}

void UserData::setLastEquips() {
    // Sets the flag and tests its old value in one step. Later calls leave the snapshot alone
    // until setHasLastEquips(false) allows a new one.
    if (std::exchange(hasLastEquips, true)) return;
    lastEquips = allEquips();
}

UserData::EquipmentMap UserData::allEquips() const {
    EquipmentMap pieces = bagEquips;
    // Where a worn piece has the same key as one in the bag, the bag's entry stays.
    for (const RoleData* const role : getAllRoleArray())
        for (const auto& [slot, piece] : role->equipment) pieces.emplace(piece.key, piece);
    return pieces;
}

// If he has put on or taken off a piece, and the reply was lost with the line, it has another key now.
void UserData::findWashed() {
    // Emptying the old snapshot lets the next resetData() take a new one. Both maps are ordered by
    // key, which std::ranges::includes() needs.
    const EquipmentMap before = std::exchange(equipsBeforeLogin, {}), now = allEquips();
    if (std::ranges::includes(now | std::views::keys, before | std::views::keys)) return; // none has moved
    const auto sought = before.find(washed.key);
    if (sought == before.end()) return;
    for (auto [key, piece] : now) {
        const auto here = before.find(key);
        if (here != before.end() && here->second == piece) continue; // it was there already
        // Works on a copy that is given the old key, so that a changed key alone makes no
        // difference. If the washed piece had key 7 and an equal piece has now turned up under 12,
        // washed.key becomes 12. Without a match it keeps its value.
        piece.key = washed.key;
        if (piece == sought->second) return void(washed.key = key);
    }
}

// Where the player is

u32 UserData::getCurCommunityID() const {
    if (worldBossMark) return worldBossMap;
    return guildBossMark ? guildBossMap : curMapId;
}

void UserData::setCurCommunityID(u32 townId, int mapType) {
    SOFT_ASSERT(townId < worldBossMap, "Usage: curID must be community ID.");

    // Each call writes both marks, so at most one of them is set, and going back to town clears
    // them.
    worldBossMark = mapType == atWorldBoss ? worldBossMap : 0;
    guildBossMark = mapType == atGuildBoss ? guildBossMap : 0;

    // Must run before curMapId changes. The first call, with town 5, makes both 5; a move to 7
    // then gives 5 and 7. Going to a boss from the same town makes them equal.
    prevMapId = curMapId != 0 ? curMapId : townId;
    curMapId = townId;
    Settings::setInt(settingsKey("town"), i32(townId)); // the server may know only the boss's map
    Settings::flush();
}

u32 UserData::getCurBattleCommunityID() {
    // The town is remembered at the first question and stays the answer when the player moves on,
    // until setCurBattleCommunityID() sets another or 0 clears it.
    if (battleMapId == 0) battleMapId = curMapId;
    return battleMapId;
}

void UserData::resetFindTarget() {
    post("USER_FINDROAD_NOTE", false);
    gameHooks().checkShowTaskTips();
    ex->setIsWantedTask(false);
    ex->setWantedTask(-1);
    // Brings back the -1 in each field, with which hasTarget() answers false.
    findTarget = {};
}

void UserData::turnToChapterOf(const MissionConf_t& mission) {
    chapter = {mission.communityID, CommonUtility::getChapterIdByMissionId(-1, int(mission.ID))};
}

// Choices

void UserData::setHiddenPlayer(bool hidden) {
    hiddenPlayer = hidden;
    post("CHANGEHIDDENPLAYER_NOTE");
    Settings::setBool(hiddenPlayerKey, hidden);
    Settings::flush();
    gameHooks().requestHidePlayer(hidden);
}

void UserData::resetNoWarningFlags() {
    // Replaces the whole map, so other kinds that were added are dropped. Afterwards 1 to 17, 24
    // and 25 have an entry of 0, and 18 to 23 have none.
    noWarningFlags = {{24, 0}, {25, 0}};
    for (int kind = 1; kind <= 17; ++kind) noWarningFlags[kind] = 0;
}
