/*
 * Makes the numbered records and converts them from stored lines. Each new record takes the next
 * value of a counter that is also written to the key-value store, and holds its properties as
 * compact JSON text. initInSingleThread() must come first, because it loads the counter and the
 * texts that makeEvent() adds.
 */
#include "torvex_sdk/TorvexClass/eventlog/OrvLogEvent.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/Strings.h"
#include "engine/schedule/Clock.h"
#include "kvstore/Store.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"
#include "torvex_sdk/TorvexClass/game/GameContext.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/LocalTime.h"

namespace orvlog {
namespace {

constexpr const char* counterKey = "orv_google_log_count";

uint32_t counter = 0;

/// What makeEvent() adds to each record.
std::string userId, version, package, group;

uint32_t takeNumber() {
    // Written for each record, so the next run continues the count. The queue, the storage and the
    // upload tell records apart by number alone; a number used twice would make one of them vanish
    // as a duplicate.
    OrvEventStorage::store()->setUInt32(counterKey, ++counter);
    return counter;
}

std::string textOf(const Json& value) {
    if (value.is_boolean())
        return value.get<bool>() ? "1" : "0";
    if (!value.is_number())
        return jsonString(value);
    const int whole = jsonInt(value);
    const double number = jsonDouble(value);
    // A number that equals its int value gets no decimals, so 3 becomes "3". Others get six: 2.5
    // becomes "2.500000", and 3000000000, which no int can hold, becomes "3000000000.000000".
    return number == whole ? std::to_string(whole) : engine::format("%.6f", number);
}

}  // namespace

void OrvLogEvent::initInSingleThread() {
    // A disk that was full may have refused the counter, and later taken the records.
    counter = std::max(OrvEventStorage::store()->getUInt32(counterKey), OrvEventStorage::newestNumber());
    userId = TorvexFile::getInstance()->getRandomUUID();
    version = std::to_string(TorvexPlatform::getAppVersion());
    package = TorvexPlatform::getPackageName();
    group = std::to_string(GameContext::getInstance().userGroup);
}

uint32_t OrvLogEvent::newestNumber() {
    return counter;
}

OrvLogEvent OrvLogEvent::makeEventFromFirebase(const std::string& name, const EventProperties& properties) {
    const uint32_t number = takeNumber();
    OrderedJson document{{"event_name", name}, {"orv_idx", std::to_string(number)}};
    for (const auto& [key, value] : properties)
        document[key] = textOf(value);
    return {number, compactJsonText(document)};
}

OrvLogEvent OrvLogEvent::makeEvent(const std::string& name,
                                   const std::map<std::string, std::string>& properties) {
    const uint32_t number = takeNumber();
    OrderedJson document{{"event_name", name}};
    for (const auto& [key, value] : properties)
        document[key] = value;
    // Set after the properties, so these fields replace properties of the same name.
    document["local_time"] = localTimeText();
    document["orv_idx"] = std::to_string(number);
    document["time"] = std::to_string(engine::wallTime());
    document["user_id"] = userId;
    document["ver"] = version;
    document["pkg_n"] = package;
    document["group"] = group;
    document["plt"] = "Android";
    return {number, compactJsonText(document)};
}

OrvLogEvent OrvLogEvent::makeEventFromString(const std::string& line) {
    // Without a "|", the whole line stands for both parts.
    const size_t document = line.find('|') + 1;
    // For "7|{}" the first "|" is at 1, so the document starts at 2, and strtoul() stops at the
    // "|" with 7. Any later "|" belongs to the document.
    return {static_cast<uint32_t>(std::strtoul(line.c_str(), nullptr, 10)), line.substr(document)};
}

}  // namespace orvlog
