#pragma once

#include <string>

#include "engine/app/Application.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"

/// The application delegate. It handles the launch and the moves between foreground and background.
class GameApplication : private engine::Application, private TorvexDelegate {
public:
    /// Creates the one application object, which lives until the process ends; further calls do nothing. The
    /// app's Java side calls this through its native start method.
    static void start();
    /// Sets the engine's switches as the game's content needs them. The launch calls this before it loads
    /// anything.
    static void setEngineSwitches();

private:
    GameApplication() = default;

    engine::SurfaceAttributes initGLContextAttrs() override;
    bool applicationDidFinishLaunching() override;
    void applicationSurfaceChanged() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

    void torvexInterstitialAdCallback(const std::string& /*text*/) override {}
    void torvexInterstitialAdOpen() override;
    void torvexInterstitialAdClose() override;
};
