#pragma once

#include "engine/app/Application.h"

/// Shows one small scene made with the engine's own operations: something to look at until the game has
/// screens.
class DemoApplication : public engine::Application {
public:
    bool applicationDidFinishLaunching() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
};
