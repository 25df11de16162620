#include "torvex_sdk/TorvexClass/eventlog/EventLog.h"

namespace orvlog {

bool confirmLoggingState() {
    return false;
}

bool isLoggingOpen() {
    return confirmLoggingState();
}

void sendFirebaseEvent(const std::string& /*name*/, orvAnalytics::ANA_LOG_EVENT_TYPE /*type*/,
                       const EventProperties& /*properties*/) {}

void sendEvent(const std::string& name) {
    sendEvent(name, {});
}

void sendEvent(const std::string& /*name*/, const std::map<std::string, std::string>& /*properties*/) {}

void onPause() {}

void onResume() {}

}  // namespace orvlog
