/*
 * Builds report texts with semicolons between fields and commas only inside the bracketed lists.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/RequestInfo.h"

#include <fmt/format.h>

namespace ad {

std::string RequestInfo::formatInfo2String() const {
    return fmt::format("{:.4f};{};{};{};{};{}", price, vector2String(firstList), vector2String(secondList),
                       strategy, firstValue, secondValue);
}

std::string vector2String(const std::vector<int>& list) {
    return fmt::format("[{}]", fmt::join(list, ","));
}

std::string vector2String(const std::vector<float>& list) {
    // The format applies to each number: 0.5 and 2 give "[0.5,2]".
    return fmt::format("[{:g}]", fmt::join(list, ","));
}

}  // namespace ad
