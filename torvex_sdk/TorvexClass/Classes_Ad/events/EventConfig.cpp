/*
 * Turns members of a configuration object into numbers, flags, operators and ways to count days.
 * The readers of plain values first report a member that must exist and then read it with the
 * fallback, so the caller gets a value in either case. Words are matched against a list, and their
 * position there becomes the result.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"

#include <algorithm>
#include <optional>

#include <fmt/format.h>

namespace ad::event {

int _initInt(std::string_view key, int fallback, const SettingsNode& config, bool isNeeded) {
    if (isNeeded)
        config.require(key);
    return config.getInt(key, fallback);
}

float _initFloat(std::string_view key, float fallback, const SettingsNode& config, bool isNeeded) {
    if (isNeeded)
        config.require(key);
    return static_cast<float>(config.getDouble(key, fallback));
}

bool _initBool(std::string_view key, bool fallback, const SettingsNode& config, bool isNeeded) {
    if (isNeeded && !SettingsNode::isFlag(jsonAt(config.json(), key)))
        config.tolerate(fmt::format("\"{}\" is not true or false", key));
    return config.getBool(key, fallback);
}

bool isEmptyList(const SettingsNode& config) {
    return config.json().is_array() && config.json().empty();
}

int findWord(std::span<const std::string_view> words, const SettingsNode& config, int missing) {
    const auto positionOf = [words](const std::string& word) {
        const auto found = std::find(words.begin(), words.end(), word);
        // Position 0 is a real match, so a miss needs an empty optional to be told apart from it.
        return found != words.end() ? std::optional(static_cast<int>(found - words.begin())) : std::nullopt;
    };
    return config.lookUp(positionOf).value_or(missing);
}

RelationalOperator _initOperator(const SettingsNode& config) {
    const RelationalOperator found = config.at("relp").lookUp(findRelationalOperator);
    // The lookup gives a result that tests as false if it finds no operator, and EQ takes its
    // place.
    return found ? found : findRelationalOperator("EQ");
}

TimeType _initTimeType(const SettingsNode& config) {
    constexpr std::string_view words[] = {"UTC", "LOCAL", "UTC_INSTALL"};
    const TimeType older = config.getBool("isUTC", true) ? TimeType::UTC : TimeType::LOCAL;
    const SettingsNode type = config.at("timeType");
    if (!type.json().is_null() && !type.json().is_string())
        type.logUnknown(type.json());
    if (jsonString(type.json()).empty())
        return older;
    // The position is cast to the enum, so the words must keep the order of TimeType: "LOCAL" is
    // at position 1 here. A word that is not in the list gives UTC, even if "isUTC" is false.
    return static_cast<TimeType>(findWord(words, type, static_cast<int>(TimeType::UTC)));
}

}  // namespace ad::event
