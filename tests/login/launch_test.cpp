// From the first frame to the town and out again: the launch, the scenes, the background, the settings.

#include "AudioResource.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LogoLayer.h"
#include "Network/Messages/Session.h"
#include "ResourcesManager/GameData.h"
#include "TimerManager.h"
#include "Tutorial/OperateTutorial.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Utility/ConfigTXT.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/fonts.h"
#include "engine/pictures.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "platform/DesktopHost.h"
#include "platform/OcProxy.h"
#include "platform/PluginChannel.h"
#include "platform/SDKInterface.h"
#include "tests/support/FakeKit.h"
#include "tests/support/Sandbox.h"
#include "tests/support/launched/LaunchedGame.h"

#include <filesystem>

using LocalLanguage::getLocalString;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

ConnectStatus connection() { return CMDProcessor::sharedInstance()->getConnectStatus(); }

struct Launch : LaunchedGame {
    void SetUp() override {}
};

TEST_F(Launch, ReachesTheLoginInTwoFramesAndLoadsOnlyOnce) {
    const LogCapture log;
    launch({1280, 720});

    EXPECT_EQ(game.getSceneType(), SceneType::login);
    EXPECT_NEAR(Global::_screen_width, 1137.78, 0.01);
    EXPECT_EQ(OcProxy::Inst()->getAppName(), "Sword and Cloud");
    EXPECT_EQ(QzTopLayer::getInstance()->getParent(), Director::runningScene());

    game.enterLoginLayer(true);
    player.step(1);
    EXPECT_EQ(log.count("before GameManager::init"), 1);
    EXPECT_EQ(log.count("GameManager::init: 0.0"), 0) << "the memory in use is known";
    EXPECT_TRUE(game.isMemorySizeEnough());
    EXPECT_EQ(log.count(Device::description()), 0) << "it logs a device in";
}

TEST_F(Launch, StopsAtADamagedTableUnlessItCameByDownload) {
    namespace fs = std::filesystem;
    const std::string table = GameData::tableFiles().front();
    const fs::path shipped = Files::writableFolder() + "shipped";
    fs::create_directory(shipped);
    for (const fs::directory_entry& entry : fs::directory_iterator(Files::resourceFolder())) {
        const fs::path name = shipped / entry.path().filename();
        if (name.filename() == "config_dat") fs::copy(entry.path(), name);
        else fs::create_symlink(entry.path(), name);
    }
    Files::setResourceFolder(shipped);
    writeFile("res/" + table, "<damaged");
    ASSERT_TRUE(game.init());

    writeFile("shipped/" + table, "<damaged");
    launch();
    player.step(5);

    EXPECT_EQ(game.getSceneType(), SceneType::logo);
    EXPECT_TRUE(player.sees(getLocalString("launch_data_damaged")));
    player.tap(getLocalString("launch_quit"));
    EXPECT_TRUE(Director::hasEnded());
}

// What became of the files that a resource update has fetched.
struct DamagedDownloads : LaunchedGame, testing::WithParamInterface<std::string> {
    void SetUp() override {}

    static std::string damaged(std::string bytes) {
        if (GetParam() == "Cut") bytes.resize(bytes.size() / 2);
        else if (GetParam() == "Emptied") bytes.clear();
        else
            for (char& byte : bytes) byte = char(Random::next());
        return bytes;
    }
};

TEST_P(DamagedDownloads, GiveWayToWhatWasShipped) {
    const std::string picture = "public/notice_bg.png";
    const std::string names[] = {"config_dat/item.dat",
                                 "config_dat/sprite_resource.dat",
                                 "config_dat/throw_resource_config.dat",
                                 LocalLanguage::getFileWithCurLang(),
                                 "CCBLoginResource/CCBLoginLayer.ccbi",
                                 "item/items.plist",
                                 "item/items.frames",
                                 "music/town.mp3",
                                 "fonts/NotoSansCJK-Regular.ttc",
                                 picture};
    const Image shipped = Image::load(picture).value();
    for (const std::string& name : names) writeFile("res/" + name, damaged(Files::read(name).value()));
    writeFile("res/game.cfg", damaged(Files::read("game.cfg").value()));

    const LogCapture log;
    launch();
    enterTown();
    EXPECT_EQ(Pictures::find(picture)->getImage().pixels, shipped.pixels);
    EXPECT_TRUE(Pictures::findInSheets("item_0.png"));
    EXPECT_EQ(Audio::currentMusic(), "music/town.mp3");
    EXPECT_GT(Fonts::draw("Li", Fonts::regular, 20).image.width, 0);
    EXPECT_EQ(getLocalString("word_ok"), "OK");
    EXPECT_EQ(ConfigTXT::getInstance()->readInt("Version_Android"), 100);
    for (const std::string& name : names)
        EXPECT_EQ(log.count("res/" + name + " is damaged and set aside"), 1) << name;
    EXPECT_THAT(Device::messageBoxes(), IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(, DamagedDownloads, testing::Values("Cut", "Emptied", "Noise"), [](auto& damage) {
    return damage.param;
});

TEST_F(Launch, TheSplashTakesSixSecondsAndEveryTouch) {
    launch();
    player.step(0.1);
    game.setSceneFactory(SceneType::logo,
                         [](bool, int) { return LogoLayer::create(LogoLayer::Splash::shown); });
    game.replaceScene(SceneType::logo);

    player.step(5.9);
    EXPECT_EQ(player.tap(Point{480, 320})->kind, "LogoLayer");
    player.step(0.3);
    EXPECT_EQ(game.getSceneType(), SceneType::login);
    EXPECT_EQ(std::ranges::count(DesktopHost::getInstance()->calls, "initSDKEnv", &JavaCall::method), 1);
}

struct Town : LaunchedGame {
    Node* hero() const { return game.getCommunityLayer()->getHero(); }

    void openSettings() {
        if (!player.find("BtnSettings")) player.tap("BtnToggle");
        player.step(0.4);
        player.tap("BtnSettings");
    }
};

TEST_F(Town, ShowsThePlayerWhoWalksToWhereOneTaps) {
    enterTown();
    EXPECT_TRUE(player.sees("Li"));
    EXPECT_TRUE(player.sees("Elder Song"));
    EXPECT_EQ(Audio::currentMusic(), "music/town.mp3");
    EXPECT_TRUE(TimerManager::getInstance()->isOnStage());

    player.tap(Point{800, 150});
    player.step(2);
    EXPECT_EQ(hero()->position, Point(800, 150));
    EXPECT_NEAR(hero()->toWorld({}).x, 480, 1) << "the view follows";

    player.tap(Point{560, 500});
    player.step(2);
    EXPECT_LE(hero()->position.y, 300) << "nobody walks in the sky";
}

TEST_F(Town, IsFoundAsItWasLeftAfterABattleAndWithAnEmptyOverlay) {
    enterTown();
    player.tap(Point{700, 100});
    player.step(2);
    QzTopLayer::getInstance()->ShowWaiting();
    QzTopLayer::getInstance()->ShowTip("Soon gone");

    game.enterBattleLayer(101);
    EXPECT_EQ(game.getCommunityLayer(), nullptr);
    EXPECT_EQ(game.showLayerWithMenuType(MenuTag::settings, ShowSubLayerType::fresh), nullptr);
    EXPECT_THAT(QzTopLayer::getInstance()->getChildren(), IsEmpty());
    player.step(1);

    game.exitBattleLayer();
    game.getCommunityLayer()->panelAfterBattle = MenuTag::settings;
    ASSERT_TRUE(player.wait("BtnLogout"));
    EXPECT_EQ(hero()->position, Point(700, 100));
}

TEST_F(Town, ALoggedOutPlayerStaysOut) {
    enterTown([](Server::Role& role) { role.energy = 0; });
    user.setEneryTime(3);

    openSettings();
    player.tap("BtnLogout");
    player.tap(getLocalString("word_ok"));
    EXPECT_EQ(game.getSceneType(), SceneType::login);
    ASSERT_TRUE(waitUnasked([] { return connection() == ConnectStatus::lost; }));

    player.step(65);
    EXPECT_EQ(game.getSceneType(), SceneType::login);
    EXPECT_EQ(connection(), ConnectStatus::lost);
    EXPECT_THAT(server.requests(), IsEmpty());
}

TEST_F(Town, AReconnectThatIsRefusedCanBeTriedAgainOrEndsAtTheTitle) {
    const struct {
        Server::Answer answer;
        std::string said;
        SceneType scene;
    } cases[] = {
        {{.result = 10024}, getLocalString("system_busy"), SceneType::town},
        {{.result = 10030}, getLocalString("user_login_repeat"), SceneType::town},
        {{.result = 10086}, getLocalString("online_number_top"), SceneType::town},
        {{.result = 10006, .text = "Back at noon."}, "Back at noon.", SceneType::town},
        {{.result = 10003}, getLocalString("login_tap_to_begin"), SceneType::login},
        {{.result = 10005}, getLocalString("session_overdate"), SceneType::login},
        {{.result = 1033}, getLocalString("invalid_token"), SceneType::login},
        {{.result = 10087}, getLocalString("account_stop"), SceneType::login},
        {{.result = 10088},
         LocalLanguage::formatLocalString("new_version_need_update", OcProxy::Inst()->getAppName()),
         SceneType::login},
        {{.result = 10106}, getLocalString("client_lower"), SceneType::login},
    };
    enterTown();
    for (auto [answer, said, scene] : cases) {
        SCOPED_TRACE(said);
        server.forgetRequests();
        answer.delay = std::chrono::milliseconds(100);
        server.script(Cmd::login, answer);
        loseConnection();
        OnlineManager::sharedManager()->getUserAttrToOnline(); // as with the next tap
        ASSERT_TRUE(player.waitUntil([&] { return connection() == ConnectStatus::connected; }));
        OnlineManager::sharedManager()->getUserAttrToOnline(); // behind the login: refused as well
        ASSERT_TRUE(player.waitUntil([&] { return bool(player.seesPartly(said)); }));
        EXPECT_EQ(game.getSceneType(), scene);

        if (scene == SceneType::login) {
            logInAgain();
            continue;
        }
        player.step(0.1);
        if (answer.result != 10030) player.tap(getLocalString("word_ok"));
        else OnlineManager::sharedManager()->getUserAttrToOnline(); // by itself, before he has answered
        ASSERT_TRUE(player.waitUntil([&] { return !server.requests(Cmd::getPackage).empty(); }));
        settle();
        EXPECT_FALSE(player.find(getLocalString("word_ok")));
    }
}

TEST_F(Town, AnExpiredSessionEndsAtTheTitleWhateverWasAsked) {
    enterTown();
    for (const u16 command : {Cmd::getAttributes.id, Cmd::keepAlive.id, Cmd::buyItem.id}) {
        server.send(command, {.result = 10005});
        ASSERT_TRUE(waitUnasked([&] { return bool(player.sees(getLocalString("session_overdate"))); }))
            << command;
        EXPECT_EQ(game.getSceneType(), SceneType::login);
        logInAgain();
    }
}

TEST_F(Town, TheNextPlayerInheritsNoLesson) {
    enterTown();
    OperateTutorial::create(0, 40701)->showInArr();

    game.doLogout();
    EXPECT_FALSE(QzTutorialLayer::getInstance()->isInTutorialMode());
}

TEST_F(Town, ItsControlsComeBackWhenATalkIsCutShort) {
    enterTown();
    game.showMovie(1, kClipState::inTown);
    ASSERT_FALSE(game.getCommunityLayer()->getBtnLayer()->visible);

    game.removeAllSubLayersAndResetHero();
    EXPECT_TRUE(game.getCommunityLayer()->getBtnLayer()->visible);
}

TEST_F(Town, AChannelWithItsOwnLogoutIsNotAskedTwice) {
    static FakeKit kit;
    PluginChannel::getInstance()->setKit(&kit);
    SDKInterface::getInstance()->init();
    enterTown();

    openSettings();
    player.tap("BtnLogout");
    EXPECT_FALSE(player.sees(getLocalString("setting_doesgobacktologin")));
    EXPECT_EQ(kit.calls.back(), "logout");

    kit.answer(UserActionListener::kLogoutSuccess);
    player.step(0.1);
    EXPECT_EQ(game.getSceneType(), SceneType::login);
    EXPECT_EQ(std::get<KitFields>(kit.lastParameter)["roleName"], "Li");
}

TEST_F(Town, TheDesktopCanPayAndKeepsItsChannel) {
    enterTown();
    EXPECT_EQ(OcProxy::Inst()->getChannelId(), ConfigTXT::getInstance()->readString("ChannelCode"));

    SDKInterface::getInstance()->pay("1", "Gold", "6", 7, "bill-7");
    player.step(0.2);
    EXPECT_EQ(server.requests(Cmd::checkBill).size(), 1u);
}

TEST_F(Town, TheSettingsNameThePlayerAndSwitchTheMusic) {
    Settings::setText("LastLogin", "Bell Lake");
    enterTown();
    openSettings();
    EXPECT_TRUE(player.sees(std::to_string(user.userId)));
    EXPECT_TRUE(player.sees("Bell Lake"));

    const auto looksMuted = [&] {
        return player.find("BtnMusic")->getChildByTag(QzButton::imageTag) != nullptr;
    };
    player.tap("BtnMusic");
    EXPECT_FALSE(Audio::isMusicPlaying());
    player.tap("BtnBackGame");
    EXPECT_THAT(game.getCommunityLayer()->getMenuNode()->getChildren(), IsEmpty());

    openSettings();
    EXPECT_TRUE(looksMuted());
    player.tap("Music"); // the word is as good as its picture
    EXPECT_FALSE(looksMuted());
    EXPECT_TRUE(Audio::isMusicPlaying());
}

TEST_F(Town, TheOpeningStoryObeysTheMusicSwitch) {
    enterTown();
    AudioResource::shareAudioResource()->setIsBgMusicOpen(false);
    Settings::setInt(user.settingsKey("start"), 0);
    ASSERT_TRUE(QzTutorialLayer::getInstance()->showStartAni());
    EXPECT_FALSE(Audio::isMusicPlaying());
}

TEST_F(Town, TheBackKeyClosesWhatIsOpenAndThenAsksWhetherToQuit) {
    enterTown();
    openSettings();
    for (const char* const open : {"BtnLogout", "BtnSettings"}) {
        ASSERT_TRUE(player.find(open));
        EXPECT_TRUE(player.back());
        player.step(0.4);
        EXPECT_FALSE(player.find(open));
        EXPECT_FALSE(player.sees(getLocalString("exit_info")));
    }
    player.back();
    ASSERT_TRUE(player.wait(getLocalString("exit_info")));
    player.tap(getLocalString("txt_exit"));
    EXPECT_TRUE(Director::hasEnded());
}

TEST_F(Town, EscapeClosesWhatIsOpenAndAsksWhetherToQuitOnlyInTheStreet) {
    enterTown();
    const std::string& question = getLocalString("exit_info");
    openSettings();
    player.tap("BtnLogout");

    for (const std::string& open :
         {getLocalString("word_cancel"), std::string("BtnLogout"), std::string("BtnSettings")}) {
        ASSERT_TRUE(player.find(open));
        player.strike(SDL_SCANCODE_ESCAPE);
        player.step(0.4);
        EXPECT_FALSE(player.find(open));
        EXPECT_FALSE(player.sees(question));
    }
    for (const auto answer : {SDL_SCANCODE_ESCAPE, SDL_SCANCODE_RETURN}) {
        player.strike(SDL_SCANCODE_ESCAPE);
        EXPECT_TRUE(player.wait(question));
        player.strike(answer);
        EXPECT_FALSE(player.sees(question));
    }
    EXPECT_FALSE(Director::hasEnded());
}

struct Background : Town {
    void beAway() {
        Director::enterBackground();
        Clock::advance(20);
        Director::enterForeground();
    }

    const Ref<Heard> heard = Heard::of({"ENTERFOREGROUND_NOTE"});
};

TEST_F(Background, SilencesTheGameAndMakesUpForTheTime) {
    beAway();
    EXPECT_THAT(heard->take(), IsEmpty()) << "nobody is logged in";

    enterTown();
    TimerManager::getInstance()->setDoubleExpTimer(100);
    Director::enterBackground();
    EXPECT_FALSE(Audio::isMusicPlaying());
    beAway();
    player.step(1);

    EXPECT_TRUE(Audio::isMusicPlaying());
    EXPECT_NEAR(TimerManager::getInstance()->getDoubleExpTimer(), 84, 1) << "five seconds behind the server";
    EXPECT_THAT(heard->take(), ElementsAre("ENTERFOREGROUND_NOTE"));

    Director::pause();
    beAway();
    EXPECT_TRUE(Director::isPaused()) << "the game's own pause lasts";
}

TEST_F(Background, AConnectionThatWasLostMeanwhileIsMadeAgain) {
    enterTown();
    Director::enterBackground();
    loseConnection();
    Director::enterForeground();

    EXPECT_TRUE(QzTopLayer::getInstance()->getChildByTag(QzTopLayer::waitingTag));
    player.step(1);
    ASSERT_EQ(server.requests(Cmd::login).size(), 1u);
    EXPECT_EQ(server.requests(Cmd::login)[0].role_id, user.userId);
    EXPECT_TRUE(player.wait("BtnToggle"));
}

} // namespace
