#pragma once

#include <string>

#include "engine/app/Application.h"
#include "torvex_sdk/TorvexClass/TorvexDelegate.h"

/// The game as the platform sees it: its start, and what happens when it leaves the screen and comes back.
class GameApplication : private engine::Application, private TorvexDelegate {
public:
    /// Makes the one object, which lives until the process ends. The app's Java side calls this through its
    /// native start method; a host without one calls it itself.
    static void start();

private:
    GameApplication() = default;

    engine::SurfaceAttributes initGLContextAttrs() override;
    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

    void torvexInterstitialAdCallback(const std::string& /*text*/) override {}
    void torvexInterstitialAdOpen() override;
    void torvexInterstitialAdClose() override;
};
