package com.brisvale.engine;

import java.nio.charset.StandardCharsets;
import java.util.HashMap;
import java.util.Locale;
import java.util.Map;

/** The device services that the native library calls. This desktop version simulates a device. */
public final class EngineHelper {
    /** The settings that older app versions stored on the Java side. Empty on a desktop, unless a test fills it. */
    private static final Map<String, Object> legacySettings = new HashMap<>();

    private EngineHelper() {}

    /** Loads the native library. Its native methods can be called after this. */
    public static void load(String libraryPath) {
        System.load(libraryPath);
    }

    /**
     * Receives every line of the library's log, on any thread. The arguments are those of {@code
     * android.util.Log.println}.
     */
    public static void log(int priority, String tag, String line) {
        System.err.writeBytes(("[" + tag + "] " + line + "\n").getBytes(StandardCharsets.UTF_8));
    }

    private static synchronized <T> T legacy(String key, T fallback) {
        Object value = legacySettings.get(key);
        @SuppressWarnings("unchecked")
        T typed = value != null && value.getClass() == fallback.getClass() ? (T) value : fallback;
        return typed;
    }

    public static synchronized void putLegacySetting(String key, Object value) {
        legacySettings.put(key, value);
    }

    public static boolean getBoolForKey(String key, boolean fallback) {
        return legacy(key, fallback);
    }

    public static int getIntegerForKey(String key, int fallback) {
        return legacy(key, fallback);
    }

    public static float getFloatForKey(String key, float fallback) {
        return legacy(key, fallback);
    }

    public static double getDoubleForKey(String key, double fallback) {
        return legacy(key, fallback);
    }

    public static String getStringForKey(String key, String fallback) {
        return legacy(key, fallback);
    }

    public static synchronized void deleteValueForKey(String key) {
        legacySettings.remove(key);
    }

    public static String getPackageName() {
        return "com.brisvale.desktop";
    }

    public static int getApiLevel() {
        return 30;
    }

    public static String getCurrentLanguage() {
        return Locale.getDefault().getLanguage();
    }

    /** Returns the player's language and region, such as "zh-Hant-TW". Scenes show what they have for them. */
    public static String getCurrentLanguageFullCode() {
        return Locale.getDefault().toLanguageTag();
    }

    public static float[] GetSafeAreaPercentage() {
        return new float[] {1, 1};
    }

    public static boolean openURL(String url) {
        log("open " + url);
        return true;
    }

    public static void enableGyroScope() {
        log("gyroscope on");
    }

    public static void disableGyroScope() {
        log("gyroscope off");
    }

    public static void setGyroScopeInterval(float interval) {
        log("gyroscope every " + interval);
    }

    public static void vibrate(int first, int second) {
        log("vibrate " + first + ", " + second);
    }

    public static void vibratePredfined(String name) {
        log("vibrate " + name);
    }

    public static void playVibrationSequence(String pattern) {
        log("vibrate sequence " + pattern);
    }

    /** Opens a text field. A {@code maxLength} of 0 means no limit, and an {@code inputFlag} of 0 means a password. */
    public static void openTextEntry(String text, int maxLength, int inputMode, int inputFlag) {
        TextField.open(text, maxLength);
    }

    public static void closeTextEntry() {
        TextField.close();
    }

    /** Prints what this desktop version does in place of a device. */
    static void log(String line) {
        System.err.println("device: " + line);
    }
}
