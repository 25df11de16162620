#include "torvex_sdk/TorvexClass/analytics/OrvSdkEventConfig.h"

#include "engine/files/FileUtils.h"
#include "engine_ext/texmerge/Json11Utils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/LocalTime.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/SettingsFile.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"

namespace {

constexpr char fileName[] = "sdk_event.json";

EventProperties makeBaseEventProperties(int idx) {
    const GameContext& game = GameContext::getInstance();
    return {
        {"idx", idx},
        {"mediation", ad::AdConfig::_mediation},
        {"user_id", TorvexFile::getInstance()->getRandomUUID()},
        {"time", getTime()},
        {"local_time", localTimeText()},
        {"ver", TorvexPlatform::getAppVersion()},
        {"group", game.userGroup},
        {"adGroup", game.abTestValue},
        {"group_dynamic", ad::AdConfig::_nowAdStrategyStr},
        {"use_special_bind", ad::AdConfig::_useSpecialBind},
    };
}

}  // namespace

OrvSdkEventConfig::EventList OrvSdkEventConfig::parse(const Json& file) {
    EventList list;
    mtp::json2SetString(jsonAt(file, "base_properties"), &list.baseProperties);
    for (const auto& [name, properties] : jsonObject(jsonAt(file, "activated"))) {
        std::set<std::string> allowed;
        if (mtp::json2SetString(properties, &allowed))
            list.activated[name] = std::move(allowed);
        else
            list.activated[name] = std::nullopt;
    }
    return list;
}

const OrvSdkEventConfig::EventList& OrvSdkEventConfig::eventList() {
    // Never destroyed, since events are still sent while the process ends.
    static const EventList& list = *new EventList([] {
        const bool exists = engine::FileUtils::getInstance()->isFileExist(fileName);
        TXASSERT(exists, "BigQuery事件配置文件sdk_event.json不存在", AssertLevel::Fatal);
        Json file;
        if (readSettingsFile(fileName, &file) && !jsonAt(file, "activated").is_object())
            torvex::logErrorOnce("\"{}\" activates no events, because it has no object \"activated\".",
                                 fileName);
        return parse(file);
    }());
    return list;
}

bool OrvSdkEventConfig::isSendEvent(const std::string& name) {
    return eventList().activated.contains(name);
}

void OrvSdkEventConfig::checkBaseEventProperties(const std::string& name, EventProperties& properties) {
    const EventList& list = eventList();
    const auto event = list.activated.find(name);
    if (event == list.activated.end() || !event->second)
        return;
    const std::set<std::string>& allowed = *event->second;
    std::erase_if(properties, [&](const auto& property) {
        return !allowed.contains(property.first) && !list.baseProperties.contains(property.first);
    });
}

void OrvSdkEventConfig::addBaseEventProperties(EventProperties& properties, int idx) {
    const std::set<std::string>& wanted = eventList().baseProperties;
    for (const auto& [name, value] : makeBaseEventProperties(idx)) {
        if (wanted.empty() || wanted.contains(name))
            properties.emplace(name, value);
    }
}
