#include "lumora/scripting/ScriptNumbers.h"

#include <algorithm>
#include <cerrno>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace lumora {

float readScriptNumber(const std::string& text) {
    errno = 0;
    const float number = std::strtof(text.c_str(), nullptr);
    return errno == ERANGE ? 0 : number;
}

std::optional<int32_t> readScriptInteger(const std::string& text) {
    using Limits = std::numeric_limits<int32_t>;
    char* end = nullptr;
    const long long number = std::strtoll(text.c_str(), &end, 10);
    if (end == text.c_str() || number < Limits::min() || number > Limits::max())
        return std::nullopt;
    return static_cast<int32_t>(number);
}

int32_t cutScriptNumber(double number) {
    using Limits = std::numeric_limits<int32_t>;
    if (std::isnan(number))
        return 0;
    return static_cast<int32_t>(std::clamp<double>(number, Limits::min(), Limits::max()));
}

}  // namespace lumora
