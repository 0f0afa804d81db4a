// All that the server knows: what it saves, who is there now, its time and its chance. Plain data, on the
// server's thread. Roles and guilds are only to be looked at, until edit() hands one out.
#pragma once

#include "Network/Commands.h"
#include "Network/Messages/Guild.h"
#include "localserver/Role.h"
#include "localserver/Settings.h"
#include "localserver/Table.h"
#include "localserver/Words.h"

#include <map>
#include <random>

namespace Server {

// The login's proof is made from the MD5 of the password, so that is what must be kept. Of a device's text
// and of the token, a digest is enough.
RECORD(Account,
       (u32, id),
       (Str<>, name),
       (Secret<Str<>>, password_md5), // empty for a device's account
       (Secret<Str<>>, device_digest),
       (Secret<List<Str<>>>, token_digests), // of the latest logins: each device may come back with its own
       (u32, last_zone_id),
       (u32, zone_chosen)) // when

// Its members are the roles that name it. The game takes its id for that of its leader.
RECORD(Guild,
       (u32, id),
       (Text<32>, name),
       (Str<270>, bulletin),
       (u32, exp),
       (u32, war_progress), // in percent
       (List<u32>, applicants),
       (List<guild_log_t>, log))

RECORD(WorldLedger, (u32, opened), (u32, last_bill_id), (States, states))

// How far the world's time has gone ahead of the machine's, which may be put back. It never goes back itself.
RECORD(WorldClock, (u32, latest), (i64, lead))

// Where a player who is logged in stands.
struct Presence {
    u32 town = 0;
    f32 x = 420, y = 150; // until he moves
    Point shown;          // where the others see him, unless he is a resident

    u16 command = 0, commandBefore = 0; // his latest request, and the one before it
};

struct Team {
    u16 id = 0;
    u32 missionId = 0;
    u32 leaderId = 0;
    u32 memberId = 0; // 0: the seat is free
    u32 joined = 0;   // when it was taken
};

struct Push {
    u32 userId;
    u16 command;
    std::vector<u8> body;
};

class World : public WorldLedger {
public:
    explicit World(const Settings& settings); // reads the game's profile and the words: on the thread that
                                              // starts the server

    Table<Account> accounts;
    Table<Role> roles;
    Table<Guild> guilds;

    const Words words;
    const u32 clientVersion;
    const bool hasRoundPrices; // the second list of the recharge window
    bool makesVeterans;
    std::vector<Zone> zones;

    u32 now() const; // no stamp of the past ever lies ahead of it
    void advance(i64 seconds) { timeAhead += seconds; }
    mutable WorldClock clock;

    u32 below(u32 limit); // 0 for the limit 0
    f32 percent();        // from 0 up to 100

    Account& addAccount(std::string name); // throws an Error when nobody can make way
    std::string issueToken(const Account& account);
    const Account* holderOf(std::string_view token) const;

    // Throws an Error for a zone, a type or a name that will not do, and for a second role in one zone.
    Role& createRole(u32 accountId, u32 zoneId, u32 roleType, std::string_view nick);
    Role& addRole(u32 roleType, std::string_view nick); // bare, and unchecked
    void requireFreeNick(std::string_view nick);
    const Role* findRole(u32 userId) const { return roles.find(userId); }
    const Role* findRole(u32 accountId, u32 zoneId) const;
    const Guild* findGuild(u32 id) const { return guilds.find(id); }

    // To change them. The reply leaves when all that was edited is saved.
    Role& edit(const Role& role) { return roles.edit(role.user_id); }
    Guild& edit(const Guild& guild) { return guilds.edit(guild.id); }

    std::map<u32, Presence> online; // by user id; the residents too
    std::vector<Team> teams;
    u16 lastTeamId = 0;

    // Goes out after the reply, to a player who is logged in; not at all when the request is refused.
    template <class In, class Out>
    void push(u32 userId, Command<In, Out> command, const std::type_identity_t<Out>& message) {
        if (online.contains(userId)) pushes.push_back({userId, command, encoded(message)});
    }
    std::vector<Push> pushes;

    std::map<u32, std::vector<u32>> spoken; // when, by user id: the latest lines of chat

private:
    void makeRoom();

    const std::optional<i64> standingTime;
    i64 timeAhead = 0;
    std::mt19937 chance;
};

std::string digestOf(std::string_view secret); // SHA-256
bool isSameSecret(std::string_view a, std::string_view b);
bool isFitName(std::string_view name); // not empty, whole characters, none of them a control
bool isFitNick(std::string_view nick); // nor anything by which it could pass for another's

} // namespace Server
