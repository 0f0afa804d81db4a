/*
 * Builds the commands of the account service and turns their answers into stored account data, the
 * next panel or a connection. Each command goes through send, which hands a success to the
 * completion that the caller names, schedules a repeat when the service asks for one, and gives
 * the other positive codes to refused. Logins and registrations end in takeAccount, whose token
 * and zones the later commands need: selectServer sets the zone that createRole and
 * connectToSelected then use. The fields tried, unanswered and sdkToken outlive a single command,
 * so that a lost answer or a second login can still be resolved.
 */
#include "LoginLayer/QzHttpLogin.h"

#include "Controlls/QzTopLayer.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LoginSettings.h"
#include "Network/DealErrorCode.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/Deployment.h"
#include "Utility/FormatText.h"
#include "Utility/Md5.h"
#include "engine/clock.h"
#include "engine/notifications.h"
#include "engine/timers.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"
#include "platform/ThirdPlatform.h"

namespace {

constexpr double repeatSeconds = 0.5;
constexpr std::size_t tokenLength = 32;

// The template fixes the layout of the text, so the values must come in the order that it expects.
// The result is the hex digest of the filled text.
template <class... Values> std::string proof(const std::string& secretTemplate, const Values&... values) {
    return md5Hex(formatText(secretTemplate, values...));
}

u32 clientVersion() { return OnlineManager::sharedManager()->getVersion(); }

QzString loginFields(const std::string& name, const std::string& password, bool retry) {
    // Read once: the proof and the time field must carry the same value. A repeat comes through
    // here again and so gets a new time and a new proof.
    const i64 time = Clock::now();
    QzString fields;
    fields.set("cmdid", int{QzHttpLogin::loginCmd});
    fields.set("username", name);
    if (retry) fields.set("retry", true);
    fields.set("passwd", proof(Deployment::loginTemplate(), name, md5Hex(password), time));
    fields.set("time", time);
    fields.set("ver", clientVersion());
    return fields;
}

QzString sdkLoginFields(const std::string& token) {
    const i64 time = Clock::now();
    QzString fields;
    fields.set("cmdid", int{QzHttpLogin::sdkLoginCmd});
    fields.set("username", token);
    fields.set("time", time);
    // Hashed twice: proof already gives a hex digest, and that text is digested again. The login
    // by password hashes its proof only once.
    fields.set("session", md5Hex(proof(Deployment::sdkTemplate(), token, time)));
    fields.set("ver", clientVersion());
    return fields;
}

// Must run before a completion sets the last zone, because a change of account resets that to
// noZone here. An answer without a token leaves the earlier one in place.
void takeAccount(const QzString& answer) {
    UserData* const user = UserData::sharedInstance();
    LoginController* const controller = LoginController::sharedInstance();
    const u32 accountId = answer["user_id"].uintValue();
    if (std::exchange(user->accountId, accountId) != accountId)
        controller->setLastedSver(LoginController::noZone); // it was somebody else's
    user->accountName = answer["username"].text();
    if (answer.has("mytoken")) user->sessionToken = answer["mytoken"].text().substr(0, tokenLength);
    controller->setSverList(QzHttpLogin::getServerListArray(answer));
}

// For a player whose last zone is gone: the newest that the service puts forward, else the very first.
int lastOrPreselected(const std::vector<ZoneEntry>& zones, int last) {
    // With last 9 and zones 3 and 5 both preselected, the later one overwrites the earlier and 5
    // comes back. With last 3 the loop returns 3 at once. An empty list gives 1.
    int candidate = 1;
    for (const ZoneEntry& zone : zones) {
        if (zone.id == last) return last;
        if (zone.state == ZoneEntry::preselected) candidate = zone.id;
    }
    return candidate;
}

// The flag goes first, so that whoever hears the note already finds the player logged in.
void announceLogin() {
    LoginSettings::setLoggedIn(true);
    post("LOGIN_GAMESTART_NOTE");
}

} // namespace

QzHttpLogin* QzHttpLogin::getInstance() {
    static auto* const instance = forever(new QzHttpLogin);
    return instance;
}

// The common path of all commands. The completion holds copies of the fields, the handler and the
// repeat, so nothing of the caller has to live until the answer comes. The code noAnswer (-1)
// matches no branch below: neither a handler nor a refusal follows from it. The code unreadable
// (10007) is positive and ends in refused.
void QzHttpLogin::send(const QzString& fields,
                       Success onSuccess,
                       std::function<void(QzHttpLogin*)> again,
                       std::optional<int> refusedAs) {
    const auto complete = [=](QzHttpLogin* self, const HttpResponse& response) {
        const QzHttpBridge::Answer answer = QzHttpBridge::getInstance()->parseRequest(response);
        using enum QzHttpBridge::Result;
        // These codes leave open whether the service has carried the command out. The name is kept
        // so that refused can recognise a registration which did succeed, though its answer never
        // arrived.
        if (answer.code == noAnswer || answer.code == unreadable || answer.code == tryAgain)
            self->unanswered = fields["username"].text();

        if (answer.code == success) {
            (self->*onSuccess)(answer.values);
        } else if (answer.code == tryAgain) {
            // parseRequest has just taken the mark away; it must cover the screen again during the
            // half second before the repeat.
            QzTopLayer::getInstance()->ShowWaiting();
            // There is one slot only: a later request for a repeat replaces the command held here.
            // reTryWithDelay empties it before it calls.
            self->repeat = {self, again};
            scheduleFree(self, &QzHttpLogin::reTryWithDelay, after(repeatSeconds));
        } else if (answer.code > 0) {
            // With refusedAs, a fresh Answer replaces the service's own, so its error text is
            // dropped along with its code.
            self->refused(fields["cmdid"].intValue(), refusedAs ? QzHttpBridge::Answer{*refusedAs} : answer);
        }
    };
    QzTopLayer::getInstance()->ShowWaiting();
    QzHttpBridge::getInstance()->sendData(fields, {this, complete});
}

// Say a registration of "ann" went unanswered and the next one is told nameTaken: the name equals
// unanswered, so the account may be the player's own, and claimAccount tries to log in to it. That
// login carries loginCmd, not registCmd, so its refusal cannot lead back here in a circle.
void QzHttpLogin::refused(int command, const QzHttpBridge::Answer& answer) {
    if (command == registCmd && answer.code == DealErrorCode::nameTaken && tried && tried->name == unanswered)
        return claimAccount(tried->name, tried->password);

    // Only a new login brings a new token. The title comes first: the switch would clear what is said.
    if (command == selectCmd &&
        (answer.code == DealErrorCode::tokenRefused || answer.code == DealErrorCode::sessionOver))
        OnlineManager::sharedManager()->onEnterLoginLayer();
    DealErrorCode::dealErrorFunc(answer.code, answer.values["errormsg"].text());
    // A refused claimAccount posts this too, since it sends loginCmd. A login through the SDK does
    // not.
    if (command == loginCmd) post("LOG_IN_ERROR");
}

void QzHttpLogin::regist(std::string name, std::string password, std::string email, bool retry) {
    // Kept until an answer opens the account. savesPassword stays at its default, true, so a new
    // account's password is remembered.
    tried = {name, password};
    // enterExistingRole prefers a token to the password; one left from an earlier login would
    // bring back the wrong account.
    sdkToken.clear();

    QzString fields;
    fields.set("cmdid", int{registCmd});
    fields.set("username", name);
    if (retry) fields.set("retry", true);
    // The same digest of the password that loginFields puts into its proof.
    fields.set("passwd", md5Hex(password));
    fields.set("email", email);
    fields.set("time", Clock::now());
    fields.set("ver", clientVersion());
    send(
        fields, &QzHttpLogin::registComplete, [=](auto* self) { self->regist(name, password, email, true); });
}

// Also the end of claimAccount, so a registration that succeeded unheard goes on just like one
// that was answered.
void QzHttpLogin::registComplete(const QzString& answer) {
    rememberTried();
    takeAccount(answer);

    LoginController* const controller = LoginController::sharedInstance();
    if (answer.has("last_zone_id")) controller->setLastedSver(answer["last_zone_id"].intValue());
    // Reading the flag clears it, so only this one panel is told to show the new account.
    controller->pushLayer(LOGINLAYERTYPE::zoneList, getIsNeedScreenShot());
    announceLogin();
}

// It may be his since an answer that was lost. If the password is not its own, the name is taken.
void QzHttpLogin::claimAccount(std::string name, std::string password, bool retry) {
    // The repeat calls claimAccount, not login: login would end in loginComplete and report the
    // real code. tried stays untouched, so that registComplete can still remember the account.
    send(
        loginFields(name, password, retry),
        &QzHttpLogin::registComplete,
        [=](auto* self) { self->claimAccount(name, password, true); },
        DealErrorCode::nameTaken);
}

void QzHttpLogin::login(std::string name, std::string password, bool retry) {
    // A repeat keeps it, because tryAccount has filled it in after the first call. A fresh plain
    // login drops it, and rememberTried then leaves the saved account alone.
    if (!retry) tried.reset();
    sdkToken.clear();
    send(loginFields(name, password, retry), &QzHttpLogin::loginComplete, [=](auto* self) {
        self->login(name, password, true);
    });
}

void QzHttpLogin::tryAccount(std::string name, std::string password, bool savesPassword) {
    // login must come first: it resets tried, and it still needs the strings that are moved away
    // afterwards.
    login(name, password);
    tried = {std::move(name), std::move(password), savesPassword};
}

// No earlier: the remembered password may be the only place where a guest's is written down.
void QzHttpLogin::rememberTried() {
    // An account whose password is not to be saved is stored with an empty one, which also
    // replaces an older password.
    if (!tried) return;
    LoginSettings::setSavesPassword(tried->savesPassword);
    LoginSettings::rememberAccount(tried->name, tried->savesPassword ? tried->password : "");
    tried.reset();
}

void QzHttpLogin::loginSDK(std::string token) {
    tried.reset();
    // Kept after the login, so that enterExistingRole can log in again without asking the channel.
    sdkToken = token;
    send(sdkLoginFields(token), &QzHttpLogin::loginComplete, [=](auto* self) { self->loginSDK(token); });
}

void QzHttpLogin::loginComplete(const QzString& answer) {
    rememberTried();
    takeAccount(answer);

    LoginController* const controller = LoginController::sharedInstance();
    // The last zone is looked up in the list that takeAccount has just stored, hence the order.
    // Without this field the earlier choice stands, unless the account has changed and takeAccount
    // has reset it.
    if (answer.has("last_zone_id"))
        controller->setLastedSver(
            lastOrPreselected(controller->getSverList(), answer["last_zone_id"].intValue()));

    // The start panel always goes in first; the list of zones comes on top of it only when no zone
    // is chosen.
    controller->pushLayer(LOGINLAYERTYPE::start);
    if (controller->getLastedSver() == LoginController::noZone)
        controller->pushLayer(LOGINLAYERTYPE::zoneList);
    announceLogin();
    SDKInterface::getInstance()->setLoginState(true);
}

// Logs in again with whatever opened the account last, token or saved password. With neither, only
// the login layer is left. The credentials are read anew on a repeat, and relistComplete, unlike
// loginComplete, pushes no panel.
void QzHttpLogin::enterExistingRole(bool retry) {
    const std::string password = LoginSettings::password();
    if (sdkToken.empty() && password.empty()) return OnlineManager::sharedManager()->onEnterLoginLayer();

    send(sdkToken.empty() ? loginFields(LoginSettings::userName(), password, retry)
                          : sdkLoginFields(sdkToken),
         &QzHttpLogin::relistComplete,
         [](auto* self) { self->enterExistingRole(true); });
}

void QzHttpLogin::relistComplete(const QzString& answer) {
    takeAccount(answer);
    const ZoneEntry* const zone = LoginController::sharedInstance()->getLastSvrInfo();
    // If the new list still shows no role in the zone, nothing further happens. selectServer takes
    // its own copy, so it does not depend on the list that the pointer leads into.
    if (zone && zone->hasRole()) selectServer(*zone);
}

void QzHttpLogin::selectServer(ZoneEntry zone, bool retry) {
    selected = zone;
    // Stays true until selectComplete finds its zone. After a refusal or a lost answer
    // isZoneGranted therefore still says no, and repeatSelection can send the same zone again.
    isSelectionOpen = true;
    UserData* const user = UserData::sharedInstance();
    user->zoneId = zone.id;
    user->zoneName = zone.name;

    const i64 time = Clock::now();
    QzString fields;
    fields.set("zone_id", zone.id);
    fields.set("cmdid", int{selectCmd});
    fields.set("user_id", user->userId);
    if (retry) fields.set("retry", true);
    // The user, the zone and the time must equal the fields sent beside them, or the proof would
    // belong to another command.
    fields.set("session", proof(Deployment::selectTemplate(), user->userId, zone.id, time));
    fields.set("time", time);
    fields.set("ver", clientVersion());
    fields.set("mytoken", user->sessionToken);
    send(fields, &QzHttpLogin::selectComplete, [=](auto* self) { self->selectServer(zone, true); });
}

void QzHttpLogin::selectComplete(const QzString&) {
    const ZoneEntry* const zone = LoginController::sharedInstance()->getLastSvrInfo();
    // The zone comes from the controller, not from the request. Without one the selection stays
    // open and no connection is made.
    if (!zone) return;

    selected = *zone;
    isSelectionOpen = false;
    LoginSettings::setLastZoneName(zone->name);
    UserData::sharedInstance()->zoneId = zone->id;
    UserData::sharedInstance()->loginRoleId = zone->roleUid;
    connectToSelected();
}

void QzHttpLogin::connectToSelected() {
    QzTopLayer::getInstance()->ShowWaiting();
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort(selected.ip, selected.port);
}

// Needs a zone from selectServer and the token of a login. The repeat carries the same nick, code
// and type, but reads the zone, the user and the token afresh.
void QzHttpLogin::createRole(std::string nick, std::string inviteCode, int roleType) {
    const i64 time = Clock::now();
    const u32 userId = UserData::sharedInstance()->userId;
    QzString fields;
    fields.set("cmdid", int{createCmd});
    fields.set("zone_id", selected.id);
    fields.set("user_id", userId);
    fields.set("role_type", roleType);
    fields.set("role_nick", nick);
    if (!inviteCode.empty()) fields.set("invite_code", inviteCode);
    fields.set("session", proof(Deployment::createTemplate(), userId, selected.id, roleType, nick, time));
    fields.set("time", time);
    fields.set("mytoken", UserData::sharedInstance()->sessionToken); // nothing else says whose role it is
    send(fields, &QzHttpLogin::createComplete, [=](auto* self) {
        self->createRole(nick, inviteCode, roleType);
    });
}

void QzHttpLogin::createComplete(const QzString& answer) {
    // Here the answer's user_id becomes userId, whereas takeAccount stores a login's user_id as
    // accountId.
    UserData::sharedInstance()->userId = answer["user_id"].uintValue();
    connectToSelected();
}

// The answer is flat, each key ending in the entry's index: zone_id_0, zone_name_0, then
// zone_id_1. With a Count of 3 but no zone_id_2, two zones come back.
std::vector<ZoneEntry> QzHttpLogin::getServerListArray(const QzString& answer) {
    std::vector<ZoneEntry> zones;
    const int count = answer["Count"].intValue();
    for (int i = 0; i < count; ++i) {
        const auto field = [&](const char* key) -> const QzString& {
            return answer[formatText("%s_%d", key, i)];
        };
        if (field("zone_id").isNothing()) break; // whatever the count promises

        ZoneEntry zone{.id = field("zone_id").intValue(),
                       .name = field("zone_name").text(),
                       .ip = field("zone_ip").text(),
                       .port = static_cast<u16>(field("zone_port").intValue()),
                       .state = field("zone_state").intValue(),
                       .roleUid = field("role_uid").intValue(),
                       .roleType = field("role_type").intValue(),
                       .roleLevel = field("role_level").intValue()};

        // The phone may know better, and numbers the states the other way round.
        if (const KoreaServerInfo* local = OcProxy::Inst()->getKServerInfoByZoneId(field("zone_id").text())) {
            // Only the name and the state can be replaced; address, port and role stay the
            // service's. A local state other than "1" or "2" keeps the state that the service
            // gave.
            zone.name = local->name;
            if (local->zoneState == "1") zone.state = ZoneEntry::busy;
            if (local->zoneState == "2") zone.state = ZoneEntry::recommended;
        }
        zones.push_back(std::move(zone));
    }
    return zones;
}

// Every request gets the channel; "wx" is added for two of the login platforms only and is
// otherwise left out.
void QzHttpLogin::setupPlatformInfo(QzString& fields) {
    fields.set("chn", OcProxy::Inst()->getChannelId());
    const int platform = ThirdPlatform::LoginPlatformId();
    if (platform == ThirdPlatform::weChatLogin || platform == ThirdPlatform::trialLogin)
        fields.set("wx", platform);
}
