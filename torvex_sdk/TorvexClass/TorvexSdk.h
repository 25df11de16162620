#pragma once

class TorvexDelegate;

/// The game's entry point to the SDK. The services are not implemented yet, so each call only logs a message.
class TorvexSdk {
public:
    static TorvexSdk* getInstance();

    void setLogMode(bool on);
    /// Starts every service. The delegate is not owned and must outlive the SDK.
    void init(TorvexDelegate* delegate, int levelType, int userGroup);
    /// Asks the Java side for a device id unless one is stored.
    static void requestDeviceId();

    /// Returns whether the consent rules ask for a button that opens the privacy settings.
    bool isPrivacySettingsButtonEnabled() const;
    void showGDPRPrivacySettings();

    void applicationDidEnterBackground();
    void applicationWillEnterForeground();

private:
    TorvexSdk() = default;
};
