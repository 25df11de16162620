#include "torvex_sdk/TorvexClass/statistics/retained/RetainedRecord.h"

#include <algorithm>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "engine/base/Strings.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace retained {
namespace {

// Each has a JSON object with the numbers by day.
constexpr const char* loginNumKey = "c1_nfd";
constexpr const char* useSecKey = "c2_sfd";

constexpr const char* returnDaysKey = "ORVReturnArray";
/// The number of the last day in the set, counted from the first launch.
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

void takeOverOldDays() {
    constexpr const char* doneKey = "c999_ifod";
    if (TorvexPlatform::getBoolForKey(doneKey))
        return;
    if (getOldFirstVersionCode() >= 1) {
        writeNumbers(loginNumKey, readOldNumbers("ReturnLoginDay_"));
        writeNumbers(useSecKey, readOldNumbers("ReturnUseTime_"));
    }
    TorvexPlatform::setBoolForKey(doneKey, true);
}

int getFirstVersionCode() {
    const int old = getOldFirstVersionCode();
    return old >= 1 ? old : TorvexFile::getInstance()->getFirstVersionCode();
}

int getFirstLoginDay() {
    return getOldFirstVersionCode() >= 1 ? TorvexPlatform::getLongForKey("ReturnClientLoginDay2", 0)
                                         : utcDay(TorvexFile::getInstance()->getFirstLaunchSec());
}

int getLoginNumForDay(int day) {
    return jsonInt(readNumbers(loginNumKey), std::to_string(day));
}

void addLoginNumForDay(int day) {
    addToDay(loginNumKey, day, 1);
}

int getUseSecForDay(int day) {
    return jsonInt(readNumbers(useSecKey), std::to_string(day));
}

void addUseSecForDay(int day, int seconds) {
    addToDay(useSecKey, day, seconds);
}

ReturnDays getReturnDays() {
    ReturnDays days{};
    const std::vector<std::string> words = engine::split(TorvexPlatform::getStringForKey(returnDaysKey), ',');
    if (words.size() == days.size())
        std::transform(words.begin(), words.end(), days.begin(), string2Int);
    return days;
}

void setReturnDays(const ReturnDays& days) {
    TorvexPlatform::setStringForKey(returnDaysKey, fmt::format("{}", fmt::join(days, ",")));
}

void addReturnDay(int day) {
    constexpr int bitsPerWord = 32;
    constexpr int maxInterval = std::tuple_size_v<ReturnDays> * bitsPerWord;
    const int firstDay = getFirstLoginDay();
    if (firstDay == 0 || day <= firstDay)
        return;
    const int interval = std::min(day - firstDay, maxInterval);
    if (interval <= TorvexPlatform::getIntForKey(lastReturnKey, 0))
        return;

    ReturnDays days = getReturnDays();
    int32_t& word = days.at((interval - 1) / bitsPerWord);
    word = static_cast<int32_t>(static_cast<uint32_t>(word) | 1u << (interval - 1) % bitsPerWord);
    setReturnDays(days);
    TorvexPlatform::setIntForKey(lastReturnKey, interval);
}

}  // namespace retained
