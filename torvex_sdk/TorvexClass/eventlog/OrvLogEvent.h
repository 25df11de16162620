#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/analytics/EventProperties.h"

namespace orvlog {

/// One record of the event log: a numbered event, whose properties are all texts. Main thread only, but for
/// makeEventFromString() and toString().
struct OrvLogEvent {
    uint32_t number = 0;   ///< counts the records of this install
    std::string document;  ///< the properties, as a JSON object on one line

    /// Reads what the records need. Must be called once, before a new record is made.
    static void initInSingleThread();

    /// Returns the number of the newest record of this install.
    static uint32_t newestNumber();

    /// Makes a new record of an event that has all its properties. Numbers are written as texts.
    static OrvLogEvent makeEventFromFirebase(const std::string& name, const EventProperties& properties);
    /// Makes a new record and adds the time, the player and the app.
    static OrvLogEvent makeEvent(const std::string& name,
                                 const std::map<std::string, std::string>& properties);

    /// Convert a record to a stored line and back.
    std::string toString() const { return std::to_string(number) + "|" + document; }
    static OrvLogEvent makeEventFromString(const std::string& line);
};

using OrvEventList = std::vector<OrvLogEvent>;

}  // namespace orvlog
