#pragma once

#include <atomic>

class TorvexDelegate;

/// What the SDK's services know about the game. TorvexSdk writes it before it starts them, and they only read
/// it.
struct GameContext {
    static GameContext& getInstance() {
        static GameContext instance;
        return instance;
    }

    /// Is not owned, and null before the SDK starts. Any thread may read it.
    std::atomic<TorvexDelegate*> delegate = nullptr;
    int userGroup = 0;
    int abTestValue = 0;                ///< the player's group in the test of ad settings
    bool sendsBehaviorReports = false;  ///< by UserBehaviorData; may change at any time
};
