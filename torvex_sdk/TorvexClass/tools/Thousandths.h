#pragma once

#include "torvex_sdk/TorvexClass/tools/Json.h"

/// Returns 1000 times the amount, cut to a whole number and limited to the range of an int. Reports have
/// prices and sums of money in this form.
inline int toThousandths(float amount) {
    // Single precision matters here: it turns 0.29 into 290, and double precision would give 289.
    const float product = amount * 1000;
    return jsonInt(product);
}
