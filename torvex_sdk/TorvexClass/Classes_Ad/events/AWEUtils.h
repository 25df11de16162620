#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>

#include <nlohmann/json_fwd.hpp>

/// What the conversion events, their conditions and their figures share. Main thread only.
namespace ad::event {

/// How days are counted, and the play time of today with them.
enum class TimeType : int32_t {
    UTC = 0,          ///< UTC days since the first launch, from 0
    LOCAL = 1,        ///< periods of 24 hours since the first launch, from 1
    UTC_INSTALL = 2,  ///< UTC days since the installation, from 0
};

/// Returns the number of the current day.
int getUserDays(TimeType type);
/// Returns whether `today` is a later day than `lastDay`, on which something was last done that may be done
/// once a day. A last day that lies ahead is one on which the device's clock was wrong: it is waited for if
/// it is near, so that nobody gains by turning the clock forward and back, but not if it is a week ahead or
/// more.
bool isNewDay(int today, int lastDay);
/// Returns whether this is the first call for `key` on the current UTC day, also after a crash. The day is
/// stored under the key.
bool isFirstToday(const std::string& key);
/// Returns the seconds or whole minutes that were played on the current day.
int todayPlaySeconds(TimeType type);
int todayPlayMinutes(TimeType type);
/// Returns on how many days the player has come to the game.
int totalLogInDays(TimeType type);
/// Returns whether any day of the table had at least that part of the play time of day 1. Neither may be
/// still to come. Days are counted in UTC from 0; only day 1 itself is a period of 24 hours since the first
/// launch unless `isDay1UTC` is set.
bool hasPlayTimeRatioOfDay1(const std::map<int, float>& ratios, bool isDay1UTC);

/// What is found out about conditions and send platforms while they are read.
struct EventKeys {
    // The worth keys and time keys that some of them use. Negative ones stand for no key.
    std::set<int> worth;
    std::set<int> time;
    /// Whether one of them is used in spite of a mistake, with which its event may be due all the time.
    bool hasMistake = false;
};

/// Returns nullopt unless the whole text is a decimal number.
std::optional<int> parseNumber(const std::string& text);
/// Return the members of an object whose names are decimal numbers, such as {"7": 1.5}. Others are skipped.
std::map<int, float> _jsonObject2IntFloatMap(const nlohmann::json& object);
std::map<int, int> _jsonObject2IntIntMap(const nlohmann::json& object);

}  // namespace ad::event
