/*
 * Turns the platform entries of one event's configuration into reports and sends them when the
 * event is due. The constructor walks the platforms table: an entry's reader fills a report, and
 * its sender is stored in that report as a function pointer. sendMsgToPlatform later runs those
 * senders, which take their amount from getBeSentWorth and their name from nameToSend where they
 * use these. Both helpers read the player's current figures from the AdWorthEventDataUtils
 * singleton, so the stored worth and time may change only after the last sender has returned.
 * Facebook purchases also feed a running total in the settings store.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESendPlatform.h"

#include <algorithm>
#include <cmath>
#include <iterator>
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

using Report = AWEPlatformReport;

AdWorthEventDataUtils* data() {
    return AdWorthEventDataUtils::getInstance();
}

// ---- Reading the configuration

AWEWorthSendType _initSendType(const SettingsNode& config) {
    // The position of a word is cast straight to AWEWorthSendType, so the list must keep the order
    // of the enumerators: "x100" is at position 3 in both.
    constexpr std::string_view words[] = {"noSend",     "interval", "normal", "x100",
                                          "sumPortion", "multiple", "fixed"};
    return static_cast<AWEWorthSendType>(
        findWord(words, config.at("send"), static_cast<int>(AWEWorthSendType::noSend)));
}

constexpr const char* noUpdate = "\"update\" does not say what each send takes away";

AWEWorthUpdate readWorthUpdate(const SettingsNode& config) {
    constexpr std::string_view words[] = {"minusInterval", "zero", "none"};
    const auto mode = static_cast<AWEWorthUpdateType>(
        findWord(words, config.at("update"), static_cast<int>(AWEWorthUpdateType::notSet)));
    // An unknown word ends up as notSet, which has no word of its own. That keeps a mistake apart
    // from a deliberate "none", which passes without a message.
    if (mode == AWEWorthUpdateType::notSet)
        config.tolerate(noUpdate);
    // The amount is required just for minusInterval, since updateData reads it in no other mode.
    // The send type interval still reports it in the other configured modes, as 0 if it is absent.
    return {_initInt("key", -1, config, mustExist), mode,
            _initFloat("value", 0, config, mode == AWEWorthUpdateType::minusInterval)};
}

AWETimeUpdate readTimeUpdate(const SettingsNode& config) {
    constexpr std::string_view words[] = {"addInterval", "totalPlayTime", "none"};
    const auto mode = static_cast<AWETimeUpdateType>(
        findWord(words, config.at("update"), static_cast<int>(AWETimeUpdateType::notSet)));
    if (mode == AWETimeUpdateType::notSet)
        config.tolerate(noUpdate);
    // The configuration gives minutes while the stored times are in seconds, so a value of 5
    // becomes 300. Multiplying in 64 bits keeps a large number of minutes from overflowing int.
    return {_initInt("key", -1, config, mustExist), mode,
            int64_t{60} * _initInt("value", 0, config, mode == AWETimeUpdateType::addInterval)};
}

Report readGoogleKind(const SettingsNode& config) {
    // From S2S_EVENT_FIRST_OPEN on.
    constexpr std::string_view words[] = {"FIRST_OPEN_TYPE",     "IN_APP_PURCHASE",    "VIEW_ITEM_LIST",
                                          "VIEW_ITEM",           "ADD_TO_CART",        "SESSION_START",
                                          "VIEW_SEARCH_RESULTS", "ECOMMERCE_PURCHASE", "CUSTOME_TYPE"};
    // The node itself is the word here, not an object with members. Its position is the offset
    // that sendGoogleConversion adds to S2S_EVENT_FIRST_OPEN, so "VIEW_ITEM" is kept as 3 and the
    // order of the list matters.
    return {.index = findWord(words, config, -1)};
}

Report readName(const SettingsNode& config) {
    return {.name = jsonString(config.json())};
}

Report readDollars(const SettingsNode& config) {
    return {.value = jsonDouble(config.json())};
}

Report readReport(const SettingsNode& config) {
    return {.index = _initInt("idx", -1, config),
            .name = config.getString("name"),
            .sendType = _initSendType(config),
            .value = _initFloat("value", 1, config)};
}

/// Some platforms only take the whole part of "value".
Report readWholeReport(const SettingsNode& config) {
    Report report = readReport(config);
    // This replaces the value that readReport has just stored, so a missing one ends up as -1 here
    // and not as 1.
    report.value = _initInt("value", -1, config);
    return report;
}

Report readCustomInt(const SettingsNode& config) {
    // Either default of -1 makes addToCustomInt leave the player's record alone.
    return {.index = _initInt("pos", -1, config),
            .value = static_cast<double>(_initInt("value", -1, config))};
}

// ---- The worth that is reported. `update` is null if the event has none.

/// Returns dollars.
float getBeSentWorth(const Report& report, const AWEWorthUpdate* update) {
    const auto value = static_cast<float>(report.value);
    // A fixed amount depends on no stored worth, so it is returned before the check that gives 0
    // to events without a usable update.
    if (report.sendType == AWEWorthSendType::fixed)
        return value;
    if (!update || update->key < 0 || update->mode == AWEWorthUpdateType::notSet)
        return 0;
    const float unsent = data()->getUnsendWorthUSD(update->key);
    // With 0.25 dollars unsent, normal gives 0.25, x100 gives 25, and multiple with a configured
    // value of 2 gives 0.5. sumPortion ignores the unsent worth but has had to pass the same key
    // check.
    switch (report.sendType) {
        case AWEWorthSendType::interval:
            return update->value;
        case AWEWorthSendType::normal:
            return unsent;
        case AWEWorthSendType::x100:
            return unsent * 100;
        case AWEWorthSendType::sumPortion:
            return data()->getSumOfTheDailyValueComponentsUSD();
        case AWEWorthSendType::multiple:
            return value * unsent;
        default:
            return 0;
    }
}

// ---- Names with placeholders

/// Returns what the interstitials were worth, as one of 18 levels in tenths of a dollar.
std::string _replaceTypeLvAvgEcpm() {
    constexpr int levels[] = {1, 3, 6, 9, 12, 18, 25, 35, 45, 55, 65, 75, 85, 100, 120, 140, 170, 200};
    const float average = data()->getInterPre20AvgEcpm();
    int reached = levels[0];
    // The levels ascend, so the last one that the average reaches is kept: 2.0 passes 18 (1.8) but
    // not 25 (2.5) and gives "18". An average below 0.1 keeps the first level and gives "01".
    for (const int level : levels) {
        if (average >= static_cast<float>(level) / 10)
            reached = level;
    }
    return fmt::format("{:02}", reached);
}

/// Returns the worth level that was reported last, such as "Day2_Value1_5" for 1.5.
std::string _replaceTypeDayWorthLevel(const AWEWorthUpdate* update, int day) {
    if (!update)
        return {};
    const float level = data()->getV3SendedWorthLevel(update->key);
    // Whole levels are written without a fraction, so 2 becomes "Value2" and not "Value2_0". Other
    // levels are rounded to one decimal, and the point then becomes an underscore.
    std::string text = fmt::format("{:.{}f}", level, level == std::trunc(level) ? 0 : 1);
    std::replace(text.begin(), text.end(), '.', '_');
    return fmt::format("Day{}_Value{}", day, text);
}

// An unknown key gives an empty text, so its placeholder vanishes from the name.
std::string _replaceEventName(const AWEWorthUpdate* update, std::string_view key) {
    if (key == "LvAvgEcpm")
        return _replaceTypeLvAvgEcpm();
    if (key == "day2WorthLevel")
        return _replaceTypeDayWorthLevel(update, 2);
    if (key == "day4WorthLevel")
        return _replaceTypeDayWorthLevel(update, 4);
    return {};
}

/// Returns the report's name. Each "${...}" in it becomes what the first of them stands for.
std::string nameToSend(const Report& report, const AWEWorthUpdate* update) {
    constexpr std::string_view opening = "${";
    const std::string& name = report.name;
    std::string result;
    std::string replacement;
    size_t copied = 0;
    // `copied` is the position up to which the name is already in the result. For
    // "a${LvAvgEcpm}b", the start is 1, the key begins at 3 and the brace is at 12; "a" and the
    // replacement are appended, and copying resumes at 13 with "b".
    for (size_t start = name.find(opening); start != std::string::npos; start = name.find(opening, start)) {
        const size_t key = start + opening.size();
        const size_t end = name.find('}', key);
        // Without a closing brace, the rest of the name is kept as it stands by the append after
        // the loop.
        if (end == std::string::npos)
            break;
        // An empty "${}" is not replaced. `copied` stays where it is, so the characters are copied
        // later as ordinary text.
        if (end > key) {
            // `copied` is 0 only until the first replacement, because it then lies behind a
            // closing brace. The key is therefore looked up once, and later placeholders reuse the
            // result.
            if (copied == 0)
                replacement = _replaceEventName(update, std::string_view(name).substr(key, end - key));
            result.append(name, copied, start - copied).append(replacement);
            copied = end + 1;
        }
        start = end;
    }
    return result.append(name, copied);
}

// ---- The platforms

void sendGoogleConversion(const Report& report, const AWEWorthUpdate*) {
    if (report.index >= 0)
        SendGoogleEvent(data()->getGoogleS2SDeviceToken(), data()->getGoogleS2SLinkId(), nullptr,
                        S2S_EVENT_FIRST_OPEN + report.index);
}

// The name is sent as configured; placeholders are not replaced here.
void sendGoogleCustom(const Report& report, const AWEWorthUpdate*) {
    if (!report.name.empty())
        SendCustomEvent(data()->getGoogleS2SDeviceToken(), data()->getGoogleS2SLinkId(), report.name,
                        nullptr);
}

// The amount comes straight from the configuration, whatever the player's unsent worth is. Zero
// and negative amounts are not sent.
void sendGooglePurchase(const Report& report, const AWEWorthUpdate*) {
    if (const auto usd = static_cast<float>(report.value); usd > 0)
        SendGoogleEventInAppPurchase(data()->getGoogleS2SDeviceToken(), data()->getGoogleS2SLinkId(), nullptr,
                                     usd);
}

void sendFacebookCustom(const Report& report, const AWEWorthUpdate* update) {
    AdWorthEventUtils::getInstance()->setFacebookCustomEventIdxAndValue(nameToSend(report, update),
                                                                        getBeSentWorth(report, update));
}

void sendFacebook(const Report& report, const AWEWorthUpdate* update) {
    constexpr int purchaseIndex = 8;
    if (report.index < 0)
        return;
    const float value = getBeSentWorth(report, update);
    AdWorthEventUtils::getInstance()->setFacebookEventIdxAndValue(report.index, value);
    // Purchases are also added to the debug total, with the same value that Facebook has just been
    // given.
    if (report.index == purchaseIndex)
        sendFacebookPurchaseDebugEvent(value);
}

void sendFirebase(const Report& report, const AWEWorthUpdate* update) {
    if (report.name.empty())
        return;
    // A fixed value needs no update, but the other send types take theirs from one. Without it,
    // the event goes out with no parameter instead of as a purchase of 0.
    const bool hasValue =
        report.sendType == AWEWorthSendType::fixed || (report.sendType != AWEWorthSendType::noSend && update);
    orvAnalytics::OrvGoogleAnalytics* const analytics = orvAnalytics::OrvGoogleAnalytics::getInstance();
    const std::string name = nameToSend(report, update);
    if (hasValue)
        analytics->onOrvAnalyticsEventPurchase(name, getBeSentWorth(report, update));
    else
        analytics->onOrvAnalyticsEventNoParam(name);
}

void sendGoogleARO(const Report& report, const AWEWorthUpdate* update) {
    // A worth of 0 also stands for a report that is not described properly, so it is dropped here.
    // The amount is passed on times 1000: 0.02 dollars becomes 20.
    if (const float value = getBeSentWorth(report, update); value > 0)
        TorvexPlatform::sendFirebaseOnAdShowEvent("admob", "banner", "level_end", value * 1000);
}

void sendTiktok(const Report& report, const AWEWorthUpdate* update) {
    AdWorthEventUtils::getInstance()->sendTiktokEvent(nameToSend(report, update),
                                                      getBeSentWorth(report, update));
}

void sendAdJust(const Report& report, const AWEWorthUpdate* update) {
    AdWorthEventUtils* const events = AdWorthEventUtils::getInstance();
    // The configured name, once its placeholders are filled in, serves to look up the token. If
    // that is empty, no event is sent.
    const std::string token = events->getAdjustEventTokenWithName(nameToSend(report, update));
    if (!token.empty())
        events->sendAdJustEvent(token, getBeSentWorth(report, update));
}

void addToCustomInt(const Report& report, const AWEWorthUpdate*) {
    // readCustomInt stored a whole number, which a double holds exactly, so nothing is lost here.
    // The sum below is formed in 64 bits and cannot overflow int before jsonInt gets it.
    const auto increment = static_cast<int64_t>(report.value);
    gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
    if (report.index >= 0 && increment >= 0)
        user->setCustomInt(report.index, jsonInt(user->getCustomInt(report.index) + increment));
}

// Ties a name in the configuration to the function that parses its node and the one that sends the
// result. A reader must fill the fields that its sender uses, since both share one report type.
struct Platform {
    std::string_view name;
    Report (*read)(const SettingsNode& config);
    void (*send)(const Report& report, const AWEWorthUpdate* update);
};

/// In the order in which they are sent.
constexpr Platform platforms[] = {
    {"googles2s", readGoogleKind, sendGoogleConversion},
    {"googleCustom", readName, sendGoogleCustom},
    {"googlePurchase", readDollars, sendGooglePurchase},
    {"facebookCustom", readWholeReport, sendFacebookCustom},
    {"facebook", readReport, sendFacebook},
    {"firebase", readReport, sendFirebase},
    {"googleARO", readReport, sendGoogleARO},
    {"tiktok", readWholeReport, sendTiktok},
    {"adJust", readWholeReport, sendAdJust},
    {"customInt", readCustomInt, addToCustomInt},
};

// ---- What changes with each send

void updateData(const AWEWorthUpdate& update) {
    // The modes none and notSet fall through both branches and leave the worth as it is.
    if (update.mode == AWEWorthUpdateType::minusInterval)
        data()->updataWorthMinusIntervalUSD(update.key, update.value);
    else if (update.mode == AWEWorthUpdateType::zero)
        data()->updataWorthClear(update.key);
}

void updateData(const AWETimeUpdate& update) {
    // The interval is added to the stored time, not to the present one, so surplus play time
    // counts towards the next send: with 600 stored and 300 added, the new time is 900 even if
    // 1000 seconds were played. totalPlayTime drops that surplus.
    if (update.mode == AWETimeUpdateType::addInterval)
        data()->updateTimeStampSec(update.key,
                                   jsonInt(data()->getLastTimeStampSec(update.key) + update.seconds));
    else if (update.mode == AWETimeUpdateType::totalPlayTime)
        data()->updateTimeStampSec(update.key, data()->getGamePlaySeconds());
}

}  // namespace

void sendFacebookPurchaseDebugEvent(float value) {
    constexpr const char* totalKey = "facebook_purchase_debug";
    constexpr int totalPosition = 25;
    constexpr int campaignPosition = 23;
    constexpr std::string_view campaigns[] = {"RIG", "MIG", "NMG", "POG"};

    engine::SettingsStore* const settings = engine::SettingsStore::getInstance();
    gtuser2::GTUser* const user = gtuser2::GTUser::getInstance();
    // The total is kept in the settings, so it goes on growing across launches.
    const float total = settings->getFloatForKey(totalKey) + value;
    settings->setFloatForKey(totalKey, total);
    user->setCustomInt(totalPosition, toThousandths(total));

    const std::string subChannel = adsource::AdSourceUtils::getInstance()->getCurrentSubChannelFrom();
    const auto* const campaign =
        std::find_if(std::begin(campaigns), std::end(campaigns),
                     [&](std::string_view name) { return subChannel.find(name) != std::string::npos; });
    // The first matching name decides, and its position is stored from 1 on, so "NMG" gives 3.
    // Without a match, the earlier value stays.
    if (campaign != std::end(campaigns))
        user->setCustomInt(campaignPosition, static_cast<int>(campaign - campaigns) + 1);
}

AWESendPlatform::AWESendPlatform(const SettingsNode& config, EventKeys* keys) {
    const SettingsNode worth = config.at("worthUpdate");
    const SettingsNode time = config.at("timeUpdate");
    // An empty one, which PHP writes as [], is none.
    if (!worth.json().empty()) {
        worthUpdate_ = readWorthUpdate(worth);
        keys->worth.insert(worthUpdate_->key);
    }
    if (!time.json().empty()) {
        timeUpdate_ = readTimeUpdate(time);
        keys->time.insert(timeUpdate_->key);
    }
    // This is asked after the updates have been read, as it depends on whether their required
    // members were there. Mistakes in the platform entries do not count.
    isUsable_ = worth.isUsable() && time.isUsable();
    keys->hasMistake |= worth.hasMistake() || time.hasMistake();
    for (const Platform& platform : platforms) {
        if (!config.contains(platform.name))
            continue;
        const SettingsNode report = config.at(platform.name);
        reports_.push_back(platform.read(report));
        // The readers leave `send` null, and sendMsgToPlatform calls it without a check, so it
        // must be set here.
        reports_.back().send = platform.send;
        report.checkNames({"rep"});
    }
    for (const SettingsNode* const node : {&config, &worth, &time})
        node->checkNames();
}

void AWESendPlatform::sendMsgToPlatform() const {
    // The reports go first because their senders look up the unsent worth at this moment. If it
    // were cleared before, normal would report 0. This way, all platforms are told about the same
    // state.
    for (const AWEPlatformReport& report : reports_)
        report.send(report, worthUpdate_ ? &*worthUpdate_ : nullptr);
    if (worthUpdate_)
        updateData(*worthUpdate_);
    if (timeUpdate_)
        updateData(*timeUpdate_);
}

}  // namespace ad::event
