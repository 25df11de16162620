/*
 * Runs a query through SQLiteManager and turns the first column of its first row into a number.
 * Both public functions share queryNumber(), which works in double and leaves the narrowing to
 * them.
 */
#include "torvex_sdk/TorvexClass/statistics/tables/TableQuery.h"

#include <algorithm>
#include <limits>

namespace {

using Value = SQLiteManager::Value;

double queryNumber(const std::string& sql, const std::vector<Value>& values, double onError) {
    const auto rows = SQLiteManager::getInstance()->selectWithValues(sql, values);
    if (!rows)
        return onError;
    if (rows->empty())
        return 0;
    const Value& value = rows->front().front();
    if (const auto* const integer = std::get_if<int64_t>(&value))
        return static_cast<double>(*integer);
    const auto* const real = std::get_if<double>(&value);
    // NULL, which AVG() and MAX() give when no row matches, ends here as 0.
    return real ? *real : 0;
}

}  // namespace

int queryInt(const std::string& sql, const std::vector<Value>& values, int onError) {
    using Limits = std::numeric_limits<int>;
    const double number = queryNumber(sql, values, onError);
    // Converting a double outside the range of int is undefined, so it is clamped first:
    // 3000000000 becomes 2147483647.
    return static_cast<int>(std::clamp<double>(number, Limits::min(), Limits::max()));
}

float queryFloat(const std::string& sql, const std::vector<Value>& values) {
    return static_cast<float>(queryNumber(sql, values, 0));
}
