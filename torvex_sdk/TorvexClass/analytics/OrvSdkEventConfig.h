#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>

#include "torvex_sdk/TorvexClass/analytics/EventProperties.h"

/// The SDK's event list, "sdk_event.json": which analytics events may be sent, and with which properties. The
/// file is read once, on first use; without it no event is activated. Main thread only.
class OrvSdkEventConfig {
public:
    /// Returns whether the list activates the event.
    static bool isSendEvent(const std::string& name);

    /// Removes the properties that the list does not allow for this event. An event without an entry of its
    /// own keeps them all.
    static void checkBaseEventProperties(const std::string& name, EventProperties& properties);

    /// Adds the properties that describe the player and the app, as far as the list asks for them. A property
    /// that the event already has keeps its value. `idx` is the event's number.
    static void addBaseEventProperties(EventProperties& properties, int idx);

    /// What an event list says.
    struct EventList {
        /// The names of the base properties to add. If it is empty, all are added.
        std::set<std::string> baseProperties;
        /// The events that may be sent. Those with a set keep only the properties that it names.
        std::map<std::string, std::optional<std::set<std::string>>> activated;
    };
    /// Reads the content of an event list. Damaged or missing parts count as empty.
    static EventList parse(const nlohmann::json& file);

private:
    static const EventList& eventList();
};
