/*
 * Parses script texts with strtof and strtoll, and replaces a result that does not fit by a
 * fallback value.
 */
#include "lumora/scripting/ScriptNumbers.h"

#include <cerrno>
#include <cstdlib>
#include <limits>

namespace lumora {

float readScriptNumber(const std::string& text) {
    // strtof sets errno on a range error but does not clear it on success, so an old ERANGE would
    // turn a good number into 0.
    errno = 0;
    const float number = std::strtof(text.c_str(), nullptr);
    return errno == ERANGE ? 0 : number;
}

std::optional<int32_t> readScriptInteger(const std::string& text) {
    using Limits = std::numeric_limits<int32_t>;
    char* end = nullptr;
    const long long number = std::strtoll(text.c_str(), &end, 10);
    // `end` stays at the start if no digits were read. strtoll clamps huge numbers to the limits
    // of long long, which still lie outside these.
    if (end == text.c_str() || number < Limits::min() || number > Limits::max())
        return std::nullopt;
    return static_cast<int32_t>(number);
}

}  // namespace lumora
