#pragma once

#include <string>

/// What the game asks of the app's Java side. An operation that the app does not have does nothing.
class QJAVA {
public:
    /// True as well when the app cannot tell.
    static bool isNetwork();

    static void ShowRateDialog();
    /// Opens the game's page in the store.
    static void ShowRateGame();
    static void ShowAdDeclare();

    /// Whether the newest version is installed. True as well when the app cannot tell.
    static bool Java_isMaxVersion();
    static void Java_showUpdateVersionDialog();

    static void reportLog(const std::string& text);
};
