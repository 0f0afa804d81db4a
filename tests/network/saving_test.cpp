// The save file over time: when its records change, when two servers want it, when its server is killed, and
// when the clock is put back.
#include "Network/Messages/All.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/CommonUtility.h"
#include "engine/device.h"
#include "engine/files.h"
#include "localserver/Heroes.h"
#include "localserver/Rules/Cultivation.h"
#include "localserver/State.h"
#include "tests/support/DrivenGame.h"
#include "tests/support/Sandbox.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/SecondPlayer.h"

#include <fmt/format.h>
#include <sqlite3.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <thread>

using testing::AllOf, testing::Contains, testing::ElementsAre, testing::Field, testing::Gt,
    testing::HasSubstr, testing::IsEmpty, testing::Not, testing::Optional, testing::SizeIs, testing::Test;
using namespace Server;

namespace {

// The first values fill in what a saved role lacks: a role saved with 5 trees and no baskets is
// read back as 5 trees and 1 basket.
RECORD(Orchard, (u32, trees), (u32, baskets))
const RoleState<Orchard> orchardOf("orchard", {.trees = 2, .baskets = 1});

// These stand for what other builds wrote. OldOrchard has no baskets, kites and aviary are fields
// that today's role doesn't know, and WideRole stores silver in 64 bits where OldRole has 32, so
// that reading it fails.
RECORD(OldOrchard, (u32, trees))
RECORD(OldStates, (OldOrchard, orchard), (u32, aviary))
RECORD(OldRole, (u32, user_id), (u32, silver), (u32, kites), (OldStates, states))
RECORD(WideRole, (u64, silver))

// A world of one role, as it was saved before the file was a database: its rows are those of today.
template <class OtherRole> std::string fileWith(OtherRole role) {
    // The layout is the header text, then the sum, then the content. The sum is taken over the
    // content before that is encoded once more as a value of its own.
    List<PackedField> world = {{"roles", encoded(List<Bytes>{pack(role)})}};
    const Bytes content = encoded(world);
    Bytes bytes = encoded(Text<16>("localserver 1"));
    for (const Bytes& part : {encoded(calc_sum(0, content)), encoded(content)})
        bytes.insert(bytes.end(), part.begin(), part.end());
    return {bytes.begin(), bytes.end()};
}

// Runs the SQL on a connection of its own and calls meanwhile before closing it. A BEGIN without a
// COMMIT therefore still holds its locks during the callback, and the close then rolls the
// transaction back.
void talkToDatabase(
    const std::string& file, const char* sql, const std::function<void()>& meanwhile = [] {}) {
    sqlite3* database = nullptr;
    EXPECT_EQ(sqlite3_open(file.c_str(), &database), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(database, sql, nullptr, nullptr, nullptr), SQLITE_OK);
    meanwhile();
    sqlite3_close(database);
}

// Each test gets fresh settings with one save file in the writable folder. Tests change the
// settings between servers, and a later start uses what they hold by then.
class SaveFileThreads : public Test {
protected:
    SaveFileThreads() { settings.saveFile = Files::writableFolder() + "world.save"; }

    // Starts a server and drops it at once. The result is the message of the runtime_error that
    // stopped the start, or an empty string if it started, in which case the file has been opened
    // and let go again.
    std::string refusal() {
        try {
            const LocalServer server(settings);
            return "";
        } catch (const std::runtime_error& error) {
            return error.what();
        }
    }

    Server::Settings settings = testServerSettings();
    LogCapture log;
};

TEST_F(SaveFileThreads, AnOlderRoleGetsFirstValuesAndWhatIsUnknownIsKeptInACopy) {
    const std::string old = fileWith(OldRole{7, 900, 3, {{5}, 1}});
    writeFile("world.save", old);
    {
        // The block ends the server before the file and its copies are looked at and before the
        // next server opens the same file.
        LocalServer server(settings);
        const Role role = server.role(7);
        EXPECT_EQ(role.silver, 900u);
        EXPECT_EQ(role.bag_capacity, Role().bag_capacity);
        EXPECT_EQ(orchardOf(role), (Orchard{5, 1}));
        // Baskets go from the first value 1 to 2, so the second start below can tell a saved value
        // from one that was filled in again.
        server.edit(7, [](Role& kept) { ++orchardOf(kept).baskets; });
    }
    // Both unknown fields are named in a single message, with their path inside the role.
    EXPECT_EQ(log.count("roles.kites, roles.states.aviary"), 1);
    // The first copy is the old file byte for byte, and the second still holds the kites. The
    // start after that finds nothing unknown and makes no third copy.
    EXPECT_EQ(Files::readPath(settings.saveFile + ".copy-1"), old);
    EXPECT_THAT(Files::readPath(settings.saveFile + ".copy-2"), Optional(HasSubstr("kites")));

    EXPECT_EQ(orchardOf(LocalServer(settings).role(7)), (Orchard{5, 2}));
    EXPECT_FALSE(Files::readPath(settings.saveFile + ".copy-3"));
}

TEST_F(SaveFileThreads, AFieldThatCannotBeReadIsNamedAndTheFileStays) {
    writeFile("world.save", fileWith(WideRole{900}));
    // The second attempt must fail with the same message, which shows that the first one neither
    // replaced the file nor moved it away.
    for (int attempt = 0; attempt < 2; ++attempt) EXPECT_THAT(refusal(), HasSubstr("'roles.silver'"));
}

TEST_F(SaveFileThreads, OneServerHasItAtATimeWhateverItsName) {
    const std::string file = settings.saveFile, link = file + "-too";
    // The link is made before its target exists; the first server then creates the file under its
    // real name.
    std::filesystem::create_symlink(file, link);
    {
        const LocalServer first(settings);
        for (const std::string& name : {file, link}) {
            settings.saveFile = name;
            EXPECT_THAT(refusal(), HasSubstr("another server"));
        }
    }
    // The settings still hold the link's name from the last pass of the loop, so this start goes
    // through the link, which must remain a link afterwards.
    EXPECT_EQ(refusal(), "");
    EXPECT_TRUE(std::filesystem::is_symlink(link));
}

TEST_F(SaveFileThreads, ACopyIsTheWorldOfItsMomentWhateverWasInItsPlace) {
    const std::string file = settings.saveFile, copy = file + "-older";
    Credentials me;
    // The credentials are captured by reference and must be filled by addPlayer before the first
    // call.
    const auto addGold = [&](LocalServer& server) {
        SecondPlayer(server, me).ask(Cmd::cheatItem, {ItemId::gold, 1});
    };
    u32 gold = 0;
    {
        LocalServer server(settings);
        me = server.addPlayer("Mei");
        addGold(server);
        gold = server.role(me.userId).gold;
        // Copied while the server runs: gold that has been confirmed must already be in the file.
        // The three deeds that follow belong to the later world alone.
        std::filesystem::copy_file(file, copy);
        for (int deed = 0; deed < 3; ++deed) addGold(server);
    }
    // What a server leaves that is killed while it writes.
    const std::string journal = file + "-journal";
    // With a cache of one page the large blobs spill into the file before any commit, so SQLite
    // has to write a journal that can undo them. The callback copies it while the transaction is
    // open, since the rollback on closing would remove it.
    talkToDatabase(
        file,
        "PRAGMA cache_size = 1; BEGIN; PRAGMA user_version = 2; UPDATE roles SET packed = zeroblob(99999); "
        "UPDATE accounts SET packed = zeroblob(99999)",
        [&] { std::filesystem::copy_file(journal, copy + "-journal"); });
    std::filesystem::rename(copy, file);
    // SQLite looks for a journal under exactly this name. This one holds pages of the later world,
    // and playing it back into the older copy would mix the two; the role must have the gold of
    // the moment of copying.
    std::filesystem::rename(copy + "-journal", journal);
    EXPECT_EQ(LocalServer(settings).role(me.userId).gold, gold);
}

TEST_F(SaveFileThreads, AnotherProgramsDatabaseIsLeftAlone) {
    talkToDatabase(settings.saveFile, "CREATE TABLE accounts (id INTEGER PRIMARY KEY, owner TEXT)");
    // The whole file is compared, so even a refused start may not change a byte of it.
    const auto before = Files::readPath(settings.saveFile);
    EXPECT_THAT(refusal(), HasSubstr("another program"));
    EXPECT_EQ(Files::readPath(settings.saveFile), before);
}

TEST_F(SaveFileThreads, WhatCannotBeSavedIsNotConfirmed) {
    LocalServer server(settings);
    SecondPlayer mei(server, "Mei");
    // Writing past the size limit raises SIGXFSZ, which would end the process. When it is ignored,
    // the write fails with an error that the server can handle.
    std::signal(SIGXFSZ, SIG_IGN);
    const rlimit full = {0, RLIM_INFINITY};
    ASSERT_EQ(setrlimit(RLIMIT_FSIZE, &full), 0);

    mei.send(Cmd::cheatItem, encoded(cli_user_cheat_item_in{ItemId::gold, 1}));
    EXPECT_ANY_THROW(mei.receive(Cmd::cheatItem));

    // A new name is needed because the running server still holds the first file, and the refusal
    // would be about that instead.
    settings.saveFile += "-too";
    EXPECT_THAT(refusal(), AllOf(HasSubstr("cannot be written"), Not(HasSubstr("move it away"))));
}

TEST_F(SaveFileThreads, WhoeverReadsTheFileMeanwhileIsWaitedFor) {
    LocalServer server(settings);
    SecondPlayer mei(server, "Mei");
    // The SELECT has finished, but the open transaction keeps its read lock, so a writer can't
    // commit until the connection closes. The deed is sent without waiting for its answer, as the
    // answer can't come before the callback returns.
    talkToDatabase(settings.saveFile, "BEGIN; SELECT * FROM roles", [&] {
        mei.send(Cmd::cheatItem, encoded(cli_user_cheat_item_in{ItemId::gold, 1}));
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    });
    EXPECT_NO_THROW(mei.receive(Cmd::cheatItem));
}

TEST_F(SaveFileThreads, AKilledServerHasEveryDeedThatItConfirmed) {
    // This server is gone at the end of the statement, which frees the file for the separate
    // process.
    const Credentials me = LocalServer(settings).addPlayer("Mei");
    std::vector<u32> gold;
    for (int life = 0; life < 3; ++life) {
        Process program("localserver", {"--http", "0", "--game", "0", "--save", settings.saveFile});
        SecondPlayer mei(program.readJson()["game"].asUInt());
        ASSERT_EQ(mei.logIn(me), 0u);
        gold.push_back(mei.next(Cmd::login).gold);
        mei.ask(Cmd::cheatItem, {ItemId::gold, 1});
        // SIGKILL leaves the process no chance to save on its way out, so whatever was confirmed
        // must be in the file already. Each login shows the gold of the life before: g, g + 1, g +
        // 2.
        program.sendSignal(SIGKILL);
        program.finish();
    }
    EXPECT_THAT(gold, ElementsAre(gold[0], gold[0] + 1, gold[0] + 2));
}

// Waits are begun, the clock goes back three hours, and twenty minutes later they must be over as
// if it had not. It is done once under a running server and once between two servers.
TEST_F(SaveFileThreads, NobodyWaitsLongerWhenTheClockIsPutBack) {
    constexpr i64 threeHours = 3 * 60 * 60;
    std::optional<LocalServer> server(settings);
    const Credentials me = server->addPlayer("Mei");
    server->edit(me.userId, makeVeteran);
    for (const bool restarts : {false, true}) {
        SCOPED_TRACE(restarts);
        {
            SecondPlayer mei(*server, me);
            mei.ask(Cmd::chooseHorse);
            mei.ask(Cmd::startEscort);
            mei.ask(Cmd::checkBoss, {BossKind::world});
            mei.ask(Cmd::startRaid, {101, 2});
        }
        server->edit([&](World& world) {
            Role& role = world.roles.edit(me.userId);
            role.energy = 50;
            // The lock lasts 600 seconds, so twenty minutes outlast it. Held against the bare
            // clock, it would still have 10800 + 600 - 1200 = 10200 seconds to run.
            nerveRestOf(role) = {.until = world.now() + 600, .locked = true};
        });
        if (restarts) {
            // The old server must be gone before the clock changes, so that the new one finds the
            // difference at its start.
            server.reset();
            *settings.time -= threeHours;
            server.emplace(settings);
        } else {
            server->advanceTime(-threeHours);
        }

        SecondPlayer mei(*server, me);
        server->advanceTime(20 * 60);
        EXPECT_EQ(mei.ask(Cmd::recoverEnergy).energy, 55u);
        EXPECT_THAT(mei.ask(Cmd::getRaidRounds).fights, SizeIs(2));
        EXPECT_FALSE(mei.ask(Cmd::getCooldown, {1001}).cd_locked);
        EXPECT_EQ(mei.ask(Cmd::getBoss, {BossKind::world}).seconds, 0);
        EXPECT_THAT(mei.ask(Cmd::claimEscortGift).gains, Not(IsEmpty()));
    }
}

TEST_F(SaveFileThreads, TimePassesWithoutTheServerWhateverTheClockShows) {
    constexpr double hour = 60 * 60;
    const i64 start = *settings.time;
    std::vector<long> hours;
    // Ahead by mistake, and put right; then behind, and put right but for some seconds.
    for (const double shown : {0., 9., 1., 3., 12., 2., 11.995, 13.}) {
        settings.time = start + i64(shown * hour);
        LocalServer server(settings);
        server.addPlayer(fmt::format("Guest{}", hours.size()));
        server.edit([&](World& world) { hours.push_back(std::lround((world.now() - start) / hour)); });
    }
    // At 1 the clock is behind the world, which stays at 9; the two hours to 3 then count, giving
    // 11. At 12 the clock has passed the world and is followed, rather than adding nine hours
    // more. At 2 the world stays at 12, and 11.995, 18 seconds short of it, counts as put right
    // instead of adding almost ten hours.
    EXPECT_THAT(hours, ElementsAre(0, 9, 9, 11, 12, 12, 12, 13));
}

TEST_F(SaveFileThreads, TheResidentsComeOnceAndAreMetLikePlayers) {
    settings.residents = true;
    const Credentials me = LocalServer(settings).addPlayer("Mei");
    LocalServer server(settings);
    server.edit([](World& world) {
        // Thirty-six residents and Mei: the second start added nobody. A failed ASSERT here leaves
        // the lambda, not the test.
        ASSERT_THAT(world.roles, SizeIs(37));
        // The residents come first in the order of roles, from weakest to strongest, so index 35
        // is the last of them and Mei follows.
        const Role &weakest = *world.roles.begin(), &strongest = *std::next(world.roles.begin(), 35);
        EXPECT_EQ(weakest.level(), 3u);
        EXPECT_EQ(strongest.level(), 80u);
        EXPECT_GT(strongest.fightPoints(), 10 * weakest.fightPoints());
    });

    SecondPlayer mei(server, me);
    const List<user_pos_info_t> street = mei.ask(Cmd::townAction, {.action = 3, .community = 1}).players;
    ASSERT_THAT(street, SizeIs(Gt(5u)));
    EXPECT_THAT(street, Contains(Field(&user_pos_info_t::sword_star, Gt(0))));

    const u32 neighbour = street.back().user_id;
    EXPECT_THAT(mei.ask(Cmd::getOtherUser, {.user_id = neighbour}).equipment, SizeIs(8));
    // Being met like a player doesn't make a role open to logins: 0 would mean success, and this
    // must give something else.
    EXPECT_NE(SecondPlayer(server.gamePort()).logIn({0, "", 0, neighbour}), 0u);
}

TEST_F(SaveFileThreads, ItsServerMayComeBackInAnotherLanguage) {
    settings.residents = true;
    const Credentials me = LocalServer(settings).addPlayer("Mei");

    // The world was saved before the language changed. Language and search path are set before the
    // server is built, and its start must bring the stored names over without adding residents, so
    // the count stays 37.
    Device::setLanguage(Device::Language::chinese);
    CommonUtility::setSearchpath();
    LocalServer server(settings);
    server.edit([](World& world) {
        ASSERT_THAT(world.roles, SizeIs(37));
        EXPECT_EQ(world.zones.front().name, "五钟山");
        const Role& leader = *findBy(world.roles, &Role::nickname, "醉刘伶");
        EXPECT_EQ(leader.guild_name, "闲竹居");
        EXPECT_EQ(world.findGuild(leader.guild_id)->bulletin, "沽酒去了，片刻便回。");
    });
    EXPECT_EQ(SecondPlayer(server, me).ask(Cmd::getGiftBoxes, {}).boxes.front().title, "师门所赠");
}

} // namespace
