/*
 * Stands in for the game as the receiver of the SDK's music and interstitial callbacks, and turns
 * them into two flags that a test can read. The constructor registers the object with both
 * singletons and the destructor clears both again, so lifetimes must not overlap: the end of an
 * older object would also unregister a newer one.
 */
#pragma once

#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusic.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusicDelegate.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"

/// The game's music, while it exists.
struct GameMusic : torvex::OrvMusicDelegate, TorvexDelegate {
    GameMusic() {
        GameContext::getInstance().delegate = this;
        torvex::OrvMusic::getInstance()->setMusicDelegate(this);
    }
    ~GameMusic() override {
        GameContext::getInstance().delegate = nullptr;
        torvex::OrvMusic::getInstance()->setMusicDelegate(nullptr);
    }

    void pauseGameMusic() override { isPlaying = false; }
    void resumeGameMusic() override { isPlaying = true; }
    bool isGameMuted() override { return false; }
    void torvexInterstitialAdCallback(const std::string& /*text*/) override {}
    void torvexInterstitialAdOpen() override { isCovered = true; }
    void torvexInterstitialAdClose() override { isCovered = false; }

    bool isPlaying = true;
    bool isCovered = false;  ///< the game pauses its own music then
};
