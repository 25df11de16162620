#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWETextPattern.h"

#include <algorithm>

#include "engine/base/Strings.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad::event {
namespace {

/// Compiling and matching may need stack frames for each character.
constexpr size_t maxLength = 1000;

/// This is room for 700 campaigns. Each takes two kilobytes once it is compiled.
constexpr size_t longestList = 20'000;

/// Returns the parts of a list like "A|B". An expression in which "|" can mean something else is its only
/// part, and so is one with "{", which can make it far longer than it looks, and a list that is too long.
std::vector<std::string> partsOf(const std::string& expression) {
    const bool isList = expression.size() <= longestList &&
                        expression.find_first_of("([{") == std::string::npos &&
                        expression.find("\\|") == std::string::npos;
    return isList ? engine::split(expression, '|') : std::vector{expression};
}

}  // namespace

AWETextPattern::AWETextPattern(const std::string& expression) {
    const std::vector<std::string> parts = partsOf(expression);
    const bool isShort = std::all_of(parts.begin(), parts.end(),
                                     [](const std::string& part) { return part.size() <= maxLength; });
    try {
        if (isShort)
            parts_.assign(parts.begin(), parts.end());
    } catch (const std::regex_error&) {
        parts_.clear();
    }
    if (parts_.empty())
        torvex::logErrorOnce("The ad events have an invalid or too long expression: {:.100}", expression);
}

bool AWETextPattern::matches(const std::string& text) const {
    if (text.size() > maxLength)
        return false;
    try {
        return std::any_of(parts_.begin(), parts_.end(),
                           [&text](const std::regex& part) { return std::regex_match(text, part); });
    } catch (const std::regex_error&) {  // The expression is too complex for this text.
        return false;
    }
}

}  // namespace ad::event
