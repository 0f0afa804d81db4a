// The local server by itself: its services over HTTP, its checks, its scripts, its file and its program.
#include "Network/CommandInfo.h"
#include "Network/Messages/All.h"
#include "Utility/Deployment.h"
#include "Utility/DictGenerator.h"
#include "Utility/FormatText.h"
#include "Utility/Md5.h"
#include "engine/files.h"
#include "localserver/GameService.h"
#include "tests/support/DrivenGame.h"
#include "tests/support/Sandbox.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/SecondPlayer.h"

#include <fmt/format.h>

#include <csignal>
#include <filesystem>

using namespace std::chrono_literals;
using Server::Bytes;
using testing::AnyOf, testing::ElementsAre, testing::EndsWith, testing::HasSubstr, testing::Not,
    testing::SizeIs, testing::Test;

namespace {

Bytes bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

// All that a server says until it hangs up.
std::string talk(u16 port, std::string_view request) {
    CSocketUtil socket;
    EXPECT_TRUE(socket.ConnectTo("127.0.0.1", port, 10s, [] { return true; }));
    EXPECT_TRUE(socket.SendSocket(bytesOf(request), 10s));
    std::string said;
    // The loop ends when a wait brings nothing or when a read finds the connection no longer open.
    // Whatever came until then is returned either way, so a server that hangs up without a word
    // yields an empty string.
    for (u8 chunk[512]; socket.DataArrival(10s);) {
        const auto reading = socket.ReadSocket(chunk);
        if (reading.outcome != reading.open) break;
        said.append(chunk, chunk + reading.count);
    }
    return said;
}

// Gives the body of a 200 answer, which starts four characters after the beginning of the blank
// line's "\r\n\r\n". Another answer is cut to 12 characters, just enough for "HTTP/1.1 404", so
// that one comparison covers either a page or a status. An empty answer stays empty.
std::string fetch(u16 port, const std::string& target) {
    const std::string said = talk(port, "GET " + target + " HTTP/1.1\r\nHost: here\r\n\r\n");
    return said.starts_with("HTTP/1.1 200") ? said.substr(said.find("\r\n\r\n") + 4) : said.substr(0, 12);
}

// The account service as the game speaks to it.
struct Accounts {
    u16 port;

    // Adds the time and the version to the query. The 77 must be the one that the proofs below
    // hash, or they would prove a different request. Where fromJSON finds nothing to return,
    // value() throws and ends the test.
    QzString ask(const std::string& query) const {
        return DictGenerator::fromJSON(fetch(port, "/account?" + query + "&time=77&ver=100")).value();
    }
    QzString enrol(const std::string& name, const std::string& password) const {
        return ask("cmdid=200&username=" + name + "&passwd=" + md5Hex(password) + "&email=a%40b");
    }
    // The password's digest, not the password, goes into the text that is hashed with the name and
    // the time. As enrol sent that same digest, the server can build the proof again without
    // knowing the password.
    QzString logIn(const std::string& name, const std::string& password) const {
        const std::string proof = md5Hex(formatText(Deployment::loginTemplate(), name, md5Hex(password), 77));
        return ask("cmdid=201&username=" + name + "&passwd=" + proof);
    }
    // Sends one device's text with a proof made for another, or for the same one when both
    // arguments agree. Unlike the other proofs, this one is hashed twice.
    QzString logInDevice(const std::string& text, const std::string& proven) const {
        const std::string proof = md5Hex(md5Hex(formatText(Deployment::sdkTemplate(), proven, 77)));
        return ask("cmdid=205&username=" + text + "&session=" + proof);
    }
    // The zone asked for and the zone in the proof are separate, so a test can make them disagree.
    // The account is told by its token, since user_id is 0 both in the query and in the proof.
    QzString select(int zone, const std::string& token, int provenZone) const {
        const std::string proof = md5Hex(formatText(Deployment::selectTemplate(), 0, provenZone, 77));
        return ask(fmt::format("zone_id={}&cmdid=202&user_id=0&session={}&mytoken={}", zone, proof, token));
    }
    // The zone, the role type 2 and the nick stand in the query and in the hashed text alike.
    // Change one and the other must follow, or the proof no longer fits.
    QzString create(int zone, const std::string& nick, const std::string& token) const {
        const std::string proof = md5Hex(formatText(Deployment::createTemplate(), 0, zone, 2, nick, 77));
        return ask(
            fmt::format("cmdid=203&zone_id={}&user_id=0&role_type=2&role_nick={}&session={}&mytoken={}",
                        zone,
                        nick,
                        proof,
                        token));
    }
};

int resultOf(const QzString& answer) { return answer["result"].intValue(); }

// Takes the role from the first zone in the answer, the one whose fields end in _0. The order is
// account, token, zone and role, as the game's login wants them.
Server::Credentials credentialsIn(const QzString& answer) {
    return {answer["user_id"].uintValue(),
            answer["mytoken"].text(),
            answer["zone_id_0"].uintValue(),
            answer["role_uid_0"].uintValue()};
}

// The members are built in this order: the log listens before the server starts, and the accounts
// can ask for its port only once it exists. They go in reverse, so the log outlasts the server.
class ServerThreads : public Test {
protected:
    LogCapture log;
    LocalServer server{testServerSettings()};
    const Accounts accounts{server.httpPort()};
};

TEST_F(ServerThreads, TheConfigurationLeadsToTheAccountsAndTheNotice) {
    const QzString configuration =
        DictGenerator::fromJSON(fetch(accounts.port, "/index.php?c=index&m=recordinfo&ver=100&chn=a%26b"))
            .value();

    EXPECT_TRUE(configuration["success"].boolValue());
    EXPECT_EQ(configuration["time"].int64Value(), 1'780'315'200);
    EXPECT_EQ(configuration["login_url"]["url"].text(), server.url() + "/account?");
    // The %26 in the query must be decoded after the query is split at its ampersands. Decoded
    // earlier, "a&b" would fall apart and the field would hold just "a".
    EXPECT_EQ(server.httpRequests().at(0).field("chn"), "a&b");

    // The server gives whole addresses. Cutting off as many characters as its own address has
    // leaves the path that fetch needs.
    const std::string notice = configuration["inform"]["url"].text().substr(server.url().size());
    EXPECT_THAT(fetch(accounts.port, notice), HasSubstr("<LINE text="));
    EXPECT_THAT(DictGenerator::fromJSON(fetch(accounts.port, "/cfg.php?ver=100"))->elements(), SizeIs(3));
    // A path that climbs out with ".." is answered like a page that does not exist.
    EXPECT_EQ(fetch(accounts.port, "/../deployment.cfg"), "HTTP/1.1 404");
}

TEST_F(ServerThreads, AnAccountOpensOnlyToItsProofs) {
    // Zone 4 is given no address and is announced with this server's own game port. Zone 9 keeps
    // the address given here.
    server.setZones({{4, "Near"}, {9, "Far", Server::Zone::busy, "10.0.0.9", 99}});
    const QzString first = accounts.enrol("li", "plum");
    EXPECT_EQ(first["Count"].intValue(), 2);
    EXPECT_EQ(first["zone_port_0"].intValue(), server.gamePort());
    EXPECT_EQ(first["zone_ip_1"].text(), "10.0.0.9");
    EXPECT_FALSE(first.has("last_zone_id"));

    EXPECT_EQ(resultOf(accounts.enrol("li", "plum")), 1100) << "its owner can log in";
    EXPECT_EQ(resultOf(accounts.logIn("lu", "plum")), 1101);
    EXPECT_EQ(resultOf(accounts.logIn("li", "pear")), 1103);
    // The %0A is a line break inside the name, which is refused although the rest of the request
    // is in order.
    EXPECT_EQ(resultOf(accounts.ask("cmdid=200&username=a%0Ab&passwd=" + md5Hex("x"))), 1030);
    // ask still appends ver=100, so this query holds two versions. The expected refusal, the same
    // as for an old version at the game's login, depends on the first one counting.
    EXPECT_EQ(resultOf(accounts.ask("cmdid=201&ver=99")), 10088);

    const std::string token = accounts.logIn("li", "plum")["mytoken"].text();
    // The token from enrolling still works after one more login, so a second device does not shut
    // out the first.
    EXPECT_EQ(resultOf(accounts.select(4, first["mytoken"].text(), 4)), 0) << "another of his devices";
    // The token is good here, but the proof was made for zone 9 while zone 4 is asked for.
    EXPECT_EQ(resultOf(accounts.select(4, token, 9)), 1033);
    EXPECT_EQ(resultOf(accounts.select(5, token, 5)), 10083);
    EXPECT_EQ(resultOf(accounts.select(4, token, 4)), 0);
    // Zone 4 was chosen successfully just before. Without a token the role is still refused, so
    // the server must not remember a choice apart from the token that made it.
    EXPECT_EQ(resultOf(accounts.create(4, "Thief", "")), 1033) << "another's choice of a zone is no proof";
    const u32 userId = accounts.create(4, "Li", token)["user_id"].uintValue();

    const QzString again = accounts.logIn("li", "plum");
    EXPECT_EQ(again["last_zone_id"].intValue(), 4);
    EXPECT_EQ(again["role_type_0"].intValue(), 2);
    EXPECT_EQ(again["role_uid_1"].intValue(), 0);
    EXPECT_EQ(SecondPlayer(server, credentialsIn(again)).userId, userId);

    // The token from enrolling is followed by the login that gave the token above, by the one
    // behind "again", and by these two. With the fourth it stops working, while after the first it
    // was still accepted.
    for (int more = 0; more < 2; ++more) accounts.logIn("li", "plum");
    EXPECT_EQ(resultOf(accounts.select(4, first["mytoken"].text(), 4)), 1033) << "four logins ago";
}

TEST_F(ServerThreads, ADeviceKeepsItsAccountWhichNoPasswordOpens) {
    const QzString first = accounts.logInDevice("phone", "phone");
    EXPECT_EQ(accounts.logInDevice("phone", "phone")["user_id"], first["user_id"]);
    EXPECT_NE(accounts.logInDevice("tablet", "tablet")["user_id"], first["user_id"]);
    // The text names the phone but the proof was made for the tablet.
    EXPECT_EQ(resultOf(accounts.logInDevice("phone", "tablet")), 1033);

    const std::string name = first["username"].text();
    // A device's account has no password. This proof puts an empty text where the password's
    // digest belongs, which would fit if the server kept an empty digest and compared it like any
    // other.
    const std::string proof = md5Hex(formatText(Deployment::loginTemplate(), name, "", 77));
    EXPECT_EQ(resultOf(accounts.ask("cmdid=201&username=" + name + "&passwd=" + proof)), 1103);
}

TEST_F(ServerThreads, ALoginNeedsItsOwnTokenAndItsOwnRole) {
    const Server::Credentials mei = server.addPlayer("Mei"), bo = server.addAccount("bo");
    SecondPlayer caller(server.gamePort());
    // A command before any login is refused, yet the connection stays usable for the logins that
    // follow.
    EXPECT_EQ(caller.result(Cmd::getPackage), 10003u);

    // Each of these logins breaks one rule: another's token, no token, another's role, a second
    // role in the same zone, an unknown zone, an unknown role type, no name and a name in use. A
    // role of 0 asks for a new one. All go over one connection, so a refused login must not close
    // it.
    EXPECT_EQ(caller.logIn({mei.accountId, bo.token, 1, mei.userId}), 10005u);
    EXPECT_EQ(caller.logIn({mei.accountId, "", 1, mei.userId}), 10005u);
    EXPECT_EQ(caller.logIn({bo.accountId, bo.token, 1, mei.userId}), 1117u);
    EXPECT_EQ(caller.logIn({mei.accountId, mei.token, 1, 0}, "Twin", 1), 1113u);
    EXPECT_EQ(caller.logIn({bo.accountId, bo.token, 2, 0}, "Bo", 1), 10083u);
    EXPECT_EQ(caller.logIn(bo, "Bo", 4), 10082u);
    EXPECT_EQ(caller.logIn(bo, "", 1), 10081u);
    EXPECT_EQ(caller.logIn(bo, "Mei", 1), 1112u);
    // The caller's version is lowered for one login and put back, since the next one has to
    // succeed.
    --caller.version;
    EXPECT_EQ(caller.logIn(bo, "Bo", 3), 10088u);
    ++caller.version;

    ASSERT_EQ(caller.logIn(bo, "Bo", 3), 0u);
    EXPECT_EQ(caller.next(Cmd::login).skills[0], 3001001u);
    // The first question after the role is made gets two equal times, which marks him as new. The
    // second must get different ones, so the answer itself uses up the mark.
    const auto times = caller.ask(Cmd::getCreateRoleTime);
    EXPECT_EQ(times.reference_time, times.creation_time);
    EXPECT_NE(caller.ask(Cmd::getCreateRoleTime).reference_time, times.creation_time) << "he is new once";
}

TEST_F(ServerThreads, ASecondLoginKicksTheFirst) {
    const Server::Credentials mei = server.addPlayer("Mei");
    // The two are built from left to right, so the second login comes after the first and is the
    // one that stays.
    SecondPlayer earlier(server, mei), later(server, mei);
    earlier.receive(Cmd::kicked);

    // The first connection still sends a request after it was told that it is kicked. The gold
    // stays what the later login reported, so the request had no effect.
    earlier.send(Cmd::cheatItem, encoded(cli_user_cheat_item_in{2, 1}));
    EXPECT_EQ(later.ask(Cmd::getAttributes).gold, later.next(Cmd::login).gold);
    const auto times = later.ask(Cmd::getCreateRoleTime);
    EXPECT_NE(times.reference_time, times.creation_time);
}

TEST_F(ServerThreads, WhoeverBreaksTheProtocolIsCutOff) {
    const Server::Credentials mei = server.addPlayer("Mei");
    const u32 id = mei.userId;
    const Bytes body = encoded(cli_user_buy_item_in{10001, 1}), shortBody(7);
    // Passes on a head whose length is 0 together with its content. The last two cases bypass this
    // and encode the head alone, so that their false lengths of 17 and 262144 are sent as written.
    const auto frame = [](cli_proto_head_t head, const Bytes& content = {}) {
        Bytes bytes;
        appendFrame(bytes, head, content);
        return bytes;
    };
    // Everything but the rule under test is kept right, so the complaint names the intended fault.
    // For example, the request for id + 1 carries a check word computed for id + 1, which leaves
    // the foreign id as its one mistake.
    const std::pair<Bytes, const char*> cases[] = {
        {frame({0, 507, id, calc_sum(id, body) + 1}, body), "wrong check word"},
        {frame({0, 501, id, 100}), "wrong check word"},
        {frame({0, 505, id, 99}), "wrong check word"},
        {frame({0, 507, id + 1, calc_sum(id + 1, body)}, body), "another player"},
        {frame({0, 507, id, calc_sum(id, shortBody)}, shortBody), "wrong length"},
        {frame({0, 501, id, calc_sum(id, body)}, body), "wrong length"},
        {frame({0, 501, id, 0, 1}), "carries a result"},
        {frame({0, 999, id}), "unknown"},
        {encoded(cli_proto_head_t{17, 501, id}), "impossible length"},
        {encoded(cli_proto_head_t{262144, 501, id}), "impossible length"},
    };
    for (const auto& [bytes, complaint] : cases) {
        SecondPlayer rogue(server, mei);
        // ElementsAre wants exactly one complaint, so the list is cleared after the login and just
        // before the bad bytes are sent.
        server.forgetRequests();
        rogue.write(bytes);
        EXPECT_TRUE(rogue.isCutOff()) << complaint;
        EXPECT_THAT(server.complaints(), ElementsAre(HasSubstr(complaint)));
    }
    // Neither an HTTP request nor 256 bytes of noise opens a game connection. The server answers
    // with nothing at all and notes the reason.
    for (const std::string& greeting : {std::string("GET / HTTP/1.1\r\n\r\n"), std::string(256, 'x')}) {
        server.forgetRequests();
        EXPECT_EQ(talk(server.gamePort(), greeting), "");
        EXPECT_THAT(server.complaints(), ElementsAre(HasSubstr("preamble")));
    }
}

TEST_F(ServerThreads, CallersWhoSayNothingMakeWayForPlayers) {
    SecondPlayer mei(server, "Mei");
    for (const u16 port : {server.gamePort(), server.httpPort()}) {
        constexpr std::size_t most = Server::GameService::mostCallers;
        std::list<SecondPlayer> idlers;
        // While the edit runs the server admits nobody, so twice as many callers as it allows pile
        // up and are dealt with in one go.
        server.edit([&](Server::World&) { // all wait at the door together
            while (idlers.size() < 2 * most) idlers.emplace_back(port, false);
        });
        // Those who came first are the ones to go. Should the server turn away the newest instead,
        // idle callers could keep players out for good.
        for (SecondPlayer& first : idlers | std::views::take(most)) ASSERT_TRUE(first.isCutOff());
        // A player gets in while the later idlers are still connected. Each round needs a fresh
        // name, because a name in use is refused.
        EXPECT_EQ(SecondPlayer(server, port == server.gamePort() ? "Bo" : "An").result(Cmd::getPackage), 0u);
    }
    EXPECT_EQ(mei.result(Cmd::getPackage), 0u);
}

TEST_F(ServerThreads, OfTooManyPlayersTheLongestSilentMakesWay) {
    std::deque<SecondPlayer> players;
    // The scripted reply stands in for the rules, so empty credentials are enough and player n
    // gets the id 1000 + n. It must be queued before the login that uses it.
    const auto enter = [&] {
        server.reply(Cmd::login, {.user_id = u32(1000 + players.size())});
        players.emplace_back(server.gamePort()).logIn({});
    };
    while (players.size() < Server::GameService::mostPlayers) enter();
    // By speaking now, the first player stops being the longest silent one. The next to enter
    // therefore costs the second player his place, not the first.
    players[0].ask(Cmd::keepAlive);
    enter();
    EXPECT_TRUE(players[1].isCutOff());
    for (const std::size_t stays : {0u, 2u, 300u}) players[stays].ask(Cmd::keepAlive);
}

TEST_F(ServerThreads, WhoeverFloodsHoldsUpNobody) {
    SecondPlayer flooder(server, "Bo"), mei(server, "Mei");
    server.forgetRequests();
    // All the requests are sent while the server is held, so the flooder's thousand are already
    // waiting when mei's single one arrives.
    server.edit([&](Server::World&) { // meanwhile nothing is answered
        for (int i = 0; i < 1000; ++i) flooder.send(Cmd::getAttributes, {});
        mei.send(Cmd::getPackage, {});
    });
    mei.receive(Cmd::getPackage);
    const auto requests = server.requests();
    const auto hers =
        std::ranges::find(requests, Cmd::getPackage, [](const auto& one) { return one.head.cmd; });
    // Served strictly by arrival, her request would come after a thousand others. A place among
    // the first ten shows that the server takes turns between connections.
    EXPECT_LT(hers - requests.begin(), 10);

    // Ten lines pass and the eleventh is refused. Ten seconds later she may speak again.
    const auto say = [&] { return mei.result(Cmd::chat, {.channel = 1, .text = "Hello"}); };
    for (int i = 0; i < 10; ++i) EXPECT_EQ(say(), 0u);
    EXPECT_EQ(say(), 10127u);
    server.advanceTime(10);
    EXPECT_EQ(say(), 0u);

    // The same holds for feedback with larger numbers: twenty in a day, the next refused, and one
    // accepted after 24 hours.
    const auto complain = [&] { return mei.result(Cmd::addFeedback, {.text = "More hats"}); };
    for (int i = 0; i < 20; ++i) EXPECT_EQ(complain(), 0u);
    EXPECT_EQ(complain(), 1236u);
    server.advanceTime(24 * 3600);
    EXPECT_EQ(complain(), 0u);
}

TEST_F(ServerThreads, ANewcomerFindsRoomAmongAccountsThatNobodyUsesAndPagesOpenNone) {
    const Server::Credentials bo = server.addPlayer("Bo");
    { const SecondPlayer once(server, bo), again(server, bo); }
    SecondPlayer mei(server, "Mei");
    // This account has chosen a zone but has no hero yet, and must not be mistaken for an
    // abandoned one.
    const std::string token = accounts.enrol("li", "plum")["mytoken"].text();
    accounts.select(1, token, 1);
    // The first round adds 3000 accounts with heroes and the second 3000 without, so room has to
    // be made among both kinds. New enrolments must succeed after either.
    for (const bool haveHeroes : {true, false}) {
        server.edit([&](Server::World& world) {
            for (int i = 0; i < 3000; ++i) {
                const std::string name = fmt::format("{}{}", haveHeroes ? "hero" : "idle", i);
                const u32 account = world.addAccount(name).id;
                if (haveHeroes) world.addRole(1, name).account_id = account;
            }
            // 3000 heroes were added in the first round, so staying below 2100 means that older
            // ones were removed during the edit, not afterwards.
            EXPECT_THAT(world.roles, SizeIs(testing::Lt(2100u)));
        });
        EXPECT_EQ(resultOf(accounts.enrol(haveHeroes ? "an" : "fu", "plum")), 0);
        // 1101 is the answer for an unknown name, whereas a wrong password gives 1103. So the
        // oldest account is really gone and not merely closed.
        EXPECT_EQ(resultOf(accounts.logIn(haveHeroes ? "hero0" : "idle0", "")), 1101);
    }
    EXPECT_GT(log.count("'hero0' makes way"), 0);
    EXPECT_EQ(resultOf(accounts.create(1, "Li", token)), 0) << "he was choosing his hero";
    EXPECT_EQ(SecondPlayer(server, bo).result(Cmd::getPackage), 0u);
    EXPECT_EQ(mei.result(Cmd::getPackage), 0u);

    // Both headers are ones that a browser adds to requests made by a page. With either of them,
    // even a command to enrol is answered as if the path did not exist.
    for (const char* mark : {"Origin: http://page", "sec-fetch-site: cross-site"})
        EXPECT_THAT(talk(accounts.port, fmt::format("GET /account?cmdid=200 HTTP/1.1\r\n{}\r\n\r\n", mark)),
                    testing::StartsWith("HTTP/1.1 404"));
}

// Requests that are whole but mean nothing: every number zero, then every number as large as can be.
TEST_F(ServerThreads, EveryCommandIsAnsweredOrRefused) {
    SecondPlayer mei(server, "Mei");
    for (const u8 filling : {0x00, 0xFF}) {
        for (const CommandInfo& command : allCommands()) {
            Bytes body = command.request.blank();
            std::ranges::fill(body, filling);
            // A login would replace the session in use. A body that is no longer whole once it is
            // filled would get its sender cut off instead of answered, so both are skipped.
            if (command.id == Cmd::login || !command.request.isWhole(body)) continue;

            mei.send(command.id, body);
            const SecondPlayer::Received reply = mei.receive(command.id);
            EXPECT_NE(reply.head.result, 10006u) << command.name;
            // A refusal may carry any body, but a success must carry one that the command's own
            // reply format accepts.
            EXPECT_TRUE(reply.head.result != 0 || command.reply.isWhole(reply.body)) << command.name;
        }
    }
    const auto boss = mei.ask(Cmd::checkBoss, {.boss_kind = 1, .look_only = 1});
    EXPECT_FALSE(boss.ended || boss.closed); // a look finds it waiting
}

TEST_F(ServerThreads, ScriptsServeInTheirOrderAndThenTheRulesAgain) {
    SecondPlayer mei(server, "Mei");
    const u32 gold = mei.ask(Cmd::getAttributes).gold;
    // Three answers are queued for the same command: false gold, a refusal with a text, and a late
    // answer sent in pieces of 5 bytes. The last has no body of its own, so the rules fill it in
    // and the true gold returns.
    server.reply(Cmd::getAttributes, {.gold = 7});
    server.script(Cmd::getAttributes, {.result = 10024, .text = "Later"});
    server.script(Cmd::getAttributes, {.delay = 20ms, .pieceSize = 5});

    EXPECT_EQ(mei.ask(Cmd::getAttributes).gold, 7u);
    mei.send(Cmd::getAttributes, {});
    EXPECT_EQ(mei.receive(Cmd::getAttributes).body, bytesOf("Later"));
    const auto asked = std::chrono::steady_clock::now();
    EXPECT_EQ(mei.ask(Cmd::getAttributes).gold, gold);
    EXPECT_GE(std::chrono::steady_clock::now() - asked, 20ms);

    // A repeating script is not used up by the first request. The server counts both requests but
    // neither answers them nor carries them out, as the unchanged gold shows.
    server.script(Cmd::cheatItem, {.silent = true, .repeats = true});
    for (int i = 0; i < 2; ++i) mei.send(Cmd::cheatItem, encoded(cli_user_cheat_item_in{2, 5}));
    EXPECT_FALSE(mei.hasReceived(Cmd::cheatItem));
    EXPECT_THAT(server.requests(Cmd::cheatItem), SizeIs(2));
    EXPECT_EQ(mei.ask(Cmd::getAttributes).gold, gold);

    server.send(Cmd::teamBattleStarts, {.joinsNext = true});
    EXPECT_TRUE(mei.hasReceived(Cmd::teamBattleStarts));
    server.script(Cmd::getPackage, {.hangsUp = true});
    mei.send(Cmd::getPackage, {});
    EXPECT_TRUE(mei.isCutOff());

    server.refuseConnections();
    EXPECT_ANY_THROW(SecondPlayer(server.gamePort()));
    server.refuseConnections(false);
    EXPECT_NO_THROW(SecondPlayer(server, "Bo"));
}

TEST_F(ServerThreads, HttpIsScriptedByPathAndByCommand) {
    // This script is tied to command 201, so enrolling with 200 passes by it on the same path. It
    // serves one login, and the next reaches the real accounts.
    server.scriptAccount(201, {.body = R"({"result": 11900})"});
    server.script("/cfg.php", {.status = 503});
    // Two scripts for one path are used in turn, first the 503 and then the hang-up, which fetch
    // reports as an empty string.
    server.script("/cfg.php", {.hangsUp = true});
    server.script("/relation/", {.body = "friends"});

    EXPECT_EQ(resultOf(accounts.enrol("li", "plum")), 0);
    EXPECT_EQ(resultOf(accounts.logIn("li", "plum")), 11900);
    EXPECT_EQ(resultOf(accounts.logIn("li", "plum")), 0);
    EXPECT_EQ(fetch(accounts.port, "/cfg.php"), "HTTP/1.1 503");
    EXPECT_EQ(fetch(accounts.port, "/cfg.php"), "");
    // The broken escape %4 and the lower-case header name must not upset the server. It reads the
    // two bytes of the body that content-length promises.
    EXPECT_THAT(talk(accounts.port, "POST /relation/?a=%4 HTTP/1.1\r\ncontent-length: 2\r\n\r\nhi"),
                EndsWith("friends"));
    EXPECT_EQ(server.httpRequests().back().body, "hi");
}

TEST(SavingThreads, APlayerFindsHisRoleAgainAndNobodyElseHisSecrets) {
    Server::Settings settings = testServerSettings();
    settings.saveFile = Files::writableFolder() + "world.save";
    Server::Credentials mei;
    cli_user_get_package_out bag;
    {
        LocalServer server(settings);
        mei = server.addPlayer("Mei");
        Accounts{server.httpPort()}.logInDevice("my-own-phone", "my-own-phone");
        server.edit(mei.userId, [](Server::Role& role) {
            role.give({{0, 3'000'000}, {2, 500}, {40701, 2}});
        });
        SecondPlayer player(server, mei);
        player.ask(Cmd::createGuild, {"Pines"});
        player.ask(Cmd::acceptTask, {1});
        player.ask(Cmd::setGuideStep, {0, 5, 6, 7, {1, 2}});
        // The bag is read last, after everything that could change it, so it can be compared with
        // the one after the restart.
        bag = player.ask(Cmd::getPackage);
    }
    // The block above has ended and its server is gone, so the file is in its final state.
    const std::string saved = Files::readPath(settings.saveFile).value();
    // "secret" is the password that addPlayer gave, as the login further down confirms. Neither it
    // nor the token nor the device's text may stand readable in the file.
    EXPECT_THAT(saved, Not(AnyOf(HasSubstr(mei.token), HasSubstr("secret"), HasSubstr("my-own-phone"))));
    using enum std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(settings.saveFile).permissions(), owner_read | owner_write);
    {
        LocalServer server(settings);
        // The token from before the restart still opens the game, although it cannot be read in
        // the file.
        SecondPlayer player(server, mei);
        const auto progress = player.next(Cmd::loginEx);
        EXPECT_EQ(progress.tasks.at(0).state, 1);
        EXPECT_THAT(progress.extension.tutorial_words, ElementsAre(5, 6, 7));
        EXPECT_EQ(player.ask(Cmd::getPackage), bag);
        EXPECT_EQ(player.ask(Cmd::getGuild).detail.guild.name, "Pines");
        EXPECT_EQ(resultOf(Accounts{server.httpPort()}.logIn("Mei", "secret")), 0);
    }

    // Half a file, a file with one character too many in front and a file of another kind must all
    // stop the server from starting. It must also leave them byte for byte as they were, so that
    // nothing is overwritten.
    for (const std::string& damaged :
         {saved.substr(0, saved.size() / 2), "Q" + saved, std::string("No save file")}) {
        writeFile("world.save", damaged);
        EXPECT_THROW(LocalServer{settings}, std::runtime_error);
        EXPECT_EQ(Files::readPath(settings.saveFile), damaged);
    }
}

TEST(ServerProgram, NamesItsPortsAndSavesWhenItIsEnded) {
    // With port 0 the system picks a free one, so the program has to print which ports it got.
    const std::vector<std::string> options = {
        "--http", "0", "--game", "0", "--save", Files::writableFolder() + "s"};
    // The order matters: the first run enrols the account and the second logs in to it, which
    // works only if the first saved it when it was ended.
    for (const int ending : {SIGTERM, SIGINT}) {
        Process program("localserver", options);
        const Json::Value ports = program.readJson();
        const Accounts accounts{u16(ports["http"].asUInt())};
        const QzString answer =
            ending == SIGTERM ? accounts.enrol("li", "plum") : accounts.logIn("li", "plum");
        EXPECT_EQ(answer["zone_port_0"].uintValue(), ports["game"].asUInt());

        // The HTTP port is already held by the running program, so a second one must give up with
        // 1.
        EXPECT_EQ(Process("localserver", {"--http", ports["http"].asString(), "--game", "0"}).finish(), 1);
        program.sendSignal(ending);
        EXPECT_EQ(program.finish(), 0);
    }
    // 70000 is above 65535, the highest port, and is refused with its own exit code 2.
    EXPECT_EQ(Process("localserver", {"--game", "70000"}).finish(), 2);
}

} // namespace
