#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/base/Strings.h"
#include "engine/math/WholeNumber.h"
#include "lumora/scripting/ScriptNumbers.h"
#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

using orv::OrvBehaviacTree;

/// More decimals than any text needs. A script could fill the memory with zeros otherwise.
constexpr int maximumDecimals = 100;

/// Returns the number with that many decimals. Further ones are cut, not rounded.
std::string formatNumber(float number, int decimals) {
    decimals = std::min(decimals, maximumDecimals);
    std::string text = engine::format("%f", static_cast<double>(number));
    const size_t point = text.find('.');
    if (decimals <= 0)
        return text.substr(0, point);
    if (point == std::string::npos)
        return text + "." + std::string(static_cast<size_t>(decimals), '0');
    text.resize(point + 1 + static_cast<size_t>(decimals), '0');
    return text;
}

float powerOfTen(float exponent) {
    return static_cast<float>(std::pow(10.0, exponent));
}

/// In the order of the numbers that scripts call them by.
constexpr float (*functions[])(float) = {
    std::fabs, std::floor, std::ceil, std::sqrt, std::sin,   std::cos, std::tan,
    std::asin, std::acos,  std::atan, std::log,  std::log10, std::exp, powerOfTen,
};

float calculate(TemporaryNumber number, int function, QuorvelErrorInfo& error) {
    if (function >= 0 && static_cast<size_t>(function) < std::size(functions))
        return functions[function](number);
    error = {QuorvelErrorInfo::parameter, engine::format("数学处理类型[%d]，我不认识", function)};
    return 0;
}

float divideForRemainder(OrvBehaviacTree& tree, const std::string& dividend, const std::string& divisor,
                         QuorvelErrorInfo& error) {
    if (const float amount = tree.getLocalTreeFloat(divisor); amount != 0)
        return std::fmod(tree.getLocalTreeFloat(dividend), amount);
    error = {QuorvelErrorInfo::parameter, "被除数不能是0，亲"};
    return 0;
}

/// Returns a random number between the two, which may be in either order.
float drawBetween(TemporaryNumber a, TemporaryNumber b) {
    const float lowest = std::min(a.value, b.value);
    const float range = std::max(a.value, b.value) - lowest;
    return static_cast<float>(std::rand() / static_cast<double>(RAND_MAX) * range + lowest);
}

}  // namespace

OperationFamily getTextOperations() {
    OperationFamily family;

    family.steps = {
        {"setLabelTitle", "setSceneLabelTitle", &QuorvelOrvManager::setLabelTitle},
        {"updateLabelPlaceHolder", "updateSceneLabelPlaceHolder",
         [](const std::string& key, const TemporaryText& first, const TemporaryText& second,
            const TemporaryText& third, const TemporaryText& fourth, QuorvelOrvManager& scene,
            QuorvelErrorInfo& error) { scene.updatePlaceHolder(key, first, second, third, fourth, error); }},
    };

    family.values = {
        {"findSubString", [](const TemporaryText& text,
                             const TemporaryText& part) { return text.find(part) != std::string::npos; }},
        {"stringEqual", [](const TemporaryText& a, const TemporaryText& b) { return a == b; }},
        {"stringLen", [](const TemporaryText& text) { return static_cast<float>(text.size()); }},
        {"stringLink", [](const TemporaryText& a, const TemporaryText& b) { return a + b; }},
        {"stringLinkMoreOperator",
         [](const TemporaryText& a, const TemporaryText& b, const TemporaryText& c, const TemporaryText& d,
            const TemporaryText& e) { return a + b + c + d + e; }},
        {"stringToFloat", readScriptNumber},
        {"floatToString", [](float number) { return engine::format("%f", static_cast<double>(number)); }},
        {"floatFormat", formatNumber},

        {"numberOperator", calculate},
        {"numModOperator", divideForRemainder},
        {"numRandOperator",
         [](TemporaryNumber number) { return std::to_string(engine::toInt(number.value + 0.5)); }},
        {"randOperator", drawBetween},
    };
    return family;
}

}  // namespace lumora
