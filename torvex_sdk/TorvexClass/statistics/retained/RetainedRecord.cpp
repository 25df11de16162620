#include "torvex_sdk/TorvexClass/statistics/retained/RetainedRecord.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include <fmt/format.h>

#include "engine/base/Strings.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

// These are kept as longs, although only 32 bits of them are used.
constexpr const char* sendDayKey = "ReturnIntervalSendDay2";
constexpr const char* serverLoginDateKey = "ReturnServerLoginDate2";
constexpr const char* lastLoginDayKey = "ReturnLastLoginDay";

// These are 1 once it is so.
constexpr const char* deviceInfoSentKey = "c01_sdi";
constexpr const char* deviceIdSentKey = "c0_isgif";

// Each has a JSON object with the numbers by day.
constexpr const char* loginNumKey = "c1_nfd";
constexpr const char* useSecKey = "c2_sfd";

constexpr const char* returnArrayKey = "ORVReturnArray";
/// The number of the day that was added last, counted from the first launch. Earlier versions need it.
constexpr const char* lastReturnKey = "ReturnIntervalLoginDay2";

/// Returns the version code that an older version of the app has stored, or 0 if there was none.
int getOldFirstVersionCode() {
    return TorvexPlatform::getIntForKey("ReturnFirstVersionCode", 0);
}

Json readNumbers(const char* key) {
    Json numbers;
    parseJsonText(TorvexPlatform::getStringForKey(key), &numbers);
    return numbers.is_object() ? numbers : Json::object();
}

void writeNumbers(const char* key, const Json& numbers) {
    TorvexPlatform::setStringForKey(key, compactJsonText(numbers));
}

void addToDay(const char* key, int day, int amount) {
    Json numbers = readNumbers(key);
    const std::string name = std::to_string(day);
    numbers[name] = jsonInt64(numbers, name) + amount;
    writeNumbers(key, numbers);
}

/// Collects the numbers that an older version of the app has stored under a key for each day.
Json readOldNumbers(const std::string& keyPrefix) {
    constexpr int oldDays = 400;
    const int today = utcDay();
    Json numbers = Json::object();
    for (int day = today; day > today - oldDays; day--) {
        const std::string name = std::to_string(day);
        if (const int number = TorvexPlatform::getIntForKey(keyPrefix + name, 0); number >= 1)
            numbers[name] = number;
    }
    return numbers;
}

}  // namespace

void RetainedRecord::initRetainedFromPlatformDataAndroid() {
    constexpr const char* doneKey = "c999_ifod";
    if (TorvexPlatform::getBoolForKey(doneKey))
        return;
    if (getOldFirstVersionCode() >= 1) {
        writeNumbers(loginNumKey, readOldNumbers("ReturnLoginDay_"));
        writeNumbers(useSecKey, readOldNumbers("ReturnUseTime_"));
    }
    TorvexPlatform::setBoolForKey(doneKey, true);
}

int RetainedRecord::getFirstVersionCode() {
    const int old = getOldFirstVersionCode();
    return old >= 1 ? old : TorvexFile::getInstance()->getFirstVersionCode();
}

int RetainedRecord::getClientLoginDay() {
    return getOldFirstVersionCode() >= 1 ? TorvexPlatform::getLongForKey("ReturnClientLoginDay2", 0)
                                         : utcDay(TorvexFile::getInstance()->getFirstLaunchSec());
}

int RetainedRecord::getCurIntervalLoginDay() {
    const int firstDay = getClientLoginDay();
    return firstDay == 0 ? 0 : std::max(utcDay() - firstDay, 0);
}

int RetainedRecord::getLoginNumForDay(int day) {
    return jsonInt(readNumbers(loginNumKey), std::to_string(day));
}

void RetainedRecord::addLoginNumForDay(int day) {
    addToDay(loginNumKey, day, 1);
}

int RetainedRecord::getUseSecForDay(int day) {
    return jsonInt(readNumbers(useSecKey), std::to_string(day));
}

void RetainedRecord::addUseSecForDay(int day, int seconds) {
    addToDay(useSecKey, day, seconds);
}

// ---- The reports

int RetainedRecord::getSendDay() {
    return TorvexPlatform::getLongForKey(sendDayKey, 0);
}

void RetainedRecord::setSendDay(int day) {
    TorvexPlatform::setLongForKey(sendDayKey, day);
}

int RetainedRecord::getServerLoginDate() {
    return TorvexPlatform::getLongForKey(serverLoginDateKey, 0);
}

void RetainedRecord::putServerLoginDate(int date) {
    TorvexPlatform::setLongForKey(serverLoginDateKey, date);
}

int RetainedRecord::getLastLoginDay() {
    return TorvexPlatform::getLongForKey(lastLoginDayKey, 0);
}

void RetainedRecord::setLastLoginDay(int day) {
    TorvexPlatform::setLongForKey(lastLoginDayKey, day);
}

bool RetainedRecord::isSendDeviceInfoFinished() {
    return TorvexPlatform::getIntForKey(deviceInfoSentKey, 0) != 0;
}

void RetainedRecord::setSendDeviceInfoFinished() {
    TorvexPlatform::setIntForKey(deviceInfoSentKey, 1);
}

bool RetainedRecord::isSendGoogleIdFinished() {
    return TorvexPlatform::getIntForKey(deviceIdSentKey, 0) != 0;
}

void RetainedRecord::setSendGoogleIdFinished() {
    TorvexPlatform::setIntForKey(deviceIdSentKey, 1);
}

// ---- The days of return

RetainedRecord::ReturnArray RetainedRecord::getReturnArray() {
    ReturnArray days{};
    const std::vector<std::string> words =
        engine::split(TorvexPlatform::getStringForKey(returnArrayKey), ',');
    if (words.size() == days.size())
        std::transform(words.begin(), words.end(), days.begin(), string2Int);
    return days;
}

void RetainedRecord::saveReturnArray(const ReturnArray& days) {
    TorvexPlatform::setStringForKey(returnArrayKey, fmt::format("{}", fmt::join(days, ",")));
}

void RetainedRecord::createReturnArray() {
    constexpr int bitsPerWord = 32;
    constexpr int maxInterval = std::tuple_size_v<ReturnArray> * bitsPerWord;
    const int interval = std::min(getCurIntervalLoginDay(), maxInterval);
    if (interval == 0)
        return;

    ReturnArray days = getReturnArray();
    int32_t& word = days.at((interval - 1) / bitsPerWord);
    const auto withToday =
        static_cast<int32_t>(static_cast<uint32_t>(word) | 1u << (interval - 1) % bitsPerWord);
    if (std::exchange(word, withToday) == withToday)
        return;
    saveReturnArray(days);
    TorvexPlatform::setIntForKey(lastReturnKey, interval);
}
