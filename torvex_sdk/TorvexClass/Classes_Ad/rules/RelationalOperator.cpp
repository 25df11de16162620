/*
 * Finds an operator by its exact name in a constant table of lambdas, which capture nothing and so
 * convert to plain function pointers that stay valid for the whole run of the program.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/RelationalOperator.h"

namespace ad {
namespace {

struct NamedOperator {
    std::string_view name;
    RelationalOperator holds;
};

constexpr NamedOperator operators[] = {
    {"EQ", [](double figure, double value) { return figure == value; }},
    {"NE", [](double figure, double value) { return figure != value; }},
    {"GT", [](double figure, double value) { return figure > value; }},
    {"GE", [](double figure, double value) { return figure >= value; }},
    {"LT", [](double figure, double value) { return figure < value; }},
    {"LE", [](double figure, double value) { return figure <= value; }},
};

}  // namespace

RelationalOperator findRelationalOperator(std::string_view name) {
    for (const NamedOperator& candidate : operators)
        if (candidate.name == name)
            return candidate.holds;
    // The names are case-sensitive, so "gt" ends here too.
    return nullptr;
}

}  // namespace ad
