/*
 * Remembers small values between runs, mostly through TorvexPlatform, with the crash count in the
 * settings store instead. Several getters also write: the first question about the launch time,
 * the version or the user's id stores the answer, so it matters when that call comes. Some answers
 * are cached in members, where 0 or false means that the store is asked again. Texts about ads
 * pass through encrypt() when stored and decrypt() when read.
 */
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

#include <algorithm>
#include <cstdlib>

#include <fmt/format.h>

#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace {

constexpr int secondsPerMinute = 60;
constexpr int userIdLength = 50;
/// Marks a first-level state as set.
constexpr int levelStateSet = 99;
/// How many packages of house ads are remembered. The maker has fewer apps.
constexpr int mostAdPackages = 300;

// Installs hold their data under these keys. A renamed one reads as unset, so a new newUserKey
// would make known players look like new ones.
constexpr const char* newUserKey = "isNewUser_1";
constexpr const char* adVipUserKey = "isAdVipUserSend";
constexpr const char* deviceInfoKey = "UserBehaviorIsDeviceInfoSendFinished";
constexpr const char* adPackagesKey = "TorvexAdPackageSet";
constexpr const char* crashesKey = "TXCrashTimes";

std::string firstLevelStateKey(int a, int b, int c) {
    return fmt::format("{}{}{}", a, b, c);
}

std::string screenRecordKey(int id) {
    return fmt::format("{}SendScreenRecordFinished", id);
}

std::string serverConfigKey() {
    // After an update the key differs, so the configuration reads as "" until one is stored for
    // the new version.
    return fmt::format("TorvexServerConfig{}", TorvexUserData::getInstance()->getAppVersion());
}

std::string adDataKey(const std::string& placementId) {
    return placementId + "TorvexAdDataArrayString";
}

}  // namespace

TorvexFile* TorvexFile::getInstance() {
    static TorvexFile* const instance = new TorvexFile();
    return instance;
}

TorvexFile::TorvexFile() {
    std::srand(static_cast<unsigned>(engine::wallTime()));
}

bool TorvexFile::isFirstLaunchGame() {
    // The empty optional means "not asked yet". In the first run the store gives 0, true is cached
    // and 1 is stored at once. Without the cache, a second call in that run would read the 1 and
    // answer false.
    if (!isFirstLaunch_) {
        isFirstLaunch_ = TorvexPlatform::getIntForKey(newUserKey, 0) == 0;
        if (*isFirstLaunch_)
            TorvexPlatform::setIntForKey(newUserKey, 1);
    }
    return *isFirstLaunch_;
}

int TorvexFile::getFirstLaunchMin() {
    if (firstLaunchMin_.get() == 0)
        saveCurTimeToFirstLaunchMin();
    return firstLaunchMin_.get();
}

int TorvexFile::getFirstLaunchSec() {
    if (firstLaunchSec_.get() == 0)
        saveCurTimeToFirstLaunchSec();
    return firstLaunchSec_.get();
}

void TorvexFile::saveCurTimeToFirstLaunchMin() {
    // Overwrites what is stored, unlike the getter, which calls this only at 0. The division drops
    // the rest, so 150 seconds become 2 minutes.
    firstLaunchMin_.set(getTime() / secondsPerMinute);
}

void TorvexFile::saveCurTimeToFirstLaunchSec() {
    firstLaunchSec_.set(getTime());
}

int TorvexFile::getFirstVersionCode() {
    if (firstVersionCode_.get() == 0)
        saveFirstVersionCode();
    return firstVersionCode_.get();
}

void TorvexFile::saveFirstVersionCode() {
    firstVersionCode_.set(TorvexPlatform::getAppVersion());
}

int TorvexFile::getFirstInstallTime() {
    return static_cast<int>(TorvexPlatform::getInstallTime());
}

std::string TorvexFile::getRandomUUID() {
    // Test and set are two steps, so two threads that both find the text empty would each draw an
    // id. Hence the first call belongs to the main thread.
    if (randomUUID_.get().empty())
        randomUUID_.set(TorvexTool::getInstance()->randomString(userIdLength));
    return randomUUID_.get();
}

std::string TorvexFile::getIpCountryCode() {
    return TorvexPlatform::getStringForKey("returnCountry");
}

void TorvexFile::addCrashRecord() {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    settings->setIntegerForKey(crashesKey, getCrashTimes() + 1);
    settings->flush();
}

int TorvexFile::getCrashTimes() {
    return engine::SettingsStore::getInstance()->getIntegerForKey(crashesKey);
}

void TorvexFile::setMaxLevel(int level) {
    if (maxLevel_.get() < level)
        maxLevel_.set(level);
}

int TorvexFile::getPlayNumForLevel(int level) {
    int& count = playNums_[level];
    if (count == 0)
        count = playNumForLevel_.get(level);
    return count;
}

void TorvexFile::addPlayNumForLevel(int level) {
    // Going through the getter brings the stored count into the cache first. With 4 stored and
    // nothing cached, both end at 5; counting from the bare cache would store 1.
    const int count = getPlayNumForLevel(level) + 1;
    playNums_[level] = count;
    playNumForLevel_.set(level, count);
}

bool TorvexFile::getFirstLevelState(int a, int b, int c) {
    return TorvexPlatform::getIntForKey(firstLevelStateKey(a, b, c), 0) == 0;
}

void TorvexFile::setFirstLevelState(int a, int b, int c) {
    TorvexPlatform::setIntForKey(firstLevelStateKey(a, b, c), levelStateSet);
}

bool TorvexFile::getAdVipUserSend() {
    // Only true is cached. While it is false each call reads the store, which is how
    // setAdVipUserSend() takes effect in the same run, although it leaves the cache alone.
    if (!adVipUserSend_)
        adVipUserSend_ = TorvexPlatform::getBoolForKey(adVipUserKey);
    return adVipUserSend_;
}

void TorvexFile::setAdVipUserSend() {
    TorvexPlatform::setBoolForKey(adVipUserKey, true);
}

bool TorvexFile::isSendScreenRecordFinished(int id) {
    return TorvexPlatform::getBoolForKey(screenRecordKey(id));
}

void TorvexFile::setSendScreenRecordFinished(int id) {
    TorvexPlatform::setBoolForKey(screenRecordKey(id), true);
}

bool TorvexFile::isDeviceInfoSendFinished() {
    if (!deviceInfoSent_)
        deviceInfoSent_ = TorvexPlatform::getIntForKey(deviceInfoKey, 0) == 1;
    return deviceInfoSent_;
}

void TorvexFile::setDeviceInfoSendFinish(bool finished) {
    deviceInfoSent_ = finished;
    TorvexPlatform::setIntForKey(deviceInfoKey, finished);
}

std::string TorvexFile::getServerConfig() {
    return TorvexPlatform::getStringForKey(serverConfigKey());
}

void TorvexFile::setServerConfig(const std::string& json) {
    TorvexPlatform::setStringForKey(serverConfigKey(), json);
}

std::string TorvexFile::getAdDataArrayString(const std::string& placementId) {
    return TorvexTool::getInstance()->decrypt(TorvexPlatform::getStringForKey(adDataKey(placementId)));
}

void TorvexFile::setAdDataArrayString(const std::string& placementId, const std::string& text) {
    TorvexPlatform::setStringForKey(adDataKey(placementId), TorvexTool::getInstance()->encrypt(text));
}

std::string TorvexFile::getAdPackageSet() {
    return TorvexTool::getInstance()->decrypt(TorvexPlatform::getStringForKey(adPackagesKey));
}

void TorvexFile::setAdPackageSet(const std::string& text) {
    TorvexPlatform::setStringForKey(adPackagesKey, TorvexTool::getInstance()->encrypt(text));
}

void TorvexFile::addAdPackages(const std::vector<std::string>& names) {
    Json stored;
    parseJsonText(getAdPackageSet(), &stored);
    Json packages = jsonArray(stored);
    for (const std::string& name : names)
        if (std::find(packages.begin(), packages.end(), name) == packages.end())
            packages.push_back(name);
    // New names go to the end, so the oldest are at the front: 299 stored names and 3 new ones
    // make 302, and the first 2 are erased. A known name keeps its place and does not become
    // younger by being offered again.
    if (packages.size() > mostAdPackages)
        packages.erase(packages.begin(), packages.end() - mostAdPackages);
    if (packages != stored)
        setAdPackageSet(compactJsonText(packages));
}
