#pragma once

#include <map>
#include <string>

#include "torvex_sdk/TorvexClass/analytics/AnaLogEventType.h"
#include "torvex_sdk/TorvexClass/analytics/EventProperties.h"

/// The event log: the SDK's second analytics channel. It keeps a record of each event, on the disk while it
/// cannot be sent, and uploads the records in batches to a cloud logging service. The section [OrvGoolgLog]
/// of "app.txt" switches it on, and must name the services that it needs. While it is off, nothing here has
/// any effect. Main thread only.
namespace orvlog {

/// Return whether the event log is on. The first call of either starts it, so the SDK's user group must be
/// known by then.
bool confirmLoggingState();
bool isLoggingOpen();

/// Records an analytics event with its complete properties. Some types are uploaded at once, and the
/// configuration may restrict the log to a few types.
void sendFirebaseEvent(const std::string& name, orvAnalytics::ANA_LOG_EVENT_TYPE type,
                       const EventProperties& properties);

/// Record an event of the caller's own, together with the time, the player and the app.
void sendEvent(const std::string& name);
void sendEvent(const std::string& name, const std::map<std::string, std::string>& properties);

/// Must be called when the game leaves the screen, so that no record is lost if the process is killed, and
/// when it comes back.
void onPause();
void onResume();

/// Return values for the properties "timestamp" and "insertId", which the logging service takes as the time
/// and the unique id of a record: "2023-11-15T12:00:00Z" and "20231115T120000-12345".
std::string generateZuluTimeStamp();
std::string generateEventId();

}  // namespace orvlog
