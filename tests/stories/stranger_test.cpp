// A stranger's fingers, on a good line and on a bad one. Nothing may crash, open a system box, miss a picture
// or a text, or ask what the server calls broken; taps always lead back to the street, and there game and
// server know the same player. Other seeds and longer runs, which also list the panels that were not met:
//
//     STRANGER_SEED=7 STRANGER_TURNS=5000 build/bin/stories_tests --gtest_filter='Stranger*.AsAVeteran'

#include "BattleScene/BattleLayerBase.h"
#include "BattleScene/HeroSprite.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/CommunityLayer.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/LoginSettings.h"
#include "Network/CommandInfo.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/MissionRules.h"
#include "Tutorial/StartTutorialLayer.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/timers.h"
#include "localserver/Errors.h"
#include "localserver/Heroes.h"
#include "localserver/Packing.h"
#include "localserver/World.h"
#include "platform/PlatformHooks.h"
#include "tests/stories/SteppedLine.h"
#include "tests/stories/Stranger.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

#include <fmt/ranges.h>

#include <typeindex>

namespace {

std::optional<int> strangerSetting(const char* name) {
    const char* const value = std::getenv(name);
    return value ? std::optional(std::atoi(value)) : std::nullopt;
}

bool isComplaint(std::string_view logged) {
    if (logged.starts_with("<- ") || logged.starts_with("-> "))
        return false; // messages, with anybody's words
    if (logged.starts_with("online return error") || logged.ends_with("cmdid 9999")) return false;
    // clang-format off
    constexpr const char* signs[] = {
        " is missing", " is damaged", " lacks", "There is no", "there is no", "cannot ", "can not ", "Unusable",
        " error", " Error", "Assert failed", "exception", "Caught a failure", "should right", "unkown",
        "Message box", "localserver: "};
    // clang-format on
    return std::ranges::any_of(signs, [&](const char* sign) { return logged.find(sign) != logged.npos; });
}

bool isBrokenOrNotOpen(int result) {
    using enum Server::Error;
    return std::ranges::count(std::array{badData, wrongPrice, serverFault, notLoggedIn, notOpen},
                              Server::Error(result)) > 0;
}

struct StrangersFingers : LaunchedGame {
    using Fate = SteppedLine::Fate;

    void SetUp() override {
        if (seed % 4 == 0) Device::setLanguage(Device::Language::chinese);
        CommonUtility::setSearchpath(); // where the server finds its words in that language
        serverSettings.seed = seed;
        startServer();
        Random::fixSeed(seed);
        launch({seed % 3 == 0 ? 1386.f : 960.f, 640});
        line->fateOf = [this](const Server::Request& request) { return fateOf(request); };
        platformHooks().endGame = [] {}; // he may well answer that he wants to quit
    }

    void TearDown() override { unscheduleAll(line); }

    // In the place of the one before.
    void startServer() {
        serverSettings.httpPort = server.httpPort();
        serverSettings.time = serverTime = Clock::now();
        std::destroy_at(&server);
        std::construct_at(&server, serverSettings);
        server.edit([this](Server::World& world) {
            world.zones.front().host = "127.0.0.1";
            world.zones.front().port = line->port();
        });
    }

    // He finds the phone of somebody who has played before.
    void findHero(const std::function<void(Server::World&, Server::Role&)>& prepare) {
        const Server::Credentials owner = server.addPlayer("Li", 1 + seed % 3);
        server.edit([&](Server::World& world) {
            world.accounts.edit(owner.accountId).last_zone_id = owner.zoneId;
            prepare(world, world.roles.edit(owner.userId));
        });
        LoginSettings::beginOwnAccount();
        LoginSettings::rememberAccount("Li", "secret");
        LoginSettings::setLoggedIn(true);
        goHome();
    }

    // Every third leads a guild that has won its cities, which no stranger would have the patience for.
    void findVeteran() {
        server.edit([](Server::World& world) { world.makesVeterans = true; });
        findHero([this](Server::World& world, Server::Role& role) {
            if (seed % 3 != 2) return;
            world.guilds.add(role.user_id, {.id = role.user_id, .name = "Cranes", .war_progress = 100});
            role.guild_id = role.user_id;
            role.guild_name = "Cranes";
            role.guild_post = GuildPost::leader;
        });
    }

    // Whose hero has just handed in this task, and has yet to see its lessons.
    static void makeTraveller(Server::Role& role, int task) {
        role.exp = GameData::getLVExp(GameData::getTaskConf(task + 1)->needLevel) + 1;
        role.progress.last_main_task = task;
        for (int done = 1; done <= task; ++done) role.tasks_done.push_back(done);
        for (const MissionConf_t* mission = GameData::getNextMainMission(100);
             mission && std::cmp_less(mission->enterLevel, role.level());
             mission = GameData::getNextMainMission(mission->ID))
            role.missions.push_back({.mission_id = mission->ID, .stars = 3, .wins = 1});
        for (const SkillConf_t* skill : GameData::getHeroSkillVec(role.role_id))
            if (skill->taskID != 0 && std::cmp_less_equal(skill->taskID, task))
                role.setSkillLevel(skill->ID, 1);
        role.give({{ItemId::silver, 50'000}, {ItemId::gold, 500}});

        login_extension_t& kept = role.progress.extension;
        for (const auto& [id, step] : GameData::pTutorialConfig->getStepMap()) {
            if (step.task_id >= task || std::cmp_greater_equal(step.need_level, role.level())) continue;
            const int bit = step.step - 1;
            if (bit < 80) kept.tutorial_words[bit / 32] |= 1u << (bit < 64 ? bit % 32 : bit - 48);
            else kept.tutorial_bytes[(bit - 80) / 8] |= u8(1 << bit % 8);
        }
    }

    // Playing

    void roam(int usualTurns) {
        constexpr int turnsAway = 150;
        const int turns = strangerSetting("STRANGER_TURNS").value_or(usualTurns);
        for (int turn = 1; turn <= turns && !HasFailure(); ++turn) {
            makeTrouble();
            takeTurn(&Stranger::roam);
            if (turn % turnsAway == 0 || turn == turns) goHome();
        }
        if (strangerSetting("STRANGER_TURNS")) report();
    }

    void goHome() {
        constexpr int mostTurns = 400;
        endTrouble();
        stranger.forgetWayHome();
        for (int turn = 0; turn < mostTurns && !isInStreet() && !HasFailure(); ++turn)
            takeTurn(&Stranger::headHome);
        if (HasFailure()) return;
        EXPECT_TRUE(isInStreet()) << "no tap leads on from " << testing::PrintToString(player.texts());
    }

    void takeTurn(std::string (Stranger::*move)()) {
        line->delay = chance.below(4);
        std::printf("%7.1f He %s\n", Clock::elapsed(), (stranger.*move)().c_str());
        std::fflush(stdout);
        if (chance.below(8) == 0) pass(0.05); // in haste
        else waitAndSee();
        shortenFight();
        inspect();
    }

    void waitAndSee() {
        const auto isBusy = [this] {
            const CommunityLayer* const town = game.getCommunityLayer();
            const auto* const hero = dynamic_cast<const CmtHero*>(town ? town->getHero() : nullptr);
            return !line->isIdle() || QzTopLayer::getInstance()->getChildByTag(QzTopLayer::waitingTag) ||
                   (hero && hero->isOnHisWay() && !Stranger::isCovered(0));
        };
        pass(0.4);
        for (int rounds = 0; rounds < 25 && isBusy(); ++rounds) pass(0.2);
    }

    // Outside a fight, few and long frames will do.
    void pass(double seconds) {
        while (seconds > 0) {
            const double step = game.getBattleLayer() ? Director::frameInterval : std::min(seconds, 0.1);
            Director::frame(step);
            seconds -= step + 1e-6;
        }
    }

    // Such fingers would neither win nor lose in any time that a test has.
    void shortenFight() {
        const auto* const battle = game.getBattleLayer<BattleLayerBase>();
        BattleMapUnits* const world = battle && battle->getHero() ? battle->getWorld() : nullptr;
        if (!world || world->getisStop() || world->isOver() || Director::isPaused()) return;
        const int luck = chance.below(24);
        if (luck < 3) world->onWinNotice();
        if (luck != 3 || battle->getMissionId() == MissionRules::openingMission) return;
        battle->getHero()->putToDeath();
        world->checkWin(*battle->getHero());
    }

    bool isInStreet() {
        const CommunityLayer* const town = game.getCommunityLayer();
        return town && town->getBtnLayer() && town->getMenuNode()->getChildren().empty() && line->isIdle() &&
               CMDProcessor::sharedInstance()->getConnectStatus() == ConnectStatus::connected &&
               !Stranger::isCovered(0);
    }

    virtual void makeTrouble() {}
    virtual void endTrouble() {}

    virtual Fate fateOf(const Server::Request& request) {
        if (Clock::now() != serverTime)
            server.advanceTime(Clock::now() - std::exchange(serverTime, Clock::now()));
        hasAsked = true;
        const CommandInfo& command = *findCommand(request.head.cmd);
        if (request.head.cmd != Cmd::townAction)
            std::printf(
                "            -> %s %.200s\n", command.name, command.request.describe(request.body).c_str());
        return Fate::answered;
    }

    // Looking

    virtual void inspect() {
        for (const std::string& logged : log.take()) read(logged);
        for (const auto [command, result] : std::exchange(refused->refusals, {})) {
            std::printf("            %s is refused: %d\n", findCommand(command)->name, result);
            EXPECT_FALSE(isBrokenOrNotOpen(result));
        }
        for (const Node* node : player.nodes())
            if (node->isShown() && !kindsMet.contains(typeid(*node)))
                kindsMet[typeid(*node)] = Driver::kindOf(node);

        if (hasAsked && isInStreet() && !isEnergyAboutToGrow()) {
            hasAsked = false;
            expectAgreement(server);
        }
    }

    virtual void read(const std::string& logged) { EXPECT_FALSE(isComplaint(logged)) << logged; }

    // The game asks for a new point a moment after the server would give it.
    bool isEnergyAboutToGrow() const {
        return user.getEnery() < user.getMaxEnery() && user.getEneryTime() <= 2;
    }

    void report() {
        std::set<std::string> unmet;
        for (const auto& [name, kind] : panels()) unmet.insert(name);
        for (const auto& [type, name] : kindsMet) unmet.erase(name);
        fmt::print("Panels not met: {}\n", fmt::join(unmet, " "));
        if (HasFailure()) player.shot(fmt::format("{}stranger-{}.png", testing::TempDir(), seed));
    }

    const u32 seed = strangerSetting("STRANGER_SEED").value_or(1);
    Stranger stranger{seed};
    Dice chance{~seed}; // of all that he does not choose
    Server::Settings serverSettings{.residents = true};
    i64 serverTime = 0;
    const Ref<SteppedLine> line = new SteppedLine(server);

    LogCapture log;
    const Ref<Heard> refused = Heard::of({"REFUSED_NOTE"});
    std::map<std::type_index, std::string> kindsMet;
    bool hasAsked = false; // since game and server were last compared
};

TEST_F(StrangersFingers, AsANewcomer) { roam(300); }

TEST_F(StrangersFingers, InTheMiddleOfTheStory) {
    findHero([this](Server::World&, Server::Role& role) { makeTraveller(role, 1 + (seed + 18) % 40); });
    roam(200);
}

TEST_F(StrangersFingers, AsAVeteran) {
    findVeteran();
    roam(600);
}

// The same while the line is cut, the server dies, and the phone is laid aside for hours.
struct StrangersBadLine : StrangersFingers {
    void SetUp() override {
        serverSettings.saveFile = Files::writableFolder() + "localserver.save";
        serverSettings.residents = seed % 2 == 0;
        StrangersFingers::SetUp();
    }

    void makeTrouble() override {
        isTroubled = true;
        if (line->isDown && chance.below(6) != 0) return;
        line->isDown = false;

        const int trouble = chance.below(400);
        if (++troubledTurns % 130 == 0) killServer();
        else if (trouble < 3) cutLine("The line is cut");
        else if (trouble < 4) layPhoneAside();
    }

    void endTrouble() override { isTroubled = line->isDown = false; }

    void cutLine(const char* why) {
        std::printf("        %s\n", why);
        line->cut();
    }

    // It stays away for some turns.
    void killServer() {
        const auto before = packedPlayers();
        cutLine("The server is killed");
        line->isDown = true;
        startServer();
        EXPECT_TRUE(packedPlayers() == before) << "the save file has lost something";
    }

    std::vector<Server::Bytes> packedPlayers() {
        std::vector<Server::Bytes> packed;
        server.edit([&](Server::World& world) {
            for (Server::Role role : world.roles) packed.push_back(Server::pack(role));
        });
        return packed;
    }

    void layPhoneAside() {
        Director::enterBackground();
        cutLine("The phone is laid aside");
        Clock::advance(600 + chance.below(20 * 3600));
        Director::enterForeground();
    }

    // What changes something is cut more often than what only asks.
    Fate fateOf(const Server::Request& request) override {
        StrangersFingers::fateOf(request);
        expectNothingPaidTwice();
        if (request.head.cmd == Cmd::login) isOwnDoing = true;
        if (isOwnDoing && unanswered && unanswered->head.cmd == request.head.cmd &&
            unanswered->body == request.body)
            beforeRepeat = wealth();

        const std::string_view name = findCommand(request.head.cmd)->name;
        const bool onlyAsks = name.starts_with("get") || name.starts_with("count") ||
                              request.head.cmd == Cmd::keepAlive || request.head.cmd == Cmd::townAction;
        if (!isTroubled || chance.below(onlyAsks ? 150 : 5) != 0) return Fate::answered;
        const bool isServed = chance.below(2) == 0;
        std::printf("        The line is cut %s the server gets it\n", isServed ? "after" : "before");
        if (isServed && request.head.cmd != Cmd::getRaidRounds) // time earns new ones
            unanswered = request;
        return isServed ? Fate::replyLost : Fate::lostOnItsWay;
    }

    std::map<u32, u64> wealth() {
        if (user.userId == 0) return {};
        const Server::Role role = server.role(user.userId);
        std::map<u32, u64> counts = {{ItemId::silver, role.silver},
                                     {ItemId::gold, role.gold},
                                     {ItemId::prestige, role.prestige},
                                     {ItemId::heroExp, role.exp}};
        for (const package_item_t& stack : role.stacks) counts[stack.item_id] = stack.count;
        return counts;
    }

    void expectNothingPaidTwice() {
        if (const auto before = std::exchange(beforeRepeat, {})) {
            EXPECT_EQ(wealth(), *before) << "a request that the game has repeated was paid again";
        }
    }

    void read(const std::string& logged) override {
        if (u32 bill; std::sscanf(logged.c_str(), "userCheckPayBillNo:bill_id=%u", &bill) == 1)
            paidBills.insert(bill);
        if (logged != LocalLanguage::getLocalString("network_error")) StrangersFingers::read(logged);
    }

    // A victory and a payment are his, unless he has chosen to go back to the login instead of connecting.
    void inspect() override {
        StrangersFingers::inspect();
        expectNothingPaidTwice();
        if (line->isIdle()) isOwnDoing = false;

        if (const auto* battle = game.getBattleLayer<BattleLayerBase>(); battle && battle->getWorld())
            wonMission =
                battle->getWorld()->getState() == BattleMapUnits::State::won ? battle->getMissionId() : 0;
        if (game.getSceneType() == SceneType::login) wonMission = 0, paidBills.clear();
        if ((wonMission == 0 && paidBills.empty()) || !isInStreet()) return;

        const Server::Role role = server.role(user.userId);
        EXPECT_TRUE(wonMission == 0 || role.fight.mission_id != wonMission) << "a victory is lost";
        for (const Server::Bill& bill : role.bills)
            EXPECT_FALSE(paidBills.contains(bill.bill_id)) << "a payment is lost";
        wonMission = 0;
        paidBills.clear();
    }

    bool isTroubled = false;
    int troubledTurns = 0;
    std::optional<Server::Request> unanswered; // the last that was served in vain
    bool isOwnDoing = false;                   // the requests that follow a login: no tap has asked for them
    std::optional<std::map<u32, u64>> beforeRepeat;
    u32 wonMission = 0;
    std::set<u32> paidBills;
};

TEST_F(StrangersBadLine, AsANewcomer) { roam(200); }

TEST_F(StrangersBadLine, AsAVeteran) {
    findVeteran();
    roam(400);
}

} // namespace
