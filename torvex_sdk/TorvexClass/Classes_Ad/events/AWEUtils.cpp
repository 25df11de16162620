#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWEUtils.h"

#include <algorithm>
#include <charconv>
#include <sstream>
#include <type_traits>

#include "torvex_sdk/TorvexClass/statistics/GameTimeDataMonitor.h"
#include "torvex_sdk/TorvexClass/statistics/user/GTUser.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace ad::event {
namespace {

constexpr char separator = '*';

/// Returns a text as it stands in a list. Only one that could be misread there is encoded.
std::string toPart(const std::string& text) {
    const bool isClear = text.find(separator) == std::string::npos && text.find('%') == std::string::npos;
    return isClear ? text : UrlEncodeHelper::url_encode(text);
}

/// Reverses toPart(). Older versions of the app have stored all texts as they are.
std::string fromPart(const std::string& part) {
    const std::string text = UrlEncodeHelper::url_decode(part);
    return toPart(text) == part ? text : part;
}

}  // namespace

TimeType _initTimeType(const std::string& name) {
    if (name == "LOCAL")
        return TimeType::LOCAL;
    return name == "UTC_INSTALL" ? TimeType::UTC_INSTALL : TimeType::UTC;
}

int getUserDays(TimeType type) {
    const TorvexTool* const tool = TorvexTool::getInstance();
    switch (type) {
        case TimeType::LOCAL:
            return tool->getIntervalDayForFirstLaunch();
        case TimeType::UTC_INSTALL:
            return tool->getIntervalDayForInstall();
        case TimeType::UTC:
            break;
    }
    return tool->getIntervalDayForFirstLaunchUTC();
}

int todayPlaySeconds(TimeType type) {
    return type == TimeType::LOCAL ? gtuser2::GTUser::getInstance()->getTodayGameTime()
                                   : GameTimeDataMonitor::getInstance()->getTodayPlayTimeSecUTC();
}

int todayPlayMinutes(TimeType type) {
    return todayPlaySeconds(type) / 60;
}

int totalLogInDays(TimeType type) {
    return GameTimeDataMonitor::getInstance()->getTotalLoginDays(type != TimeType::LOCAL);
}

bool hasPlayTimeRatioOfDay1(const std::map<int, float>& ratios, bool isDay1UTC) {
    const GameTimeDataMonitor* const monitor = GameTimeDataMonitor::getInstance();
    const auto day1 = static_cast<float>(monitor->getPlayTimeInDaySec(1, isDay1UTC));
    return std::any_of(ratios.begin(), ratios.end(), [&](const auto& entry) {
        const auto& [day, ratio] = entry;
        return ratio * day1 <= static_cast<float>(monitor->getPlayTimeInDaySec(day, true));
    });
}

std::optional<int> parseNumber(const std::string& text) {
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && rest == end ? std::optional(number) : std::nullopt;
}

std::map<int, float> _jsonObject2IntFloatMap(const Json& object) {
    std::map<int, float> numbers;
    for (const auto& [name, value] : jsonObject(object)) {
        if (const std::optional<int> number = parseNumber(name))
            numbers[*number] = static_cast<float>(jsonDouble(value));
    }
    return numbers;
}

std::map<int, int> _jsonObject2IntIntMap(const Json& object) {
    std::map<int, int> numbers;
    for (const auto& [name, value] : jsonObject(object)) {
        if (const std::optional<int> number = parseNumber(name))
            numbers[*number] = jsonInt(value);
    }
    return numbers;
}

template <typename T>
std::vector<T> string2Vector(const std::string& text) {
    std::vector<T> values;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, separator);) {
        if constexpr (std::is_same_v<T, std::string>) {
            values.push_back(fromPart(part));
        } else {
            T value{};
            std::istringstream(part) >> value;
            values.push_back(value);
        }
    }
    return values;
}

template <typename T>
std::string vector2StringNoParen(const std::vector<T>& values) {
    std::ostringstream text;
    for (size_t i = 0; i < values.size(); i++) {
        if (i > 0)
            text << separator;
        if constexpr (std::is_same_v<T, std::string>)
            text << toPart(values[i]);
        else
            text << values[i];
    }
    return text.str();
}

template std::vector<int> string2Vector(const std::string&);
template std::vector<float> string2Vector(const std::string&);
template std::vector<std::string> string2Vector(const std::string&);
template std::string vector2StringNoParen(const std::vector<int>&);
template std::string vector2StringNoParen(const std::vector<float>&);
template std::string vector2StringNoParen(const std::vector<std::string>&);

}  // namespace ad::event
