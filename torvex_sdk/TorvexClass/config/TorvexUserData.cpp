/*
 * Answers questions about the player, the app and the device by passing each call straight on to
 * the object that holds the answer. Saved figures such as levels, play counts and total times come
 * from TorvexFile, the entry time of the level from TorvexLevelStatistics, the language from
 * TorvexTool, and the rest from TorvexPlatform. No answer is cached here, so each call asks the
 * source again.
 */
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"

#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

TorvexUserData* TorvexUserData::getInstance() {
    // Held by a pointer that is never deleted, so it stays usable while other static objects are
    // destroyed at exit.
    static TorvexUserData* const instance = new TorvexUserData();
    return instance;
}

int TorvexUserData::getCurEnterLevelTimeSec() const {
    return TorvexLevelStatistics::getInstance()->getCurEnterLevelTimeSec();
}

int TorvexUserData::getCurLevel() const {
    return TorvexFile::getInstance()->getCurLevel();
}

void TorvexUserData::setCurLevel(int level) {
    TorvexFile::getInstance()->setCurLevel(level);
}

int TorvexUserData::getMaxLevel() const {
    return TorvexFile::getInstance()->getMaxLevel();
}

int TorvexUserData::getPlayNumForLevel(int level) const {
    return TorvexFile::getInstance()->getPlayNumForLevel(level);
}

int TorvexUserData::getLoginGameNum() const {
    return TorvexFile::getInstance()->getLoginGameNum();
}

int TorvexUserData::getFirstLaunchSec() const {
    return TorvexFile::getInstance()->getFirstLaunchSec();
}

int TorvexUserData::getGameTotalTimeSec() const {
    return TorvexFile::getInstance()->getGameTotalTimeSec();
}

int TorvexUserData::getLevelTotalTimeSec() const {
    return TorvexFile::getInstance()->getLevelTotalTimeSec();
}

int TorvexUserData::getAppVersion() const {
    return TorvexPlatform::getAppVersion();
}

int TorvexUserData::getFirstAppVersion() const {
    return TorvexFile::getInstance()->getFirstVersionCode();
}

bool TorvexUserData::getIsFirstInstallVersion() const {
    // Compares for equality, not order: with a first version of 12, running 12 gives true and 13
    // gives false, but a return to 12 gives true again.
    return getAppVersion() == getFirstAppVersion();
}

std::string TorvexUserData::getDeviceName() const {
    return TorvexPlatform::getDeviceName();
}

std::string TorvexUserData::getDeviceResolution() const {
    return TorvexPlatform::getDeviceResolution();
}

std::string TorvexUserData::getAndroidVersion() const {
    return TorvexPlatform::getAndroidVersion();
}

std::string TorvexUserData::getCurrentLanguageCode() const {
    return TorvexTool::getInstance()->getCurrentLanguageCode();
}

std::string TorvexUserData::getCountryCode() const {
    return TorvexPlatform::getCountryCode();
}
