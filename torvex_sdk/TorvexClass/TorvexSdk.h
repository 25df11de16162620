#pragma once

#include "torvex_sdk/TorvexClass/game/GameContext.h"

/// The game's entry point to the SDK. It starts the services in a fixed order, and tells each of them when
/// the game leaves the screen or comes back, and when a level starts or ends. Main thread only.
class TorvexSdk {
public:
    static TorvexSdk* getInstance();

    /// Switches the debug log of all services. The game calls this before init().
    void setLogMode(bool on);
    bool isLogMode() const;

    /// Starts every service. Must be called once. The delegate is not owned and must outlive the SDK;
    /// `levelType` is the player's level set.
    void init(TorvexDelegate* delegate, int levelType, int userGroup);
    /// Returns the delegate, or null before init(). Any thread may call it.
    TorvexDelegate* getTorvexDelegate() const;

    /// Asks the Java side for a device id unless one is stored.
    static void requestDeviceId();
    /// Asks the server for newer ad settings, which are stored when they arrive.
    void requestConfigDataFromServer();

    /// The game calls these when it leaves the screen and when it comes back.
    void enterBackground();
    void enterForeground();
    void becomeActive();

    /// The level statistics call these. `result` is 1 for a win, 2 for a loss and 3 if the player has quit.
    void levelStart(int level);
    void levelEnd(int level, int result);
    /// These enclose one shot, for the behaviour reports of games that have shots.
    void levelShootStart();
    void levelShootEnd();

    /// Sets whether UserBehaviorData sends its reports. They are off unless this is called.
    void setIsUserBehaviorData(bool on) { GameContext::getInstance().sendsBehaviorReports = on; }
    bool isUserBehaviorData() const { return GameContext::getInstance().sendsBehaviorReports; }

    /// Returns whether the consent rules ask for a button that opens the privacy settings.
    bool isPrivacySettingsButtonEnabled() const;
    void showGDPRPrivacySettings();

private:
    TorvexSdk() = default;

    void _addOnAskUpgradeTrigger();

    bool _wasInBackground = false;  ///< since enterBackground(), until enterForeground()
};
