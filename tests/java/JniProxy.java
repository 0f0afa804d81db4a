package com.tarnix.battle;

import java.util.ArrayList;
import java.util.Arrays;
import java.util.List;

// A phone's Java side, as small as it can be: it notes what the game asks of it, and calls in when the test says so.
public class JniProxy {
    static native void setUserToken(String channelId, String imei, String mac, String openId, String accessToken,
                                    String extra1, String extra2, String extra3, boolean flag, int platformId);
    static native void setSdPath(String path);
    static native void setAndroidVersionCode(int code);
    static native void setServerInfo(String name, String address, String unused, String state, String zoneId, int n);
    static native long getServerTime();
    static native int getStaminaRecover();
    static native int getUserZoneId();
    static native String getWorldBossTime();
    static native void sdkInit();
    static native void initSDKEnvCbk();
    static native void commandToNative(int type, String text);
    static native void removeWaiting();
    static native void QQSharedSuccess();
    static native void shareOrinviteSuccess();
    static native void bdChangeAccount();
    static native void CoolPadLogout();
    static native void onkylogout();
    static native void onOpenShop();
    static native void onPayOK(int billId, String billNo);
    static native void qqPaySuccessCb();
    static native void gameExit();
    static native void finish();

    // What the game calls. There is no "openIntro".

    static String onGetAppName() { return "剑云录 \uD83D\uDDE1"; }
    static String onGetAppVersion() { return "1.0.0"; }
    static void exitApp(boolean flag) { note("exitApp", flag); finish(); }
    static int onNativeCommand(int command, String text) { return command + text.length(); }
    static void onWriteToClipboard(String text) { note("onWriteToClipboard", text); }
    static void onOpenBulletin(String url, float x, float y, float w, float h) { note("onOpenBulletin", url, x, y, w, h); }

    static void setUserGameInfo(int id, String name, String zone, int level, int vip, int gold, String guild) {
        note("setUserGameInfo", name, level);
    }

    static void sendPlayerInfo(int id, String name, int level, int zoneId, String zone, int vip, long time) {
        note("sendPlayerInfo", id, name, level, zoneId, zone, vip, time);
    }

    private static final List<String> notes = new ArrayList<>();

    private static void note(String method, Object... arguments) { notes.add(method + Arrays.toString(arguments)); }

    // What the test asks for: a step of the application's life, or else a native method that takes nothing.
    static String obey(String order) throws ReflectiveOperationException {
        final String[] words = order.split(" ", 2);
        switch (words[0]) {
        case "start":
            System.load(words[1]);
            setUserToken("渠道", "imei", "mac", "open", "access", "1", null, "3", true, 7);
            setSdPath("/card/");
            setAndroidVersionCode(42);
            setServerInfo("name", "address", "unused", "2", "77", 5);
            sdkInit();
            commandToNative(1, null);
            return "";
        case "paid":
            final String[] bill = words[1].split(" ");
            onPayOK(Integer.parseInt(bill[0]), bill[1]);
            return "";
        case "notes":
            final String all = String.join(" ", notes);
            notes.clear();
            return all;
        default:
            return String.valueOf(JniProxy.class.getDeclaredMethod(order).invoke(null));
        }
    }
}
