/*
 * Admits newcomers, recognises them when they return, and keeps the world's time and chance.
 * addAccount() makes an account, clearing an old one away when the table is full; issueToken()
 * hands out a token whose digest lets holderOf() find the account later, and createRole() gives it
 * a hero in one zone. The checks use require(), which throws, and stand before the changes, so
 * that a refused newcomer leaves no half-made account or role. Stamps come from now() and draws
 * from below(), so a fixed time and seed can repeat a run.
 */
#include "localserver/World.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Utility/ConfigTXT.h"
#include "Utility/ForeignText.h"
#include "engine/log.h"
#include "engine/log_file.h"
#include "engine/utf8.h"
#include "localserver/Heroes.h"
#include "localserver/Rules.h"

#include <fmt/ranges.h>
#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <chrono>

namespace Server {

namespace {

// Far apart, so that one is never taken for the other unnoticed.
constexpr u32 firstAccountId = 1001;
constexpr u32 firstUserId = 100001;

constexpr std::size_t mostAccounts = 2000;

constexpr u32 welcomeGift = 25007;

Words readWords() {
    Words words;
    const bool isRead = loadTable("config_dat/practice.dat",
                                  false,
                                  {"the server's words cannot be read"},
                                  [&](ConfReader root) { return root.read(words); });
    return isRead ? words : throw std::runtime_error("the server's words cannot be read");
}

} // namespace

// Members are set in the order of their declaration, so the words are read before zones takes its
// name from them.
World::World(const Settings& settings)
    : words(readWords()), clientVersion(ConfigTXT::getInstance()->readInt("Version_Android")),
      hasRoundPrices(ConfigTXT::getInstance()->readInt("RechargePlatform") != 0),
      makesVeterans(settings.veterans), zones{{1, words.zone, Zone::preselected}},
      standingTime(settings.time), chance(settings.seed) {
    // now() reads standingTime and timeAhead, so it has to wait until both are set.
    opened = now();
}

u32 World::now() const {
    using namespace std::chrono;
    const i64 machine =
        standingTime.value_or(floor<seconds>(system_clock::now()).time_since_epoch().count()) + timeAhead;
    // None once the machine's has caught up; for the last seconds the world's stands and waits.
    constexpr i64 soon = 60;
    const i64 behind = clock.latest - machine;
    // Either branch makes the lead at least as large as behind, so the sum never falls below
    // latest. If the machine is put back from 5000 to 4000, the lead becomes 1000, and a second
    // later the world says 5001. At 30 behind, the lead is 30, then 29, and the world's time
    // stands until the machine's has passed it.
    clock.lead = behind < soon ? std::max<i64>(behind, 0) : std::max(clock.lead, behind);
    return clock.latest = u32(machine + clock.lead);
}

// A limit of 0 would divide by zero; it also takes no draw from the seeded sequence.
u32 World::below(u32 limit) { return limit == 0 ? 0 : chance() % limit; }

// Goes in steps of a hundredth: a draw of 2537 gives 25.37, and the highest is 99.99, so a chance
// of 100 is always above it.
f32 World::percent() { return below(10000) / 100.f; }

// Accounts

Account& World::addAccount(std::string name) {
    // Comes before the new id and entry, so when nobody can make way the throw leaves the table as
    // it was.
    if (accounts.size() >= mostAccounts) makeRoom();
    const u32 id = accounts.nextId(firstAccountId);
    return accounts.add(id, {.id = id, .name = std::move(name)});
}

// The oldest account goes whose hero has never come back, or that has none. Nobody does who is playing, or
// choosing his hero.
void World::makeRoom() {
    constexpr u32 timeToChoose = 60 * 60;
    std::map<u32, bool> heroes; // by account, and whether one of them stays
    // A new key starts as false, so an account whose heroes all fail the test is still found in
    // the map, and one hero that passes keeps the whole account.
    for (const Role& role : roles)
        heroes[role.account_id] |= role.logins > 1 || role.guild_id != 0 || online.contains(role.user_id);
    const auto stays = [&](const Account& account) {
        const auto hero = heroes.find(account.id);
        // Without a hero, a zone chosen at 10000 keeps the account until now() reaches 13600.
        return hero == heroes.end() ? account.zone_chosen + timeToChoose > now() : hero->second;
    };
    const Account* const leaving = findBy(accounts, stays, false);
    if (!leaving) logFault("localserver: %zu accounts are the most: a newcomer is refused", mostAccounts);
    require(leaving, Error::serverFull);

    logLine("localserver: %zu accounts are the most: '%s' makes way", mostAccounts, leaving->name.c_str());
    const auto isHis = [&](const Role& role) { return role.account_id == leaving->id; };
    // Searches afresh after each removal, because removing while walking through the roles would
    // upset the walk. The mark is made while the role still exists.
    while (const Role* const role = findBy(roles, isHis, true)) {
        Rules::mark(Occasion::removal, *this, roles.edit(role->user_id));
        roles.remove(role->user_id);
    }
    // Last, because the search for his roles reads the id through leaving.
    accounts.remove(leaving->id);
}

std::string World::issueToken(const Account& account) {
    token_t bytes;
    // When no random bytes can be had, this throws before any digest is stored.
    require(RAND_bytes(bytes.data(), bytes.size()) == 1, Error::serverFault);
    const std::string token = fmt::format("{:02x}", fmt::join(bytes, ""));
    constexpr std::size_t mostDevices = 4;
    // The token itself is not kept, so it can't be handed out again. After a fifth login, the
    // token of an earlier one no longer finds its account.
    appendAtMost(accounts.edit(account.id).token_digests, digestOf(token), mostDevices);
    return token;
}

const Account* World::holderOf(std::string_view token) const {
    // The digest is made once, when the lambda is built, and then compared with each account's
    // list.
    const auto isHis = [digest = digestOf(token)](const Account& account) {
        return contains(account.token_digests, digest);
    };
    return findBy(accounts, isHis, true);
}

// Roles

Role& World::createRole(u32 accountId, u32 zoneId, u32 roleType, std::string_view nick) {
    require(findBy(zones, &Zone::id, zoneId), Error::unknownZone);
    require(!findRole(accountId, zoneId), Error::hasRole);
    // addRole() builds the first skill's id from this number, so the range has to be checked
    // before it.
    require(roleType >= 1 && roleType <= 3, Error::badRoleType);
    requireFreeNick(nick);

    Role& role = addRole(roleType, nick);
    role.account_id = accountId;
    role.zone_id = zoneId;
    // A gift that is not in the table is passed over, and the role is still made.
    if (const SwapItem_t* gift = GameData::getSwapItem(welcomeGift)) role.give(gift->itemsOut);
    if (makesVeterans) makeVeteran(role);
    Rules::mark(Occasion::creation, *this, role);
    role.catchUp(*this);
    return role;
}

Role& World::addRole(u32 roleType, std::string_view nick) {
    const u32 userId = roles.nextId(firstUserId);
    Role& role = roles.add(userId);
    role.user_id = userId;
    role.role_id = roleType;
    role.nickname = nick;
    role.created = role.energy_since = now();
    // Type 2 starts with skill 2001 at level 1.
    role.setSkillLevel(roleType * 1000 + 1, 1);
    return role;
}

void World::requireFreeNick(std::string_view nick) {
    // Counts bytes, not letters: a Chinese character takes three in UTF-8. The strict comparison
    // leaves at least one byte of the field over.
    require(isFitNick(nick) && nick.size() < sizeof Role::nickname, Error::badNick);
    require(!findBy(roles, &Role::nickname, nick), Error::nickTaken);
}

const Role* World::findRole(u32 accountId, u32 zoneId) const {
    // Account and zone must both match, so a role in another zone does not count.
    const auto home = [](const Role& role) { return std::pair(role.account_id, role.zone_id); };
    return findBy(roles, home, std::pair(accountId, zoneId));
}

// Texts

std::string digestOf(std::string_view secret) {
    std::array<u8, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const u8*>(secret.data()), secret.size(), digest.data());
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

bool isSameSecret(std::string_view a, std::string_view b) {
    // The lengths are compared first because CRYPTO_memcmp reads the same number of bytes from
    // both. It takes as long for a difference in the first byte as for one in the last.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

bool isFitName(std::string_view name) {
    if (name.empty()) return false;
    while (!name.empty())
        if (const char32_t letter = Utf8::take(name);
            letter < ' ' || letter == 0x7F || letter == Utf8::broken)
            return false;
    return true;
}

bool isFitNick(std::string_view nick) {
    // What takes no room on the screen, or looks like a blank.
    static constexpr std::pair<char32_t, char32_t> unseen[] = {{0x80, 0xA0},
                                                               {0xAD, 0xAD},
                                                               {0x34F, 0x34F},
                                                               {0x61C, 0x61C},
                                                               {0x115F, 0x1160},
                                                               {0x1680, 0x1680},
                                                               {0x17B4, 0x17B5},
                                                               {0x180B, 0x180F},
                                                               {0x2000, 0x200F},
                                                               {0x2028, 0x202F},
                                                               {0x205F, 0x206F},
                                                               {0x2800, 0x2800},
                                                               {0x3164, 0x3164},
                                                               {0xFE00, 0xFE0F},
                                                               {0xFEFF, 0xFEFF},
                                                               {0xFFA0, 0xFFA0},
                                                               {0xFFF0, 0xFFFB},
                                                               {0xE0000, 0xE0FFF}};
    // Has to come before the loop, which eats nick up from the front as it decodes.
    if (!isFitName(nick) || hasIllegalSign(nick)) return false;
    while (!nick.empty()) {
        const char32_t letter = Utf8::take(nick);
        // Both ends belong to the range. A name with 0x200B inside falls in 0x2000 to 0x200F and
        // is refused; it would look like the name without it, yet requireFreeNick() would find the
        // two different.
        for (const auto& [first, last] : unseen)
            if (letter >= first && letter <= last) return false;
    }
    return true;
}

} // namespace Server
