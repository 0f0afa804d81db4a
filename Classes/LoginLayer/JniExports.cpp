// The native methods of the Java class com.tarnix.battle.JniProxy.

#include "LoginLayer/NativeEntries.h"
#include "engine/log.h"
#include "platform/JniHost.h"

// Builds the exported name by which the Java virtual machine finds a native method: NATIVE(void,
// finish) becomes Java_com_tarnix_battle_JniProxy_finish. A name or parameter changed here must
// change in the Java class too. The jclass stands for a static Java method, and __VA_OPT__ adds
// the comma only when more parameters follow. The bodies run on whichever thread Java calls from.
#define NATIVE(Result, name, ...)                                                                            \
    extern "C" JNIEXPORT Result JNICALL Java_com_tarnix_battle_JniProxy_##name(                              \
        [[maybe_unused]] JNIEnv* env, jclass __VA_OPT__(, ) __VA_ARGS__)

// Text that fromJava() cannot deliver becomes an empty string, so the callers below cannot tell
// the two apart.
static std::string textOf(JNIEnv* env, jstring text) { return JniHost::fromJava(env, text).value_or(""); }

// The virtual machine calls this when it loads the library, before any method below can run, so
// the host is in place for them. The version returned is the one the library asks for; a machine
// that does not know it refuses to load the library.
extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* machine, void*) {
    static auto* const host = new JniHost(machine);
    OcProxy::Inst()->setHost(host);
    return JniHost::version;
}

// About the device

NATIVE(void,
       setUserToken,
       jstring channelId,
       jstring imei,
       jstring mac,
       jstring openId,
       jstring accessToken,
       jstring extra1,
       jstring extra2,
       jstring extra3,
       jboolean flag,
       jint platformId) {
    // Named initialisers must follow the order of the struct's fields. The jboolean is a byte, and
    // any value but zero counts as true.
    NativeEntries::setUserToken({.channelId = textOf(env, channelId),
                                 .imei = textOf(env, imei),
                                 .mac = textOf(env, mac),
                                 .openId = textOf(env, openId),
                                 .accessToken = textOf(env, accessToken),
                                 .extra1 = textOf(env, extra1),
                                 .extra2 = textOf(env, extra2),
                                 .extra3 = textOf(env, extra3),
                                 .flag = flag != JNI_FALSE,
                                 .platformId = platformId});
}

NATIVE(void, setSdPath, jstring path) { NativeEntries::setSdPath(textOf(env, path)); }
NATIVE(void, setAndroidVersionCode, jint code) { NativeEntries::setAndroidVersionCode(code); }

NATIVE(
    void, setServerInfo, jstring name, jstring address, jstring, jstring state, jstring zoneId, jint number) {
    // The third text from Java has no name and is dropped, but must stay in the list to keep the
    // later arguments in their places. The state arrives before the zone id and is stored after
    // it.
    NativeEntries::setServerInfo({.name = textOf(env, name),
                                  .address = textOf(env, address),
                                  .zoneId = textOf(env, zoneId),
                                  .zoneState = textOf(env, state),
                                  .number = number});
}

// For the phone's reminders

NATIVE(jlong, getServerTime) { return NativeEntries::getServerTime(); }
NATIVE(jint, getStaminaRecover) { return NativeEntries::getStaminaRecover(); }
NATIVE(jint, getUserZoneId) { return NativeEntries::getUserZoneId(); }
NATIVE(jstring, getWorldBossTime) { return JniHost::toJava(env, NativeEntries::getWorldBossTime()); }

// The channel's SDK. Three channels have a name of their own for a change of accounts.

NATIVE(void, sdkInit) { NativeEntries::sdkInit(); }
NATIVE(void, initSDKEnvCbk) { NativeEntries::initSDKEnvCbk(); }
NATIVE(void, removeWaiting) { NativeEntries::removeWaiting(); }
// Does nothing, yet has to exist: a Java call to a native method without a body here throws an
// UnsatisfiedLinkError.
NATIVE(void, QQSharedSuccess) {}
NATIVE(void, shareOrinviteSuccess) {}
NATIVE(void, CoolPadLogout) { NativeEntries::changeAccount(); }
NATIVE(void, onkylogout) { NativeEntries::changeAccount(); }

NATIVE(void, bdChangeAccount) {
    logLine("========bdChangeAccount========");
    NativeEntries::changeAccount();
}

NATIVE(void, commandToNative, jint type, jstring text) {
    // Passes on the optional itself instead of using textOf(), so that a missing text stays
    // distinct from an empty one.
    NativeEntries::commandToNative(type, JniHost::fromJava(env, text));
}

// Paying

NATIVE(void, onOpenShop) { NativeEntries::onOpenShop(); }
NATIVE(void, onPayOK, jint billId, jstring billNo) { NativeEntries::onPayOK(billId, textOf(env, billNo)); }
NATIVE(void, qqPaySuccessCb) { NativeEntries::qqPaySuccessCb(); }

// Leaving

NATIVE(void, gameExit) { NativeEntries::gameExit(); }
NATIVE(void, finish) { NativeEntries::finish(); }
