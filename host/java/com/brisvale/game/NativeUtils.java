package com.brisvale.game;

/** The app services that the game calls. This desktop version logs requests instead of opening a store or dialog. */
public final class NativeUtils {
    private NativeUtils() {}

    public static boolean Java_IsNetwork() {
        return true;
    }

    public static void Java_showEvaluateDialog() {
        log("rating dialog");
    }

    public static void Java_showEvaluateGame() {
        log("store page");
    }

    public static void Java_showAdDeclare() {
        log("notice about ads");
    }

    public static boolean Java_isMaxVersion() {
        return true;
    }

    public static void Java_showUpdateVersionDialog() {
        log("update dialog");
    }

    /** Adds a line to the reports of crashes, which a desktop does not send. */
    public static void Java_reportLog(String text) {}

    // ---- Notices that the game does not need. They do nothing.

    public static native void fbAdLoadNative();

    public static native void isEnterForegroundLoadRes();

    public static native void onEnterBackground10Min();

    private static void log(String line) {
        System.err.println("app: " + line);
    }
}
