#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESendPlatform.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <string>
#include <string_view>

#include <fmt/format.h>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/conversions/GoogleAdsSenders.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Thousandths.h"

namespace ad::event {
namespace {

AdWorthEventDataUtils* data() {
    return AdWorthEventDataUtils::getInstance();
}

/// Returns the position of a word, or `missing` if the list does not have it.
template <size_t count>
int indexOf(const std::string_view (&words)[count], const std::string& word, int missing) {
    const auto* const found = std::find(std::begin(words), std::end(words), word);
    return found != std::end(words) ? static_cast<int>(found - std::begin(words)) : missing;
}

// ---- The worth that is reported. `config` is that of the whole class, and `platform` a member of it.

/// How a platform's "send" turns the unsent worth into the reported value.
enum AWEWorthSendType { noSend, interval, normal, x100, sumPortion, multiple, fixed };
constexpr std::string_view sendTypes[] = {"noSend",     "interval", "normal", "x100",
                                          "sumPortion", "multiple", "fixed"};

AWEWorthSendType _initSendType(const Json& platform) {
    return static_cast<AWEWorthSendType>(indexOf(sendTypes, jsonString(platform, "send"), noSend));
}

int updatedKey(const Json& update) {
    return _initInt("key", -1, update);
}

/// Returns dollars. `value` is what the configuration gives the platform.
float getBeSentWorth(const Json& config, const Json& platform, float value) {
    constexpr std::string_view updates[] = {"minusInterval", "zero", "none"};
    const AWEWorthSendType type = _initSendType(platform);
    if (type == fixed)
        return value;
    const Json& update = jsonAt(config, "worthUpdate");
    if (updatedKey(update) < 0 || indexOf(updates, jsonString(update, "update"), -1) < 0)
        return 0;
    const float unsent = data()->getUnsendWorthUSD(updatedKey(update));
    switch (type) {
        case interval:
            return _initFloat("value", 0, update);
        case normal:
            return unsent;
        case x100:
            return unsent * 100;
        case sumPortion:
            return data()->getSumOfTheDailyValueComponentsUSD();
        case multiple:
            return value * unsent;
        default:
            return 0;
    }
}

float numberToSend(const Json& config, const Json& platform) {
    return getBeSentWorth(config, platform, _initFloat("value", 1, platform));
}

float wholeNumberToSend(const Json& config, const Json& platform) {
    return getBeSentWorth(config, platform, static_cast<float>(_initInt("value", -1, platform)));
}

// ---- Names with placeholders

/// Returns what the interstitials were worth, as one of 18 levels in tenths of a dollar.
std::string _replaceTypeLvAvgEcpm() {
    constexpr int levels[] = {1, 3, 6, 9, 12, 18, 25, 35, 45, 55, 65, 75, 85, 100, 120, 140, 170, 200};
    const float average = data()->getInterPre20AvgEcpm();
    int reached = levels[0];
    for (const int level : levels) {
        if (average >= static_cast<float>(level) / 10)
            reached = level;
    }
    return fmt::format("{:02}", reached);
}

/// Returns the worth level that was reported last, such as "Day2_Value1_5" for 1.5.
std::string _replaceTypeDayWorthLevel(const Json& config, int day) {
    const Json& update = jsonAt(config, "worthUpdate");
    if (update.is_null())
        return {};
    const float level = data()->getV3SendedWorthLevel(updatedKey(update));
    std::string text = fmt::format("{:.{}f}", level, level == std::trunc(level) ? 0 : 1);
    std::replace(text.begin(), text.end(), '.', '_');
    return fmt::format("Day{}_Value{}", day, text);
}

std::string _replaceEventName(const Json& config, std::string_view key) {
    if (key == "LvAvgEcpm")
        return _replaceTypeLvAvgEcpm();
    if (key == "day2WorthLevel")
        return _replaceTypeDayWorthLevel(config, 2);
    if (key == "day4WorthLevel")
        return _replaceTypeDayWorthLevel(config, 4);
    return {};
}

/// Returns the platform's "name". Each "${...}" in it becomes what the first of them stands for.
std::string nameToSend(const Json& config, const Json& platform) {
    constexpr std::string_view opening = "${";
    const std::string name = jsonString(platform, "name");
    std::string result;
    std::string replacement;
    size_t copied = 0;
    for (size_t start = name.find(opening); start != std::string::npos; start = name.find(opening, start)) {
        const size_t key = start + opening.size();
        const size_t end = name.find('}', key);
        if (end == std::string::npos)
            break;
        if (end > key) {
            if (copied == 0)
                replacement = _replaceEventName(config, std::string_view(name).substr(key, end - key));
            result.append(name, copied, start - copied).append(replacement);
            copied = end + 1;
        }
        start = end;
    }
    return result.append(name, copied);
}

// ---- The platforms

void sendGoogleConversion(const Json&, const Json& kind) {
    // From S2S_EVENT_FIRST_OPEN on.
    constexpr std::string_view kinds[] = {"FIRST_OPEN_TYPE",     "IN_APP_PURCHASE",    "VIEW_ITEM_LIST",
                                          "VIEW_ITEM",           "ADD_TO_CART",        "SESSION_START",
                                          "VIEW_SEARCH_RESULTS", "ECOMMERCE_PURCHASE", "CUSTOME_TYPE"};
    const int position = indexOf(kinds, jsonString(kind), -1);
    if (position >= 0)
        SendGoogleEvent(data()->getGoogleS2SDeviceToken(), data()->getGoogleS2SLinkId(), nullptr,
                        S2S_EVENT_FIRST_OPEN + position);
}

void sendGoogleCustom(const Json&, const Json& name) {
    if (!jsonString(name).empty())
        SendCustomEvent(data()->getGoogleS2SDeviceToken(), data()->getGoogleS2SLinkId(), jsonString(name),
                        nullptr);
}

void sendGooglePurchase(const Json&, const Json& value) {
    if (const auto usd = static_cast<float>(jsonDouble(value)); usd > 0)
        SendGoogleEventInAppPurchase(data()->getGoogleS2SDeviceToken(), data()->getGoogleS2SLinkId(), nullptr,
                                     usd);
}

void sendFacebookCustom(const Json& config, const Json& platform) {
    AdWorthEventUtils::getInstance()->setFacebookCustomEventIdxAndValue(nameToSend(config, platform),
                                                                        wholeNumberToSend(config, platform));
}

void sendFacebook(const Json& config, const Json& platform) {
    constexpr int purchaseIndex = 8;
    const int index = _initInt("idx", -1, platform);
    if (index < 0)
        return;
    const float value = numberToSend(config, platform);
    AdWorthEventUtils::getInstance()->setFacebookEventIdxAndValue(index, value);
    if (index == purchaseIndex)
        sendFacebookPurchaseDebugEvent(value);
}

void sendFirebase(const Json& config, const Json& platform) {
    if (jsonString(platform, "name").empty())
        return;
    const AWEWorthSendType type = _initSendType(platform);
    const bool hasValue = type == fixed || (type != noSend && config.contains("worthUpdate"));
    orvAnalytics::OrvGoogleAnalytics* const analytics = orvAnalytics::OrvGoogleAnalytics::getInstance();
    const std::string name = nameToSend(config, platform);
    if (hasValue)
        analytics->onOrvAnalyticsEventPurchase(name, numberToSend(config, platform));
    else
        analytics->onOrvAnalyticsEventNoParam(name);
}

void sendGoogleARO(const Json& config, const Json& platform) {
    if (const float value = numberToSend(config, platform); value > 0)
        TorvexPlatform::sendFirebaseOnAdShowEvent("admob", "banner", "level_end", value * 1000);
}

void sendTiktok(const Json& config, const Json& platform) {
    AdWorthEventUtils::getInstance()->sendTiktokEvent(nameToSend(config, platform),
                                                      wholeNumberToSend(config, platform));
}

void sendAdJust(const Json& config, const Json& platform) {
    AdWorthEventUtils* const events = AdWorthEventUtils::getInstance();
    const std::string token = events->getAdjustEventTokenWithName(nameToSend(config, platform));
    if (!token.empty())
        events->sendAdJustEvent(token, wholeNumberToSend(config, platform));
}

void addToCustomInt(const Json&, const Json& platform) {
    const int position = _initInt("pos", -1, platform);
    const int increment = _initInt("value", -1, platform);
    gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
    if (position >= 0 && increment >= 0)
        user->setCustomInt(position, jsonInt(int64_t{user->getCustomInt(position)} + increment));
}

struct Platform {
    std::string_view name;
    void (*send)(const Json& config, const Json& platform);
};

/// In the order in which they are sent.
constexpr Platform platforms[] = {
    {"googles2s", sendGoogleConversion},
    {"googleCustom", sendGoogleCustom},
    {"googlePurchase", sendGooglePurchase},
    {"facebookCustom", sendFacebookCustom},
    {"facebook", sendFacebook},
    {"firebase", sendFirebase},
    {"googleARO", sendGoogleARO},
    {"tiktok", sendTiktok},
    {"adJust", sendAdJust},
    {"customInt", addToCustomInt},
};

// ---- What changes with each send

void updateWorth(const Json& update) {
    const std::string mode = jsonString(update, "update");
    if (mode == "minusInterval")
        data()->updataWorthMinusIntervalUSD(updatedKey(update), _initFloat("value", 0, update));
    else if (mode == "zero")
        data()->updataWorthClear(updatedKey(update));
}

void updateTime(const Json& update) {
    const std::string mode = jsonString(update, "update");
    const int key = updatedKey(update);
    if (mode == "addInterval") {
        const int64_t seconds = int64_t{60} * _initInt("value", 0, update);
        data()->updateTimeStampSec(key, jsonInt(data()->getLastTimeStampSec(key) + seconds));
    } else if (mode == "totalPlayTime") {
        data()->updateTimeStampSec(key, data()->getGamePlaySeconds());
    }
}

}  // namespace

void sendFacebookPurchaseDebugEvent(float value) {
    constexpr const char* totalKey = "facebook_purchase_debug";
    constexpr int totalPosition = 25;
    constexpr int campaignPosition = 23;
    constexpr std::string_view campaigns[] = {"RIG", "MIG", "NMG", "POG"};

    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
    const float total = settings->getFloatForKey(totalKey) + value;
    settings->setFloatForKey(totalKey, total);
    user->setCustomInt(totalPosition, toThousandths(total));

    const std::string subChannel = adsource::AdSourceUtils::getInstance()->getCurrentSubChannelFrom();
    const auto* const campaign =
        std::find_if(std::begin(campaigns), std::end(campaigns),
                     [&](std::string_view name) { return subChannel.find(name) != std::string::npos; });
    if (campaign != std::end(campaigns))
        user->setCustomInt(campaignPosition, static_cast<int>(campaign - campaigns) + 1);
}

AWESendPlatform::AWESendPlatform(const Json& config, EventKeys* keys) : config_(config) {
    keys->worth.insert(updatedKey(jsonAt(config_, "worthUpdate")));
    keys->time.insert(updatedKey(jsonAt(config_, "timeUpdate")));
}

void AWESendPlatform::sendMsgToPlatform() const {
    for (const Platform& platform : platforms) {
        if (config_.contains(platform.name))
            platform.send(config_, jsonAt(config_, platform.name));
    }
    updateWorth(jsonAt(config_, "worthUpdate"));
    updateTime(jsonAt(config_, "timeUpdate"));
}

}  // namespace ad::event
