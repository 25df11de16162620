#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWETextPattern.h"

#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad::event {
namespace {

/// Compiling and matching may need stack frames for each character.
constexpr size_t maxLength = 1000;

}  // namespace

AWETextPattern::AWETextPattern(const std::string& expression) {
    try {
        if (expression.size() <= maxLength)
            regex_.emplace(expression);
    } catch (const std::regex_error&) {
        regex_.reset();
    }
    if (!regex_)
        torvex::logErrorOnce("The ad events have an invalid expression: {:.100}", expression);
}

bool AWETextPattern::matches(const std::string& text) const {
    if (!regex_ || text.size() > maxLength)
        return false;
    try {
        return std::regex_match(text, *regex_);
    } catch (const std::regex_error&) {  // The expression is too complex for this text.
        return false;
    }
}

}  // namespace ad::event
