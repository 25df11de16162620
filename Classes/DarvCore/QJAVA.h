#pragma once

#include <string>

/// The game's calls to the app's Java side. A call does nothing if the app does not implement the method.
class QJAVA {
public:
    /// Returns whether the network is available, or true if the app does not implement the check.
    static bool isNetwork();

    static void ShowRateDialog();
    /// Opens the game's page in the store.
    static void ShowRateGame();
    static void ShowAdDeclare();

    /// Returns whether the newest version is installed, or true if the app does not implement the check.
    static bool Java_isMaxVersion();
    static void Java_showUpdateVersionDialog();

    static void reportLog(const std::string& text);
};
