#pragma once

class TorvexDelegate;

/// The SDK as the game sees it. Its services are not there yet: each call only says so in the log.
class TorvexSdk {
public:
    static TorvexSdk* getInstance();

    void setLogMode(bool on);
    /// Starts every service. The delegate is not owned and must outlive the SDK.
    void init(TorvexDelegate* delegate, int levelType, int userGroup);
    /// Asks the Java side for a device id unless one is stored.
    static void requestDeviceId();

    void applicationDidEnterBackground();
    void applicationWillEnterForeground();

private:
    TorvexSdk() = default;
};
