// The library in a real Java machine, with JniProxy.java as the phone's side.

#include "Global.h"
#include "LoginLayer/NativeEntries.h"
#include "Network/Messages/Payment.h"
#include "Utility/LocalLanguage.h"
#include "engine/files.h"
#include "localserver/Heroes.h"
#include "platform/JniHost.h"
#include "platform/OcProxy.h"
#include "tests/support/launched/LaunchedGame.h"

// The machine never frees what it has set up.
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }

namespace {

using LocalLanguage::getLocalString;
using testing::HasSubstr;

class JavaMachine {
public:
    JavaMachine() {
        std::string classPath = "-Djava.class.path=" + Files::programFolder() + "../java";
        char strict[] = "-Xcheck:jni", leavesNoFiles[] = "-XX:-UsePerfData", output[] = "vfprintf";
        JavaVMOption options[] = {
            {classPath.data()}, {strict}, {leavesNoFiles}, {output, reinterpret_cast<void*>(complain)}};
        JavaVMInitArgs arguments{
            .version = JniHost::version, .nOptions = std::size(options), .options = options};
        JavaVM* machine = nullptr;
        if (JNI_CreateJavaVM(&machine, reinterpret_cast<void**>(&env), &arguments) != JNI_OK ||
            !(proxy = env->FindClass(JavaHost::className)))
            throw std::runtime_error("Java does not start");
        obey = env->GetStaticMethodID(proxy, "obey", "(Ljava/lang/String;)Ljava/lang/String;");
    }

    std::string operator()(const std::string& order) {
        env->PushLocalFrame(16);
        const jobject answer = env->CallStaticObjectMethod(proxy, obey, JniHost::toJava(env, order));
        if (env->ExceptionCheck()) {
            ADD_FAILURE() << "Java has thrown at: " << order;
            env->ExceptionDescribe();
        }
        const std::string text = JniHost::fromJava(env, static_cast<jstring>(answer)).value_or("");
        env->PopLocalFrame(nullptr);
        return text;
    }

private:
    // The machine speaks only of a misuse of JNI.
    static jint complain(FILE*, const char* format, va_list arguments) {
        ADD_FAILURE() << "Java complains";
        return std::vfprintf(stderr, format, arguments);
    }

    JNIEnv* env = nullptr;
    jclass proxy = nullptr;
    jmethodID obey = nullptr;
};

struct Java : LaunchedGame {
    void SetUp() override {
        java("start " + Files::programFolder() + "../lib/libgamecore.so");
        launch();
    }

    const LogCapture log;
    JavaMachine java;
    OcProxy& proxy = *OcProxy::Inst();
};

TEST_F(Java, HostsTheGameFromLaunchToExit) {
    // What it has handed in before the launch.
    const UserToken token = proxy.getUserToken();
    EXPECT_EQ(std::tie(token.channelId, token.imei, token.mac, token.openId, token.accessToken),
              std::tuple("渠道", "imei", "mac", "open", "access"));
    EXPECT_EQ(std::tie(token.extra1, token.extra2, token.extra3, token.flag, token.platformId),
              std::tuple("1", "", "3", true, 7));
    EXPECT_EQ(Global::_android_sd_path, "/card/pramo_share.png");
    EXPECT_EQ(Global::_android_version_code, 42);
    ASSERT_TRUE(proxy.getKServerInfoByZoneId("77"));
    EXPECT_EQ(proxy.getKServerInfoByZoneId("77")->zoneState, "2");
    EXPECT_EQ(log.count("The data from java is null"), 1);
    ASSERT_TRUE(player.waitUntil([&] { return game.getSceneType() == SceneType::login; }));

    // Each kind of value arrives; a method that is missing or throws does no harm.
    EXPECT_EQ(proxy.getAppName(), "剑云录 🗡");
    EXPECT_EQ(proxy.notifyToJava(11, "🗡"), 13);
    EXPECT_EQ(proxy.notifyToJava(11), 0);
    EXPECT_EQ(log.count("onNativeCommand has thrown"), 1);
    proxy.openIntro();
    proxy.nativeWriteToClipboard("");
    proxy.nativeOpenBulletin("news", 1, 2.5, 3, 4);
    proxy.sendPlayerInfo(-1, "李🗡", 2, 3, "", 4, 4'102'444'800);
    EXPECT_EQ(java("notes"),
              "onWriteToClipboard[null] onOpenBulletin[news, 1.0, 2.5, 3.0, 4.0] "
              "sendPlayerInfo[-1, 李🗡, 2, 3, , 4, 4102444800]");

    enterTown(Server::makeVeteran);
    user.setEnery(user.getMaxEnery() - 7);
    user.setEneryTime(300);
    player.step(0.1);
    EXPECT_EQ(java("getStaminaRecover"), "25");
    EXPECT_EQ(java("getServerTime"), std::to_string(user.ex->serverTime));
    EXPECT_EQ(java("getUserZoneId"), std::to_string(user.zoneId));
    EXPECT_EQ(java("getWorldBossTime"), "");

    // A bill is worth nothing until Java says that it is paid: the desktop's till has no part in it.
    const u32 gold = user.getGold();
    java("onOpenShop");
    ASSERT_TRUE(player.wait("btnBuyGold1"));
    settle();
    player.step(0.5);
    player.tap("btnBuyGold1");
    settle();
    player.step(1.5);
    settle();
    EXPECT_EQ(java("notes"), "setUserGameInfo[Li, 70]");
    EXPECT_THAT(server.requests(Cmd::checkBill), testing::IsEmpty());
    EXPECT_EQ(user.getGold(), gold);

    const Server::Bill bill = server.role(user.userId).bills.at(0);
    java("paid " + std::to_string(bill.bill_id) + " " + bill.bill_no.c_str());
    player.step(0.1);
    settle();
    EXPECT_GT(user.getGold(), gold);

    for (const char* entry :
         {"initSDKEnvCbk", "qqPaySuccessCb", "removeWaiting", "QQSharedSuccess", "shareOrinviteSuccess"})
        java(entry);
    player.step(0.1);
    settle();
    for (const char* entry : {"bdChangeAccount", "CoolPadLogout", "onkylogout"}) java(entry);
    player.step(1.5);
    EXPECT_EQ(game.getSceneType(), SceneType::login);

    // The way out leads through Java and back.
    java("gameExit");
    ASSERT_TRUE(player.wait(getLocalString("exit_info")));
    player.tap(getLocalString("txt_exit"));
    player.step(0.1);
    EXPECT_THAT(java("notes"), HasSubstr("exitApp[false]"));
    EXPECT_TRUE(Director::hasEnded());
}

// As in an application that has no class for it.
struct BareJava : LaunchedGame {
    void SetUp() override {
        char leavesNoFiles[] = "-XX:-UsePerfData";
        JavaVMOption option{leavesNoFiles};
        JavaVMInitArgs arguments{.version = JniHost::version, .nOptions = 1, .options = &option};
        JavaVM* machine = nullptr;
        void* env = nullptr;
        ASSERT_EQ(JNI_CreateJavaVM(&machine, &env, &arguments), JNI_OK);
        JNI_OnLoad(machine, nullptr);
        launch();
    }
};

TEST_F(BareJava, HasAWayOutAndNoTill) {
    EXPECT_FALSE(OcProxy::Inst()->isOnDesktop());
    ASSERT_TRUE(player.waitUntil([&] { return game.getSceneType() == SceneType::login; }));
    NativeEntries::gameExit();
    ASSERT_TRUE(player.wait(getLocalString("exit_info")));
    player.tap(getLocalString("txt_exit"));
    EXPECT_TRUE(Director::hasEnded());
}

} // namespace
