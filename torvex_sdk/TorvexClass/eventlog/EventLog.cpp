/*
 * Decides once per run whether the event log is on, and passes events to OrvEventLogger only if it
 * is. Every entry point that records or flushes asks isLoggingOpen() first, and the first such
 * call reads the configuration, opens the storage and starts the helpers. The three flags hold the
 * result, so a later change of the configuration has no effect in this run. The generators of time
 * stamps and ids work without that state.
 */
#include "torvex_sdk/TorvexClass/eventlog/EventLog.h"

#include <fmt/chrono.h>

#include <random>
#include <set>
#include <utility>

#include "engine/files/FileUtils.h"
#include "engine/schedule/Clock.h"
#include "kvstore/Store.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventLogger.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvEventStorage.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogEvent.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogRequestHandle.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogTokenHandle.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace orvlog {
namespace {

using orvAnalytics::ANA_LOG_EVENT_TYPE;

/// These are uploaded at once.
const std::set<ANA_LOG_EVENT_TYPE> immediateFlushTypes{
    orvAnalytics::ANA_kRegistUser, orvAnalytics::ANA_kUpdateCountry, orvAnalytics::ANA_kUpdateUser};
/// A filtered log has only these, and uploads each of them at once.
const std::set<ANA_LOG_EVENT_TYPE> filterPassTypes{orvAnalytics::ANA_kRegistUser,
                                                   orvAnalytics::ANA_kOrvGeneralEvent_5Mins_Ad_Shows};

bool isInitCompleted = false;
bool isOpenLogging = false;
bool isfiltered = false;

void initReadConfig() {
    const TorvexAppConfig& config = *TorvexAppConfig::getInstance();
    const std::string type = config.getLoggingType();
    const bool isForLog = type == "logging_all";
    // An unknown type is only logged. Like the two firebase types, it asks the configuration with
    // false.
    if (!type.empty() && !isForLog && type != "firebase_all" && type != "firebase_watch")
        torvex::logErrorOnce("\"app.txt\": [OrvGoolgLog] has the unknown type \"{}\".", type);
    isOpenLogging = config.isLoggingOpen(isForLog);
    isfiltered = config.isLoggingFilterOrNot(false);
}

/// Returns whether the configuration has all that an upload needs, and logs what is missing.
bool canUpload() {
    const TorvexAppConfig& config = *TorvexAppConfig::getInstance();
    const std::pair<const char*, std::string> settings[] = {
        {"project_id", config.getLoggingProjectId()}, {"upload_url", config.getLoggingUploadUrl()},
        {"token_url", config.getLoggingTokenUrl()},   {"token_letters", config.getLoggingTokenLetters()},
        {"token_key", config.getLoggingTokenKey()},
    };
    bool isComplete = true;
    for (const auto& [key, value] : settings) {
        if (!value.empty())
            continue;
        torvex::logErrorOnce(
            "\"app.txt\": The event log is off, because [OrvGoolgLog] has no \"{}\" that it can use.", key);
        // The loop goes on, so that it looks at all five settings and not just at the first gap.
        isComplete = false;
    }
    return isComplete;
}

void _initializeInSingleThread() {
    initReadConfig();
    // canUpload() runs only if the log is switched on, so a log that is meant to be off reports no
    // missing settings.
    isOpenLogging = isOpenLogging && canUpload();
    if (!isOpenLogging)
        return;
    // This counts only if no storage space is open, which has done the same.
    kv::initialize(engine::FileUtils::getInstance()->getWritablePath(), kv::LogLevel::Info);
    // Without a store the log goes off before any of the helpers below is started.
    if (!OrvEventStorage::store()) {
        isOpenLogging = false;
        return;
    }
    OrvLogEvent::initInSingleThread();
    OrvEventLogger::getInstance();
    OrvLogTokenHandle::initInSingleThread();
    OrvLogRequestHandle::initInSingleThread();
}

}  // namespace

bool confirmLoggingState() {
    if (!isInitCompleted) {
        // Set before the start, so that a call from within it returns the current state and does
        // not start everything again.
        isInitCompleted = true;
        _initializeInSingleThread();
    }
    return isOpenLogging;
}

bool isLoggingOpen() {
    return confirmLoggingState();
}

void sendFirebaseEvent(const std::string& name, ANA_LOG_EVENT_TYPE type, const EventProperties& properties) {
    // isLoggingOpen() must come first, because its first call also sets `isfiltered`.
    if (!isLoggingOpen() || (isfiltered && !filterPassTypes.contains(type)))
        return;
    OrvEventLogger::getInstance()->trackFirebaseEvent(name, properties);
    // ANA_kOrvGeneralEvent_5Mins_Ad_Shows is flushed at once only in a filtered log.
    // ANA_kUpdateUser is flushed at once in a full log and dropped by a filtered one.
    if (isfiltered || immediateFlushTypes.contains(type))
        OrvEventLogger::getInstance()->forcedFlush();
}

void sendEvent(const std::string& name) {
    sendEvent(name, {});
}

void sendEvent(const std::string& name, const std::map<std::string, std::string>& properties) {
    // The filter is not asked here, so the caller's own events are recorded in a filtered log too.
    if (isLoggingOpen())
        OrvEventLogger::getInstance()->trackEvent(name, properties);
}

void onPause() {
    if (isLoggingOpen())
        OrvEventLogger::getInstance()->onPause();
}

void onResume() {
    if (isLoggingOpen())
        OrvEventLogger::getInstance()->onResume();
}

std::string generateZuluTimeStamp() {
    // The time is taken in UTC, as the "Z" at its end states.
    return fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(engine::wallTime()));
}

std::string generateEventId() {
    // Seeded once per run. The number after the time tells apart ids of the same second, and its
    // range keeps it at five digits.
    static std::mt19937 generator{std::random_device("/dev/urandom")()};
    std::uniform_int_distribution<int> number(10000, 99999);
    return fmt::format("{:%Y%m%dT%H%M%S}-{}", fmt::gmtime(engine::wallTime()), number(generator));
}

}  // namespace orvlog
