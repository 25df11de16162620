#include "torvex_sdk/TorvexClass/TorvexSdk.h"

TorvexSdk* TorvexSdk::getInstance() {
    static auto* const instance = new TorvexSdk();
    return instance;
}

void TorvexSdk::setLogMode(bool) {}

bool TorvexSdk::isLogMode() const {
    return false;
}

void TorvexSdk::init(TorvexDelegate* delegate, int, int userGroup) {
    _delegate = delegate;
    _userGroup = userGroup;
}

TorvexDelegate* TorvexSdk::getTorvexDelegate() const {
    return _delegate;
}

void TorvexSdk::requestDeviceId() {}
void TorvexSdk::requestConfigDataFromServer() {}
void TorvexSdk::enterBackground() {}
void TorvexSdk::enterForeground() {}
void TorvexSdk::becomeActive() {}
void TorvexSdk::levelStart(int) {}
void TorvexSdk::levelEnd(int, int) {}
void TorvexSdk::levelShootStart() {}
void TorvexSdk::levelShootEnd() {}

bool TorvexSdk::isPrivacySettingsButtonEnabled() const {
    return false;
}

void TorvexSdk::showGDPRPrivacySettings() {}
