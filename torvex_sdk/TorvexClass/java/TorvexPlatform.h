#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/java/JavaCall.h"
#include "torvex_sdk/TorvexClass/java/GameServiceResults.h"
#include "torvex_sdk/TorvexClass/java/PendingCallback.h"

/// Asks the app's Java side for what only the phone can do. Each operation calls the static method of the
/// same name in the Java class common.platform, unless it names another one, and waits for it to return. If
/// there is no such method, or it throws, the operation returns 0, false or "". Any thread may call it.
///
/// Requests that are answered later keep their callback in the only instance, one for each kind of request.
class TorvexPlatform {
public:
    static TorvexPlatform* getInstance();

    // The key-value store of the Java side, which outlives the process. A key that was never set reads as the
    // fallback, or as "", false or 0.
    static void setIntForKey(const std::string& key, int value) { call("setIntForKey", {key, value}); }
    static int getIntForKey(const std::string& key, int fallback) {
        return askInt("getIntForKey", {key, fallback});
    }
    static void setStringForKey(const std::string& key, const std::string& value) {
        call("setStringForKey", {key, value});
    }
    static std::string getStringForKey(const std::string& key) { return askString("getStringForKey", {key}); }
    static void setBoolForKey(const std::string& key, bool value) { call("setBoolForKey", {key, value}); }
    static bool getBoolForKey(const std::string& key) { return askBool("getBoolForKey", {key}); }
    /// Despite the name, these two carry 32 bits. Only the read without a fallback has 64.
    static void setLongForKey(const std::string& key, int value) { call("setLongForKey", {key, value}); }
    static int getLongForKey(const std::string& key, int fallback) {
        return askInt("getLongForKey", {key, fallback});
    }
    static int64_t getLongForKey(const std::string& key) { return askLong("getLongForKey", {key}); }

    // Facts about the device and the app.
    static int getAndroidAPIVersion() { return askInt("getAndroidAPIVersion"); }
    static std::string getAndroidVersion() { return askString("getAndroidVersion"); }
    static std::string getDeviceResolution() { return askString("getDeviceResolution"); }
    static std::string getDeviceName() { return askString("getDeviceName"); }
    static std::string getPackageName() { return askString("getPackageName"); }
    /// Returns the version code.
    static int getAppVersion() { return askInt("getAppVersion"); }
    static std::string getCountryCode() { return askString("getCountryCode"); }
    static std::string getDeviceCountryCode() { return askString("getDeviceCountryCode"); }
    static bool isNetworkAvailable() { return askBool("isNetworkAvailable"); }
    static bool isInstalledApp(const std::string& package) { return askBool("isInstalledApp", {package}); }
    static std::string getScreenOrientation() { return askString("getScreenOrientation"); }
    static std::string getUserChannel() { return askString("getUserChannel"); }
    static std::string getUserSubChannel() { return askString("getUserSubChannel"); }
    static std::string getSubChannel() { return askString("getSubChannel"); }
    /// Returns the device id that the Java side keeps, or "".
    static std::string getLocalSharedDeviceId() { return askString("getLocalSharedDeviceId"); }
    /// Asks for the device id. The answer goes to the controllers of the house ads.
    static void requestDeviceId() { call("requestDeviceId"); }
    static int getTotalMemory() { return askInt("getTotalMemory"); }
    static int getAvailableMemory() { return askInt("getAvailableMemory"); }
    /// These return the user agents that outgoing requests name.
    static std::string getGoogleS2SAgent() { return askString("getGoogleS2SAgent"); }
    static std::string getHttpUserAgent() { return askString("getHttpUserAgent"); }
    /// Returns the device's time zone in whole hours.
    static int getLocalTimeZoneHour() { return askInt("getLocalTimeZoneHour"); }
    /// Returns the second since the epoch at which the app was installed.
    static int64_t getInstallTime();
    static bool is3rdAppMusicPlaying() { return askBool("is3rdAppMusicPlaying"); }

    // Dialogs, store pages and control of the app.

    /// Shows a native dialog with up to three buttons. The callback receives the index of the pressed button
    /// on a Java thread, unless a later dialog replaces it first. It is dropped if no dialog can be shown.
    void showDialog(const std::string& title, const std::string& message,
                    const std::vector<std::string>& buttons, std::function<void(int)> callback);
    /// Offers the update on the store page of `package`.
    static void showUpdateGameDialog(const std::string& package, bool force) {
        call("showUpdateGameDialog", {package, force});
    }
    static void forceUpdateGame(const std::string& package) { call("forceUpdateGame", {package}); }
    /// These open a store page. Returning from it shows no ad. Call them on the main thread.
    static void showMarket(const std::string& package);
    static void showMarketForTorvex(const std::string& package);
    static void showSelfMarket();
    /// Asks the player to rate the game.
    static void showEvaluate() { call("showEvaluate"); }
    static void sendMail(const std::string& first, const std::string& second, const std::string& third) {
        call("sendMail", {first, second, third});
    }
    /// Calls the Java method "showPrivacySettings".
    static void showGDPRPrivacySettings() { call("showPrivacySettings"); }
    static bool isPrivacySettingsButtonEnabled() { return askBool("isPrivacySettingsButtonEnabled"); }
    static void setLoadingFinished() { call("setLoadingFinished"); }
    static void setGameLaunchFinished() { call("setGameLaunchFinished"); }
    static void setMultipleTouchEnabled(bool enabled) { call("setMultipleTouchEnabled", {enabled}); }
    static void setCanShowAdXall() { call("setCanShowAdXall"); }
    static void setReturnUserGroup(int group) { call("setReturnUserGroup", {group}); }
    static void setLogMode(bool on) { call("setLogMode", {on}); }
    static void restartApplication(int value) { call("restartApplication", {value}); }

    // Remote configuration. OrvGoogleRemoteConfig tells when a fetch has finished.
    static std::string getGoogleRemoteConfigString(const std::string& key) {
        return askString("getGoogleRemoteConfigString", {key});
    }
    static bool getGoogleRemoteConfigBool(const std::string& key) {
        return askBool("getGoogleRemoteConfigBool", {key});
    }
    static int64_t getGoogleRemoteConfigLong(const std::string& key) {
        return askLong("getGoogleRemoteConfigLong", {key});
    }
    static double getGoogleRemoteConfigDouble(const std::string& key) {
        return askDouble("getGoogleRemoteConfigDouble", {key});
    }
    static void remoteConfigFetchAndActivate() { call("remoteConfigFetchAndActivate"); }

    // Events for the analytics and advertising services that the Java side hosts.

    /// `parameters` is the text of a JSON object.
    static void SendGoogleAnalyticsEventLog(const std::string& name, const std::string& parameters) {
        call("SendGoogleAnalyticsEventLog", {name, parameters});
    }
    static void SetGoogleAnalyticsUserID(const std::string& id) { call("SetGoogleAnalyticsUserID", {id}); }
    /// Calls the Java method "sendOnAdShowEvent".
    static void sendFirebaseOnAdShowEvent(const std::string& platform, const std::string& showType,
                                          const std::string& timing, float ecpm) {
        call("sendOnAdShowEvent", {platform, showType, timing, ecpm});
    }
    static void sendFacebookIAAEvent(float value) { call("sendFacebookIAAEvent", {value}); }

    // The Java names of these begin with "Event" or "sendEvent".
    static void UserDay0Mins20() { call("EventUserDay0Mins20"); }
    static void UserDay0Mins40() { call("EventUserDay0Mins40"); }
    static void UserDay0Mins60() { call("EventUserDay0Mins60"); }
    static void UserDay1Mins120() { call("EventUserDay1Mins120"); }
    static void UserEvery10Mins() { call("EventUserEvery10Mins"); }
    static void UserDay1Login() { call("EventUserDay1Login"); }
    static void UserAdWorthGet0005() { call("EventUserAdWorthGet0005"); }
    static void UserAdWorthChanged(float value) { call("EventUserAdWorthChanged", {value}); }
    static void UserAdWorthEventAllIn1(int kind, float value) {
        call("EventUserAdWorthEventAllIn1", {kind, value});
    }
    static void UserAdWorthLogCustomerEvent(const std::string& first, const std::string& second) {
        call("EventUserAdWorthLogCustomerEvent", {first, second});
    }
    static void UserAdWorthTest11111() { call("sendEventUserAdWorthTest11111"); }
    static void UserAdWorthTest22222() { call("sendEventUserAdWorthTest22222"); }
    static void UserAdWorthTest33333() { call("sendEventUserAdWorthTest33333"); }
    static void UserAdWorthTest44444() { call("sendEventUserAdWorthTest44444"); }
    static void UserAdWorthTest55555() { call("sendEventUserAdWorthTest55555"); }

    using EventParameters = std::map<std::string, nlohmann::json>;
    /// Calls the Java method "EventUserLogCustomerEvent" with the parameters as the text of a JSON object.
    static void UserLogCustomerEvent(const std::string& name, const EventParameters& parameters);
    /// Calls "logFacebookCustomEvent" in the same way.
    static void UserLogCustomerEvent(const std::string& name, float value, const EventParameters& parameters);

    static void initTiktokSDK(const std::string& first, const std::string& second) {
        call("initTiktokSDK", {first, second});
    }
    static void sendTiktokEvent(const std::string& name, float value) {
        call("sendTiktokEvent", {name, value});
    }
    /// Calls the Java method "sendAdjustAWEEvent".
    static void sendAdjustPriceEvent(const std::string& token, float value) {
        call("sendAdjustAWEEvent", {token, value});
    }
    /// These two report a purchase.
    static void logIAPEventFacebook(double price, const std::string& productId) {
        call("logIAPEventFacebook", {price, productId});
    }
    static void logIAPEventFirebase(double price) { call("logIAPEventFirebase", {price}); }

    // Saved games and the login to the game service. The callbacks of saved games run on a Java thread, those
    // of the login on the main thread. A newer request of the same kind replaces the callback, except that a
    // saved game without one keeps the earlier.
    using SaveSnapshotCallback = PendingCallback<TorvexSDK::SaveSnapshotResult>::Callback;
    using LoadSnapshotCallback = PendingCallback<TorvexSDK::LoadSnapshotResult>::Callback;
    using LoginCallback = PendingCallback<TorvexSDK::ThirdPartyLogInResult>::Callback;

    static void showSavedGameUI() { call("showSavedGameUI"); }
    /// Calls the Java method "loadDefaultSnapshot".
    void loadSnapshot(const std::string& name, LoadSnapshotCallback callback);
    /// Calls the Java method "forceSaveSnapshot" or "saveSnapshot". `data` may hold any bytes.
    void saveSnapshot(bool force, const std::string& text1, const std::string& text2, int64_t number1,
                      const std::string& data, int64_t number2, int64_t number3,
                      SaveSnapshotCallback callback);
    void checkGameServiceLoginStatus(LoginCallback callback);
    void tryGameServiceLogin(LoginCallback callback);

    // The answers to the requests above. Each runs the pending callback once, or does nothing without one.
    void dialogCallback(int button) { _dialogCallback.deliver(button); }
    void saveSnapshotCallback(const TorvexSDK::SaveSnapshotResult& result) {
        _saveSnapshotCallback.deliver(result);
    }
    void loadSnapshotCallback(const TorvexSDK::LoadSnapshotResult& result) {
        _loadSnapshotCallback.deliver(result);
    }
    void gameServiceLoginCallback(const TorvexSDK::ThirdPartyLogInResult& result) {
        _gameServiceLoginCallback.deliver(result);
    }

    // The file of the settings that older versions of the app kept on the Java side.
    static void convertOldKVData();
    static std::string getUserDefaultFilePath() { return askString("getUserDefaultFilePath"); }
    static bool prepareReloadUserDefault() { return askBool("prepareReloadUserDefault"); }
    static void wroteToUserDefaultFileSuccess() { call("wroteToUserDefaultFileSuccess"); }
    static void wroteToUserDefaultFileFailed() { call("wroteToUserDefaultFileFailed"); }

    // What TorvexRetained offers, for callers that know only this class. Main thread only.
    static void setReturnLevelType(int levelType);
    static void setReturnIntSpareListForIndex(int index, int value);
    static void resetReturnSendDay();
    /// Sends the large report, even if it was sent today.
    static void handSendReturnRequest();

    /// Returns whether the player allows tracking. Android does not ask that, so it is always true.
    static bool isIOSUserAllowATT() { return true; }

private:
    using Arguments = std::vector<engine::java::Value>;

    TorvexPlatform() = default;

    static void call(const char* method, const Arguments& arguments = {});
    static bool askBool(const char* method, const Arguments& arguments = {});
    static int32_t askInt(const char* method, const Arguments& arguments = {});
    static int64_t askLong(const char* method, const Arguments& arguments = {});
    static double askDouble(const char* method, const Arguments& arguments = {});
    static std::string askString(const char* method, const Arguments& arguments = {});

    PendingCallback<int> _dialogCallback;
    PendingCallback<TorvexSDK::SaveSnapshotResult> _saveSnapshotCallback;
    PendingCallback<TorvexSDK::LoadSnapshotResult> _loadSnapshotCallback;
    PendingCallback<TorvexSDK::ThirdPartyLogInResult> _gameServiceLoginCallback;
};
