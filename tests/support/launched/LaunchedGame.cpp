#include "tests/support/launched/LaunchedGame.h"

#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "Tutorial/TutorialManager.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/main_thread.h"
#include "engine/settings.h"

#include <future>
#include <thread>

using namespace std::chrono_literals;

LaunchedGame::~LaunchedGame() {
    EXPECT_THAT(server.complaints(), testing::IsEmpty());
    Http::shutDown();
}

void LaunchedGame::launch(Size screen) {
    Device::setLaunchOption("server", server.url());
    NetworkManager::shareNetworkManager()->setTimings({.retry = 10ms, .giveUp = 100ms, .poll = 5ms});

    // The game loads the tables anew, and meanwhile the server's thread must not read them.
    std::promise<void> held, loaded;
    const std::jthread holder([&] {
        server.edit([&](Server::World&) {
            held.set_value();
            loaded.get_future().wait();
        });
    });
    held.get_future().wait();

    Director::launch(createApplication(), screen);
    OnlineManager::sharedManager()->logsMessages = true;
    Stage::frames(2);
    loaded.set_value();
}

void LaunchedGame::enterTown(const Prepare& prepare) {
    logIn([&](Server::Role& role) {
        role.progress.extension.tutorial_words = {~0u, ~0u, 0xFFFF0000};
        role.progress.extension.tutorial_bytes.fill(0xFF);
        if (prepare) prepare(role);
    });
    closeSignIn();
}

void LaunchedGame::closeSignIn() {
    ASSERT_TRUE(game.getCommunityLayer());
    if (Node* const signIn = game.getCommunityLayer()->getMenuNode()->getChildByTag(MenuTag::loginStreak)) {
        signIn->removeFromParent();
        user.ex->setTodayFirstLogin(false);
    }
}

void LaunchedGame::enterTownAtLesson(int finishedTask,
                                     const std::vector<int>& steps,
                                     const Prepare& prepare) {
    enterTown([&](Server::Role& role) {
        for (int task = 1; task <= finishedTask; ++task) role.tasks_done.push_back(task);
        role.progress.last_main_task = finishedTask;
        const TaskConfig_t* const next = GameData::getTaskConf(finishedTask + 1);
        role.exp = GameData::getLVExp(next ? next->needLevel : 1) + 1;
        if (prepare) prepare(role);
    });
    for (const int step : steps) TutorialManager::getInstance()->resetOneStep(step);
}

void LaunchedGame::logIn(const Prepare& prepare) {
    me = server.addPlayer("Li");
    if (prepare) server.edit(me.userId, prepare);
    connect();
    arrive();
}

void LaunchedGame::logInAgain() {
    logInAgainToSignIn();
    closeSignIn();
}

void LaunchedGame::logInAgainToSignIn() {
    game.backToLoginLayer();
    player.step(0.5);
    connect();
    arrive();
}

void LaunchedGame::connect() {
    user.accountId = me.accountId;
    user.sessionToken = me.token;
    user.zoneId = me.zoneId;
    user.loginRoleId = user.userId = me.userId;
    if (server.role(me.userId).progress.extension.tutorial_words[0] != 0) {
        Settings::setInt(user.settingsKey("start"), 1);
        game.setIsShowLvupAward(false);
    }

    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.gamePort());
}

void LaunchedGame::arrive() {
    ASSERT_TRUE(
        player.waitUntil([&] { return game.getCommunityLayer() && game.getCommunityLayer()->getHero(); }));
    player.step(0.1);
    settle();
    server.forgetRequests();
}

void LaunchedGame::settle() {
    constexpr u16 endMark = 9999; // no command: the game only logs it
    const auto giveUp = std::chrono::steady_clock::now() + 60s;
    for (std::size_t answered = -1; answered != server.requests().size();) {
        answered = server.requests().size();
        const LogCapture lines;
        server.send(endMark, {});
        while (lines.count("unkown online cmdid " + std::to_string(endMark)) == 0 || Awaited::any()) {
            ASSERT_LT(std::chrono::steady_clock::now(), giveUp) << "the server's mark does not arrive";
            std::this_thread::sleep_for(1ms);
            Director::frame(0);
        }
    }
}

bool LaunchedGame::waitUnasked(const std::function<bool()>& condition) {
    const Awaited unasked([&] { return !condition(); });
    return player.waitUntil(condition);
}

void LaunchedGame::loseConnection() {
    const ConnectionState& connection = CMDProcessor::sharedInstance()->connection;
    const ConnectionState::Look before = connection.look();
    server.hangUp();
    connection.waitForChange(before, 10s);
    ASSERT_EQ(connection.look().status, ConnectStatus::lost);
}

void LaunchedGame::comeBack() {
    OnlineManager::sharedManager()->getUserAttrToOnline();
    ASSERT_TRUE(player.waitUntil([] { return NetworkManager::shareNetworkManager()->isOnlineConnected(); }));
    settle();
}

void LaunchedGame::loseTheLine() {
    loseConnection();
    comeBack();
}

void LaunchedGame::passMidnight() {
    const i64 night = Clock::midnight() + Clock::secondsADay + 9 * 3600 - Clock::now();
    Clock::advance(double(night));
    server.advanceTime(night);
    OnlineManager::sharedManager()->heartbeat();
    settle();
}
