#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWETextPattern.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"

namespace ad::event {

/// How to find the player's weight in a table.
struct WorthWeightMode;

/// Decides how much of what the player has earned counts for a worth key. The configuration has named tables
/// of weights, and attaches them to keys together with a mode, which tells how to find the player's weight in
/// the table. Main thread only.
class WorthWeighting {
public:
    /// A table of the configuration, read in both ways that the modes need.
    struct Weights {
        explicit Weights(const nlohmann::json& params);
        Weights() = default;

        std::map<int, float> byNumber;
        std::vector<std::pair<AWETextPattern, float>> byPattern;
    };

    /// Adds a table, unless there is one of that name.
    void createWorthRightType(const std::string& name, const nlohmann::json& params);
    bool hasWorthRightType(const std::string& name) const { return types_.contains(name); }
    /// Attaches a table to a key. A table that does not exist is empty. Returns false, and does nothing, if
    /// the mode is unknown; the .cpp file lists them.
    bool addWeightKey(int key, const std::string& weightName, const std::string& modeName);
    /// Sets how the modes count days for a key. Without this call they are UTC days.
    void setTimeType(int key, TimeType type) { timeTypes_[key] = type; }
    /// Limits a key: only what is earned while its total lies between the two values, in dollars, counts. On
    /// entering the range, the whole total counts at once.
    void addTotalSentRange(int key, float lower, float upper) { ranges_[key] = {lower, upper}; }
    void clear() { *this = {}; }

    /// Returns `worth` times all weights of the key.
    float _weightTheWorth(int key, float worth) const;
    /// Returns how much of `increment`, which has raised the key's total from `before` to `after`, counts.
    /// All are in thousandths of a dollar.
    float _rangeByTotalSentWorth(int key, float increment, float before, float after) const;

private:
    struct WorthSendRange {
        float lower = 0;
        float upper = 0;
    };
    struct WeightType {
        Weights weights;
        std::map<int, const WorthWeightMode*> keys;
    };

    std::map<std::string, WeightType> types_;
    std::map<int, TimeType> timeTypes_;
    std::map<int, WorthSendRange> ranges_;
};

}  // namespace ad::event
