#include "torvex_sdk/TorvexClass/statistics/user/GTDataUser.h"

#include <algorithm>
#include <vector>

#include <fmt/format.h>

#include "engine/base/Strings.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/AdFigures.h"
#include "torvex_sdk/TorvexClass/statistics/DeviceIdUtils.h"
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace gtuser2 {
namespace {

// Keys in the settings store. The second one has the values of some members of the first, which are as new or
// newer: a full disk may have refused the whole record, and still take the smaller one.
constexpr char recordKey[] = "user_data_gt_214_201";
constexpr char todayKey[] = "user_data_gt_214_201_today";

/// The totals that are stored as they are.
struct Total {
    const char* name;
    int32_t GTDataUser::*member;
};
constexpr Total totals[] = {
    {"firstLoginTime", &GTDataUser::firstLoginTime}, {"totalMin", &GTDataUser::totalGameSeconds},
    {"totalUseCount", &GTDataUser::totalUseCount},   {"totalAdShow", &GTDataUser::totalAdShow},
    {"firstPayLv", &GTDataUser::firstPayLv},         {"totalPayCount", &GTDataUser::totalPayCount},
    {"totalCostGem", &GTDataUser::totalCostGem},     {"gemCount", &GTDataUser::gemCount},
};

std::string customIntName(int position) {
    return "customInt" + std::to_string(position);
}

/// Reads "id:count|id:count". The first entry of an id counts.
std::map<int, int> readPairs(const std::string& text) {
    std::map<int, int> pairs;
    for (const std::string& entry : engine::split(text, '|')) {
        const std::vector<std::string> parts = engine::split(entry, ':');
        if (parts.size() >= 2)
            pairs.emplace(string2Int(parts[0]), string2Int(parts[1]));
    }
    return pairs;
}

std::string writePairs(const std::map<int, int>& pairs) {
    std::string text;
    for (const auto& [id, count] : pairs)
        fmt::format_to(std::back_inserter(text), "{}{}:{}", text.empty() ? "" : "|", id, count);
    return text;
}

}  // namespace

bool GTDataUser::init() {
    const TorvexUserData* const user = TorvexUserData::getInstance();
    deviceId = DeviceIdUtils::getDeviceId();
    randomUUID = TorvexFile::getInstance()->getRandomUUID();
    languageCode = user->getCurrentLanguageCode();
    packageName = TorvexPlatform::getPackageName();
    firstAppVersion = user->getFirstAppVersion();
    appVersion = user->getAppVersion();
    deviceName = user->getDeviceName();
    deviceResolution = user->getDeviceResolution();
    androidVersion = user->getAndroidVersion();
    maxLevel = user->getMaxLevel();
    loadAllLocalData();
    return true;
}

void GTDataUser::loadAllLocalData() {
    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    Json record;
    if (!parseJsonText(settings->getStringForKey(recordKey), &record) || !record.is_object()) {
        firstLoginTime = getTime();
        return;
    }
    Json recent = Json::object();
    parseJsonText(settings->getStringForKey(todayKey), &recent);
    for (int slot = 0; slot < DAY_SLOT_COUNT; slot++) {
        const std::string name = std::to_string(slot);
        std::string day = jsonString(record, name);
        if (const std::string newer = jsonString(recent, name); !newer.empty() && newer != day) {
            day = newer;
            recentDays_.insert(slot);
        }
        if (!day.empty())
            days[slot] = GTDataDay::create(day);
    }
    record.update(jsonObject(recent));
    const std::vector<std::string> counts = engine::split(jsonString(record, "submit"), ',');
    if (counts.size() == submitCounts.size())
        std::transform(counts.begin(), counts.end(), submitCounts.begin(), string2Int);

    for (const auto& [name, member] : totals)
        this->*member = jsonInt(record, name);
    for (int position = 1; position <= CUSTOM_INT_SLOT_COUNT; position++)
        customIntSlots[position - 1] = jsonInt(record, customIntName(position));
    totalPay = static_cast<float>(jsonDouble(record, "totalPay"));
    dbg = jsonString(record, "dbg");
    props = readPairs(jsonString(record, "props"));
    customIntDic = readPairs(jsonString(record, "customInts"));
}

void GTDataUser::save() {
    if (firstLoginTime == 0)
        return;
    // The process may be killed after each step.
    saveToday();
    engine::SettingsStore::getInstance()->setStringForKey(recordKey, toJsonString());
}

void GTDataUser::saveToday() {
    if (firstLoginTime == 0)
        return;
    Json record = makeTotals();
    recentDays_.insert(currentDayIndex);
    for (const int slot : recentDays_) {
        if (days[slot])
            record[std::to_string(slot)] = days[slot]->toJsonString();
    }
    engine::SettingsStore::getInstance()->setStringForKey(todayKey, compactJsonText(record));
}

/// Returns the stored object without the days.
Json GTDataUser::makeTotals() {
    Json record;
    for (const auto& [name, member] : totals)
        record[name] = this->*member;
    for (int position = 1; position <= CUSTOM_INT_SLOT_COUNT; position++)
        record[customIntName(position)] = customIntSlots[position - 1];
    record["submit"] = fmt::format("{}", fmt::join(submitCounts, ","));
    record["deviceId"] = deviceId;
    record["randomUUID"] = randomUUID;
    record["totalPay"] = totalPay;
    record["props"] = getPropsString();
    record["customInts"] = getCustomIntsString();
    record["dbg"] = dbg;
    return record;
}

std::string GTDataUser::toJsonString() {
    Json record = makeTotals();
    for (int slot = 0; slot < DAY_SLOT_COUNT; slot++) {
        if (days[slot])
            record[std::to_string(slot)] = days[slot]->toJsonString();
    }
    return compactJsonText(record);
}

std::string GTDataUser::getPropsString() const {
    return writePairs(props);
}

std::string GTDataUser::getCustomIntsString() {
    _fillCustomIntDicWithAdWorthDatas();
    return writePairs(customIntDic);
}

void GTDataUser::_fillCustomIntDicWithAdWorthDatas() {
    int key = 18;  // the first one that the servers have reserved
    for (const int figure : getAdFigures())
        customIntDic[key++] = figure;
    for (const auto& [unitKey, value] : ad::AdWorthStatistic::getInstance()->statisticMap())
        customIntDic[unitKey] = value;
}

}  // namespace gtuser2
