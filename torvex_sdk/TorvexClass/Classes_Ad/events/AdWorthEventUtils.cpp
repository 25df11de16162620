#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventUtils.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/Scheduler.h"
#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEvent.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AdWorthEventDataUtils.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateController.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/tools/ListText.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"

namespace ad::event {
namespace {

constexpr const char* eventFile = "ad_worth_event.json";
constexpr const char* adjustTokenFile = "adjust_name_token_map.json";

// The queue for Facebook is stored as three lists of the same length.
constexpr const char* facebookIndexKey = "eventIndexVectorSaveKey_list";
constexpr const char* facebookValueKey = "eventSendWorthFloatSaveKey_list";
constexpr const char* facebookNameKey = "eventCustomEventName_list";
constexpr int purchaseIndex = 8;
constexpr int customEventIndex = 999;
constexpr const char* noName = " ";

}  // namespace

AdWorthEventUtils* AdWorthEventUtils::getInstance() {
    static AdWorthEventUtils* instance = nullptr;
    if (!instance) {
        // Conditions of the events may ask for other events while they are read.
        instance = new AdWorthEventUtils();
        readSettingsFile(eventFile, &instance->settings_);
        instance->_reinitializeEvent();
        instance->_readEventIndexVector();
        instance->_scheduler();
        instance->_addConfigUpdateListener();
    }
    return instance;
}

AdWorthEventUtils::AdWorthEventUtils() = default;
AdWorthEventUtils::~AdWorthEventUtils() = default;

// ---- The configuration

void AdWorthEventUtils::_reinitializeEvent() {
    events_.clear();
    AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    data->clearAllKeysWhenRestart();

    const SettingsNode file(settings_, eventFile);
    file.checkNames({"version", "extras", "events"});
    // The conditions refer to what is configured for them here.
    _initConditionConfig(file.at("extras").at("condition_config"));
    EventKeys keys;
    _initEvents(file.at("events"), &keys);
    // Until now all keys read as 0, for the last event as for the first.
    data->initAllTimeKey(keys.time);
    data->initAllWorthKey(keys.worth);
    _readAdJustConfigFromFile();
}

void AdWorthEventUtils::_initConditionConfig(const SettingsNode& node) {
    node.checkNames({"weightWorth", "worthLevels", "specificDayMinPlayMinutes", "playTimeRatioOfDay1"});
    const Json& config = node.json();
    AdWorthEventDataUtils* const data = AdWorthEventDataUtils::getInstance();
    for (const auto& [name, weights] : jsonObject(config, "weightWorth"))
        data->getWeighting().createWorthRightType(name, weights);
    for (const Json& level : jsonArray(config, "worthLevels"))
        data->addWorthLevel(static_cast<float>(jsonDouble(level)));
    for (const auto& [name, minutes] : jsonObject(config, "specificDayMinPlayMinutes")) {
        // A table without days is one that every player fulfils. One whose days cannot be read is none.
        const std::map<int, int> table = _jsonObject2IntIntMap(minutes);
        if (!table.empty() || (minutes.is_structured() && minutes.empty()))
            data->addSpecificDayMinPlayMinutesConfigs(name, table);
    }
    for (const auto& [name, ratios] : jsonObject(config, "playTimeRatioOfDay1"))
        data->addPlayTimeRatioOfDay1Configs(name, _jsonObject2IntFloatMap(ratios));
}

void AdWorthEventUtils::_initEvents(const SettingsNode& config, EventKeys* keys) {
    // All of them are considered in one frame. The maker's own configurations have some dozen.
    constexpr size_t mostEvents = 1000;
    // An event may ask for those with lower numbers while it is made.
    std::map<int, std::string> names;
    for (const auto& event : jsonObject(config.json())) {
        // "7" and "07" are the same event, of which the first counts.
        if (const std::optional<int> index = parseNumber(event.first))
            names.try_emplace(*index, event.first);
        else
            config.logUnknown(event.first);
    }
    for (const auto& [index, name] : names) {
        if (events_.size() >= mostEvents)
            break;
        questions_ = {.asker = index};
        if (std::unique_ptr<AdWorthEvent> created = AdWorthEvent::create(config.at(name), index, keys))
            events_[index] = std::move(created);
    }
}

void AdWorthEventUtils::_readAdJustConfigFromFile() {
    Json tokens;
    if (engine::FileUtils::getInstance()->isFileExist(adjustTokenFile))
        readSettingsFile(adjustTokenFile, &tokens);
    for (const auto& [name, token] : jsonObject(tokens))
        adjustTokens_[name] = jsonString(token);
}

void AdWorthEventUtils::_addConfigUpdateListener() {
    TXHotUpdate::HotUpdateController::getInstance()->hotUpdateEndObservers.append(
        [](const TXHotUpdate::DownloadSummary& summary) {
            if (summary.hasUpdated(eventFile))
                engine::performOnMainThread([] {
                    if (readFirstSettingsFile({eventFile}, &getInstance()->settings_))
                        getInstance()->_reinitializeEvent();
                });
        });
}

// ---- Sending

void AdWorthEventUtils::_scheduler() {
    if (!adsource::AdSourceData::isInstallAttributed())
        return;
    constexpr float interval = 3;
    engine::mainScheduler().schedule([this](float) { onTick(); }, this, interval, false,
                                     "AdWorthDataUtils_ScheduleCountTimeInGameForEvent");
}

void AdWorthEventUtils::onTick() {
    if (!TorvexPlatform::isNetworkAvailable())
        return;
    // The conditions of a new day's events ask for that day.
    GameTimeDataMonitor::getInstance()->_updateSystemDay();
    AdWorthEventDataUtils::getInstance()->updateCommonValue();
    const int today = getUserDays(TimeType::UTC);
    if (!lastDay_)
        lastDay_ = today;
    if (isNewDay(today, *lastDay_)) {
        lastDay_ = today;
        readFirstSettingsFile({eventFile}, &settings_);
        _reinitializeEvent();
        _sendFirstLoginOfDay();
    }
    _sendEvent(AWESendingTime::update);
    _sendFackBookEvent();
}

void AdWorthEventUtils::sendTotalWorthForEventByGame() {
    if (!TorvexPlatform::isNetworkAvailable())
        return;
    _sendEvent(AWESendingTime::gameStart);
    if (isNewDay(getUserDays(TimeType::UTC), GameTimeDataMonitor::getInstance()->getLastLoginDay(true)))
        _sendFirstLoginOfDay();
}

void AdWorthEventUtils::_sendFirstLoginOfDay() {
    // A run that has crashed leaves no trace of its login, and neither does one on a day that is still to
    // come once the clock was set back.
    if (isFirstToday("adwedu_day_of_first_login_events"))
        _sendEvent(AWESendingTime::dayFirstLogin);
}

void AdWorthEventUtils::sendEventsInTimePoint(AWESendingTime time) {
    if (TorvexPlatform::isNetworkAvailable())
        _sendEvent(time);
}

void AdWorthEventUtils::_sendEvent(AWESendingTime time) {
    for (const auto& [index, event] : events_) {
        questions_ = {.asker = index};
        if (event->isSendAtThisTime(time) && event->checkEventSend(false))
            event->sendMsgToPlatform();
    }
}

bool AdWorthEventUtils::getEventResult(int index) {
    // Some dozen events that ask for each other in all ways would hold up the game for good, and a long chain
    // of them would need more stack than a phone has. Real ones may ask for many others, but those ask for
    // nobody.
    constexpr int maxQuestions = 200;
    constexpr int longestChain = 20;
    const auto found = events_.find(index);
    if (found == events_.end())
        return false;
    if (questions_.count == maxQuestions || questions_.open == longestChain) {
        questions_.count = maxQuestions;
        torvex::logErrorOnce("The ad event {} asks for too many others.", questions_.asker);
        return false;
    }
    questions_.count++;
    questions_.open++;
    const bool holds = found->second->checkEventSend(true);
    questions_.open--;
    return holds;
}

bool AdWorthEventUtils::getEventHasBeSent(int index) const {
    const auto found = events_.find(index);
    return found != events_.end() && found->second->isEventHasBeenSent();
}

void AdWorthEventUtils::sendTiktokEvent(const std::string& name, float value) {
    TorvexPlatform::sendTiktokEvent(name, value);
}

std::string AdWorthEventUtils::getAdjustEventTokenWithName(const std::string& name) const {
    const auto found = adjustTokens_.find(name);
    return found != adjustTokens_.end() ? found->second : "";
}

void AdWorthEventUtils::sendAdJustEvent(const std::string& token, float value) {
    TorvexPlatform::sendAdjustPriceEvent(token, value);
}

// ---- The queue for Facebook

void AdWorthEventUtils::setFacebookEventIdxAndValue(int index, float value) {
    queueForFacebook({index, value, noName});
}

void AdWorthEventUtils::setFacebookCustomEventIdxAndValue(const std::string& name, float value) {
    queueForFacebook({customEventIndex, value, name});
}

void AdWorthEventUtils::queueForFacebook(const FacebookConversion& conversion) {
    // Without the timer, which only attributed installs have, the stored queue would only grow. So it would
    // with events that are always due.
    constexpr size_t longestQueue = 1000;
    if (!adsource::AdSourceData::isInstallAttributed() || facebookQueue_.size() >= longestQueue)
        return;
    facebookQueue_.push_back(conversion);
    _saveEventIndexVector();
}

void AdWorthEventUtils::_sendFackBookEvent() {
    if (facebookQueue_.empty())
        return;
    const FacebookConversion& conversion = facebookQueue_.front();
    if (conversion.index == customEventIndex)
        TorvexPlatform::UserLogCustomerEvent(conversion.name, conversion.value, {});
    else
        TorvexPlatform::UserAdWorthEventAllIn1(conversion.index, conversion.value);
    facebookQueue_.erase(facebookQueue_.begin());
    _saveEventIndexVector();
}

void AdWorthEventUtils::_saveEventIndexVector() const {
    std::vector<int> indexes;
    std::vector<float> values;
    std::vector<std::string> names;
    for (const FacebookConversion& conversion : facebookQueue_) {
        indexes.push_back(conversion.index);
        values.push_back(conversion.value);
        names.push_back(conversion.name);
    }
    auto* const settings = engine::SettingsStore::getInstance();
    settings->setStringForKey(facebookIndexKey, vector2StringNoParen(indexes));
    settings->setStringForKey(facebookValueKey, vector2StringNoParen(values));
    settings->setStringForKey(facebookNameKey, vector2StringNoParen(names));
    settings->flush();
}

void AdWorthEventUtils::_readEventIndexVector() {
    auto* const settings = engine::SettingsStore::getInstance();
    const auto indexes = string2Vector<int>(settings->getStringForKey(facebookIndexKey));
    const auto values = string2Vector<float>(settings->getStringForKey(facebookValueKey));
    const auto names = string2Vector<std::string>(settings->getStringForKey(facebookNameKey));

    // Old versions of the app have stored values for purchases only, and no names.
    const bool hasAllValues = values.size() == indexes.size();
    auto nextValue = values.begin();
    for (size_t i = 0; i < indexes.size(); i++) {
        const bool hasValue = hasAllValues || (indexes[i] == purchaseIndex && nextValue != values.end());
        facebookQueue_.push_back(
            {indexes[i], hasValue ? *nextValue++ : 0, i < names.size() ? names[i] : noName});
    }
    if (!hasAllValues || names.size() < indexes.size())
        _saveEventIndexVector();
}

}  // namespace ad::event
