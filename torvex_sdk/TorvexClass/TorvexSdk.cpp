#include "torvex_sdk/TorvexClass/TorvexSdk.h"

#include "engine/base/Log.h"

TorvexSdk* TorvexSdk::getInstance() {
    static auto* const instance = new TorvexSdk();
    return instance;
}

void TorvexSdk::setLogMode(bool on) {
    engine::log("TorvexSdk: no loggers yet to switch %s", on ? "on" : "off");
}

void TorvexSdk::init(TorvexDelegate*, int levelType, int userGroup) {
    engine::log("TorvexSdk: no services yet to start (level set %d, user group %d)", levelType, userGroup);
}

void TorvexSdk::requestDeviceId() {
    engine::log("TorvexSdk: device ids are not there yet");
}

bool TorvexSdk::isPrivacySettingsButtonEnabled() const {
    return false;
}

void TorvexSdk::showGDPRPrivacySettings() {
    engine::log("TorvexSdk: no consent settings yet to show");
}

void TorvexSdk::applicationDidEnterBackground() {
    engine::log("TorvexSdk: no services yet to pause");
}

void TorvexSdk::applicationWillEnterForeground() {
    engine::log("TorvexSdk: no services yet to resume");
}
