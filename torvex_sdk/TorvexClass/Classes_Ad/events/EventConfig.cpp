#include "torvex_sdk/TorvexClass/Classes_Ad/events/EventConfig.h"

#include <algorithm>

#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad::event {

int findWord(std::span<const std::string_view> words, const std::string& word, int missing,
             std::string_view complaint) {
    const auto found = std::find(words.begin(), words.end(), word);
    if (found != words.end())
        return static_cast<int>(found - words.begin());
    if (!word.empty())
        torvex::sdkLog().error("{} {}", complaint, word);
    return missing;
}

RelationalOperator _initOperator(const Json& config) {
    const std::string name = jsonString(config, "relp");
    const RelationalOperator found = findRelationalOperator(name);
    if (!found && !name.empty())
        torvex::sdkLog().error("【AWE】无法识别的关系操作符类型！ {}", name);
    return found ? found : findRelationalOperator("EQ");
}

TimeType _initTimeType(const std::string& name) {
    constexpr std::string_view words[] = {"UTC", "LOCAL", "UTC_INSTALL"};
    return static_cast<TimeType>(
        findWord(words, name, static_cast<int>(TimeType::UTC), "【AWE】timeType设置错误！"));
}

TimeType _initTimeType(const Json& config) {
    const std::string name = jsonString(config, "timeType");
    if (!name.empty())
        return _initTimeType(name);
    return _initBool("isUTC", true, config) ? TimeType::UTC : TimeType::LOCAL;
}

}  // namespace ad::event
