#pragma once

#include <string>

#include "engine_ext/Hooks.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/SampleContent.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"
#include "torvex_sdk/TorvexClass/game/TorvexDelegate.h"

/// A phone on which the SDK can start as the game starts it. The real Java side adds its own time to all that
/// is measured here.
class SdkPhone {
public:
    void startSdk() {
        TorvexSdk::getInstance()->setLogMode(false);
        TorvexSdk::getInstance()->init(&game_, 1, 1);
    }

private:
    struct : TorvexDelegate {
        void torvexInterstitialAdCallback(const std::string& /*text*/) override {}
        void torvexInterstitialAdOpen() override {}
        void torvexInterstitialAdClose() override {}
    } game_;
    /// The content can only be loaded once the engine has its hooks.
    struct Device : FakeDevice {
        Device() { installEngineHooks(); }
    };
    const LogCapture log_;
    const Device device_;
    const SampleContent assets_;
    const FakeJavaSide java_;
};
