#include "localserver/AccountService.h"

#include "Utility/Deployment.h"
#include "Utility/FormatText.h"
#include "Utility/Md5.h"
#include "localserver/Errors.h"
#include "localserver/Lists.h"

#include <fmt/format.h>

#include <utility>

namespace Server {

namespace {

enum AccountCommand { registerCmd = 200, loginCmd, selectCmd, createCmd, deviceCmd = 205 };

constexpr std::size_t longestName = 64;

i64 numberIn(const HttpRequest& request, std::string_view name) {
    const std::optional<i64> number = request.number(name);
    require(number.has_value(), Error::badRequest);
    return *number;
}

// Without its template, every proof would be the same.
template <class... Values> std::string proofOf(const std::string& secretTemplate, const Values&... values) {
    require(!secretTemplate.empty(), Error::serverFault);
    return md5Hex(formatText(secretTemplate, values...));
}

bool isMd5(std::string_view text) {
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

} // namespace

QzString AccountService::answer(const HttpRequest& request, const std::string& ownHost) {
    QzString reply;
    try {
        const i64 command = numberIn(request, "cmdid");
        if (command != createCmd)
            require(numberIn(request, "ver") == world.clientVersion, Error::updateNeeded);

        if (command == registerCmd) reply = welcome(registerAccount(request), ownHost);
        else if (command == loginCmd) reply = welcome(logIn(request), ownHost);
        else if (command == deviceCmd) reply = welcome(logInDevice(request), ownHost);
        else if (command == selectCmd) selectZone(request);
        else if (command == createCmd) reply.set("user_id", createRole(request));
        else throw Error::badRequest;
        reply.set("result", 0);
    } catch (Error refusal) {
        reply.set("result", u32(refusal));
    }
    return reply;
}

const Account& AccountService::registerAccount(const HttpRequest& request) {
    const std::string name = request.field("username"), password = request.field("passwd");
    require(isFitName(name) && name.size() <= longestName && isMd5(password), Error::badRequest);

    require(!findBy(world.accounts, &Account::name, name), Error::nameTaken);
    Account& account = world.addAccount(name);
    account.password_md5 = password;
    return account;
}

const Account& AccountService::logIn(const HttpRequest& request) {
    const std::string name = request.field("username");
    const Account& account = required(findBy(world.accounts, &Account::name, name), Error::unknownName);
    const std::string& password = account.password_md5;
    const std::string proof = proofOf(Deployment::loginTemplate(), name, password, numberIn(request, "time"));
    require(!password.empty() && isSameSecret(request.field("passwd"), proof), Error::wrongPassword);
    return account;
}

// A device that is new gets an account without a password.
const Account& AccountService::logInDevice(const HttpRequest& request) {
    const std::string device = request.field("username");
    const std::string proof = md5Hex(proofOf(Deployment::sdkTemplate(), device, numberIn(request, "time")));
    require(!device.empty() && isSameSecret(request.field("session"), proof), Error::badToken);

    const std::string digest = digestOf(device);
    if (const Account* const known = findBy(world.accounts, &Account::device_digest, digest)) return *known;

    std::string name;
    for (auto number = world.accounts.size() + 1;
         name.empty() || findBy(world.accounts, &Account::name, name);
         ++number)
        name = fmt::format("visitor{}", number);
    Account& account = world.addAccount(name);
    account.device_digest = digest;
    return account;
}

// The user id is that of the role last played in the game's process, whoever owns it: it serves the proof
// only.
void AccountService::selectZone(const HttpRequest& request) {
    const i64 userId = numberIn(request, "user_id"), zoneId = numberIn(request, "zone_id");
    const std::string proof =
        proofOf(Deployment::selectTemplate(), userId, zoneId, numberIn(request, "time"));
    require(isSameSecret(request.field("session"), proof), Error::badToken);
    const Account& account = required(world.holderOf(request.field("mytoken")), Error::badToken);
    const Zone& zone = required(findBy(world.zones, &Zone::id, zoneId), Error::unknownZone);

    Account& chooser = world.accounts.edit(account.id);
    chooser.last_zone_id = zone.id;
    chooser.zone_chosen = world.now();
}

u32 AccountService::createRole(const HttpRequest& request) {
    const i64 userId = numberIn(request, "user_id"), zoneId = numberIn(request, "zone_id");
    const i64 roleType = numberIn(request, "role_type");
    const std::string nick = request.field("role_nick");
    const std::string proof =
        proofOf(Deployment::createTemplate(), userId, zoneId, roleType, nick, numberIn(request, "time"));

    require(isSameSecret(request.field("session"), proof), Error::badToken);
    const Account& account = required(world.holderOf(request.field("mytoken")), Error::badToken);
    require(std::in_range<u32>(zoneId), Error::unknownZone);
    require(std::in_range<u32>(roleType), Error::badRoleType);
    return world.createRole(account.id, zoneId, roleType, nick).user_id;
}

QzString AccountService::welcome(const Account& account, const std::string& ownHost) {
    QzString reply;
    reply.set("user_id", account.id);
    reply.set("username", std::string(account.name));
    reply.set("mytoken", world.issueToken(account));
    if (account.last_zone_id != 0) reply.set("last_zone_id", account.last_zone_id);

    reply.set("Count", world.zones.size());
    for (std::size_t i = 0; i < world.zones.size(); ++i) {
        const Zone& zone = world.zones[i];
        const Role* const role = world.findRole(account.id, zone.id);
        const auto set = [&](const char* key, QzString value) {
            reply.set(fmt::format("{}_{}", key, i), value);
        };
        set("zone_id", zone.id);
        set("zone_name", zone.name);
        set("zone_ip", zone.host.empty() ? ownHost : zone.host);
        set("zone_port", zone.port == 0 ? gamePort : zone.port);
        set("zone_state", u32(zone.state));
        set("role_uid", role ? role->user_id : 0);
        set("role_type", role ? role->role_id : 0);
        set("role_level", role ? role->level() : 0);
    }
    return reply;
}

} // namespace Server
