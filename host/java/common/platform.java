package common;

import com.brisvale.engine.EngineHelper;
import java.io.IOException;
import java.io.Reader;
import java.io.Writer;
import java.nio.file.Files;
import java.nio.file.Path;
import java.nio.file.StandardCopyOption;
import java.util.Arrays;
import java.util.Locale;
import java.util.Properties;
import java.util.TimeZone;
import java.util.UUID;

/**
 * What the SDK asks the app for; the C++ class TorvexPlatform documents the calls. This desktop version keeps the SDK's
 * values in a file, describes a phone, and logs a request instead of opening a store or dialog. It has no services that
 * take events, hold saved games or change the configuration.
 */
public final class platform {
    private static final Properties store = new Properties();
    private static Path storeFile;
    private static boolean isLossReported;
    private static boolean logsEvents;

    private platform() {}

    // ---- The key-value store

    /** Reads the store from a file of that folder and keeps it there. Without this call, values end with the process. */
    public static synchronized void openStore(String folder) throws IOException {
        storeFile = Path.of(folder, "platform.properties");
        store.clear();
        if (Files.exists(storeFile)) {
            try (Reader reader = Files.newBufferedReader(storeFile)) {
                store.load(reader);
            }
        }
    }

    private static synchronized void put(String key, Object value) throws IOException {
        String text = value.toString();
        if (text.equals(store.setProperty(key, text))) return;
        if (storeFile == null) {
            if (!isLossReported) log("The SDK forgets its values when the process ends: call platform.openStore first");
            isLossReported = true;
            return;
        }
        // A process that is killed here leaves the old file or the new one, never half of it.
        Path draft = Path.of(storeFile + ".new");
        try (Writer writer = Files.newBufferedWriter(draft)) {
            store.store(writer, null);
        }
        Files.move(draft, storeFile, StandardCopyOption.ATOMIC_MOVE);
    }

    private static String get(String key, Object fallback) {
        return store.getProperty(key, fallback.toString());
    }

    /** Returns the stored text, after storing {@code first} if there was none. */
    private static synchronized String keep(String key, Object first) throws IOException {
        put(key, get(key, first));
        return get(key, first);
    }

    public static void setIntForKey(String key, int value) throws IOException { put(key, value); }
    public static int getIntForKey(String key, int fallback) { return Integer.parseInt(get(key, fallback)); }
    public static void setStringForKey(String key, String value) throws IOException { put(key, value); }
    public static String getStringForKey(String key) { return get(key, ""); }
    public static void setBoolForKey(String key, boolean value) throws IOException { put(key, value); }
    public static boolean getBoolForKey(String key) { return Boolean.parseBoolean(get(key, false)); }
    public static void setLongForKey(String key, int value) throws IOException { put(key, value); }
    public static int getLongForKey(String key, int fallback) { return Integer.parseInt(get(key, fallback)); }
    public static long getLongForKey(String key) { return Long.parseLong(get(key, 0)); }

    // ---- Facts about the device and the app

    public static int getAndroidAPIVersion() { return EngineHelper.getApiLevel(); }
    public static String getAndroidVersion() { return "11"; }
    public static String getDeviceResolution() { return "1080x1920"; }
    public static String getDeviceName() { return "desktop"; }
    public static String getPackageName() { return EngineHelper.getPackageName(); }
    public static int getAppVersion() { return 1; }
    public static String getCountryCode() { return Locale.getDefault().getCountry(); }
    public static String getDeviceCountryCode() { return Locale.getDefault().getCountry(); }
    public static boolean isNetworkAvailable() { return true; }
    public static boolean isInstalledApp(String appPackage) { return appPackage.equals(getPackageName()); }
    public static String getScreenOrientation() { return "portrait"; }
    public static String getUserChannel() { return ""; }
    public static String getUserSubChannel() { return ""; }
    public static String getSubChannel() { return ""; }
    public static String getLocalSharedDeviceId() throws IOException { return keep("deviceId", UUID.randomUUID()); }
    /** Is for the app itself; the SDK gets this id from AdSourceUtils. */
    public static String getAdvertisingId() throws IOException { return keep("advertisingId", UUID.randomUUID()); }
    /** The answer comes from another thread, as on a phone. */
    public static void requestDeviceId() throws IOException {
        String id = getLocalSharedDeviceId();
        Thread answer = new Thread(() -> CallNative.nativeTorvexRequestInterstitialAdMapCallback(id));
        answer.setDaemon(true);
        answer.start();
    }
    /** In megabytes, like the next one. */
    public static int getTotalMemory() { return 4096; }
    public static int getAvailableMemory() { return 2048; }
    public static String getGoogleS2SAgent() { return ""; }
    public static String getHttpUserAgent() { return ""; }
    public static int getLocalTimeZoneHour() {
        return TimeZone.getDefault().getOffset(System.currentTimeMillis()) / 3_600_000;
    }
    /** Returns when the SDK first asked. */
    public static double getInstallTime() throws IOException {
        return Double.parseDouble(keep("installTime", System.currentTimeMillis() / 1000));
    }
    /** Returns whether another app plays music. The game's own sound does not count, or it would fall silent. */
    public static boolean is3rdAppMusicPlaying() { return false; }

    // ---- Dialogs, store pages and control of the app

    public static void showDialog(String title, String message, String[] buttons) {
        log("dialog \"" + title + "\": " + message + " [" + String.join("] [", buttons) + "]");
    }
    public static void showUpdateGameDialog(String appPackage, boolean force) { log("update dialog for " + appPackage); }
    public static void forceUpdateGame(String appPackage) { log("forced update of " + appPackage); }
    public static void showMarket(String appPackage) { log("store page of " + appPackage); }
    public static void showMarketForTorvex(String appPackage) { log("store page of " + appPackage); }
    public static void showSelfMarket() { log("store page"); }
    public static void showEvaluate() { log("rating dialog"); }
    public static void sendMail(String first, String second, String third) { log("mail"); }
    public static void showPrivacySettings() { log("privacy settings"); }
    public static boolean isPrivacySettingsButtonEnabled() { return false; }
    public static void setLoadingFinished() {}
    public static void setGameLaunchFinished() {}
    public static void setMultipleTouchEnabled(boolean enabled) {}
    public static void setCanShowAdXall() {}
    public static void setReturnUserGroup(int group) {}
    public static void setLogMode(boolean on) { logsEvents = on; }
    public static void restartApplication(int value) { log("restart"); }

    // ---- Remote configuration, in which nothing is configured

    public static String getGoogleRemoteConfigString(String key) { return ""; }
    public static boolean getGoogleRemoteConfigBool(String key) { return false; }
    public static long getGoogleRemoteConfigLong(String key) { return 0; }
    public static double getGoogleRemoteConfigDouble(String key) { return 0; }
    public static void remoteConfigFetchAndActivate() { CallNative.nativeRemoteConfigFetchComplete(); }

    // ---- Events

    public static void SendGoogleAnalyticsEventLog(String name, String parameters) { event(name, parameters); }
    public static void SetGoogleAnalyticsUserID(String id) {}
    public static void sendOnAdShowEvent(String platform, String showType, String timing, float ecpm) {
        event("OnAdShow", platform, showType, timing, ecpm);
    }
    public static void sendFacebookIAAEvent(float value) { event("FacebookIAA", value); }
    public static void EventUserDay0Mins20() { event("UserDay0Mins20"); }
    public static void EventUserDay0Mins40() { event("UserDay0Mins40"); }
    public static void EventUserDay0Mins60() { event("UserDay0Mins60"); }
    public static void EventUserDay1Mins120() { event("UserDay1Mins120"); }
    public static void EventUserEvery10Mins() { event("UserEvery10Mins"); }
    public static void EventUserDay1Login() { event("UserDay1Login"); }
    public static void EventUserAdWorthGet0005() { event("UserAdWorthGet0005"); }
    public static void EventUserAdWorthChanged(float value) { event("UserAdWorthChanged", value); }
    public static void EventUserAdWorthEventAllIn1(int kind, float value) { event("UserAdWorthAllIn1", kind, value); }
    public static void EventUserAdWorthLogCustomerEvent(String first, String second) { event(first, second); }
    public static void EventUserLogCustomerEvent(String name, String parameters) { event(name, parameters); }
    public static void logFacebookCustomEvent(String name, float value, String parameters) {
        event(name, value, parameters);
    }
    public static void sendEventUserAdWorthTest11111() { event("UserAdWorthTest11111"); }
    public static void sendEventUserAdWorthTest22222() { event("UserAdWorthTest22222"); }
    public static void sendEventUserAdWorthTest33333() { event("UserAdWorthTest33333"); }
    public static void sendEventUserAdWorthTest44444() { event("UserAdWorthTest44444"); }
    public static void sendEventUserAdWorthTest55555() { event("UserAdWorthTest55555"); }
    public static void initTiktokSDK(String appId, String ttAppId) {}
    public static void sendTiktokEvent(String name, float value) { event(name, value); }
    public static void sendAdjustAWEEvent(String token, float value) { event("AdjustPrice", value); }
    public static void logIAPEventFacebook(double price, String productId) { event("FacebookIAP", price, productId); }
    public static void logIAPEventFirebase(double price) { event("FirebaseIAP", price); }

    // ---- Saved games and the login to the game service, which all fail

    public static void showSavedGameUI() { log("saved games"); }
    public static void loadDefaultSnapshot(String name) {
        CallNative.nativeLoadSnapshotResult(false, name, "", "", 0, 0, null);
    }
    public static void saveSnapshot(String first, String second, long a, long b, long c, byte[] data) {
        CallNative.nativeSaveSnapshotResult(false, first, a, false, data, second, b, c, 0);
    }
    public static void forceSaveSnapshot(String first, String second, long a, long b, long c, byte[] data) {
        saveSnapshot(first, second, a, b, c, data);
    }
    public static void checkGameServiceLoginStatus() { CallNative.nativeGameServiceLoginStatus(false, ""); }
    public static void tryGameServiceLogin() { CallNative.nativeGameServiceLoginStatus(false, ""); }

    // ---- The settings of older versions, which a desktop never had

    public static void convertOldKVData() {}
    public static String getUserDefaultFilePath() { return ""; }
    public static boolean prepareReloadUserDefault() { return false; }
    public static void wroteToUserDefaultFileSuccess() {}
    public static void wroteToUserDefaultFileFailed() {}

    private static void event(String name, Object... values) {
        if (logsEvents) log("event " + name + " " + Arrays.toString(values));
    }

    private static void log(String line) {
        System.err.println("app: " + line);
    }
}
