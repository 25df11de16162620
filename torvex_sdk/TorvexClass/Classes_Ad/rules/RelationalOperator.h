#pragma once

#include <string_view>

namespace ad {

/// Compares a figure with the value that a configuration wants of it.
using RelationalOperator = bool (*)(double figure, double value);

/// Returns the operator EQ, NE, GT, GE, LT or LE, or null if there is none of that name.
RelationalOperator findRelationalOperator(std::string_view name);

}  // namespace ad
