/*
 * Gives scripts arithmetic, text handling and label updates. Most arguments are names of temporary
 * variables, which the bodies resolve through the ScriptCall, and results return to the expression
 * that asked for them. Bodies that need several temporaries read them in separate steps, because a
 * missing one is reported as soon as it is read. Labels are changed through the scene manager,
 * which may be that of an embedded scene.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/base/Strings.h"
#include "engine/math/WholeNumber.h"
#include "lumora/scripting/ScriptNumbers.h"
#include "lumora/scripting/operations/OperationFamilies.h"

namespace lumora {
namespace {

/// More decimals than any text needs. A script could fill the memory with zeros otherwise.
constexpr int maximumDecimals = 100;

/// Returns the number with that many decimals. Further ones are cut, not rounded.
std::string formatNumber(float number, int decimals) {
    decimals = std::min(decimals, maximumDecimals);
    // The format gives six decimals, which are then cut or padded with zeros. For 2.999 and two
    // decimals, "2.999000" has its point at index 1 and is resized to 4 characters, "2.99".
    std::string text = engine::format("%f", static_cast<double>(number));
    const size_t point = text.find('.');
    // Zero or fewer decimals drop the point as well, so 1.5 becomes "1".
    if (decimals <= 0)
        return text.substr(0, point);
    if (point == std::string::npos)
        return text + "." + std::string(static_cast<size_t>(decimals), '0');
    text.resize(point + 1 + static_cast<size_t>(decimals), '0');
    return text;
}

// The table below needs functions of one argument, so the base is fixed here. The power is
// computed in double and narrowed at the end.
float powerOfTen(float exponent) {
    return static_cast<float>(std::pow(10.0, exponent));
}

/// In the order of the numbers that scripts call them by.
constexpr float (*functions[])(float) = {
    std::fabs, std::floor, std::ceil, std::sqrt, std::sin,   std::cos, std::tan,
    std::asin, std::acos,  std::atan, std::log,  std::log10, std::exp, powerOfTen,
};

// ---- Calculations. The numbers are temporary ones.

float calculate(ScriptCall& call, const std::string& numberName, int function) {
    // Read before the function number is checked, so a missing variable is reported even if the
    // function is unknown.
    const float number = call.getNumber(numberName);
    // Valid numbers run from 0 to 13. For example, 3 selects the square root and turns 9 into 3,
    // and 13 turns 2 into 100. Inserting a function in the middle of the table would change what
    // existing scripts compute. Angles are in radians.
    if (function >= 0 && static_cast<size_t>(function) < std::size(functions))
        return functions[function](number);
    call.error = {QuorvelErrorInfo::parameter, engine::format("数学处理类型[%d]，我不认识", function)};
    return 0;
}

float divideForRemainder(ScriptCall& call, const std::string& dividend, const std::string& divisor) {
    // The divisor is read first, and if it is 0 or missing the dividend is not read at all. The
    // remainder takes the sign of the dividend: 7 and 3 give 1, -7 and 3 give -1.
    if (const float amount = call.getNumber(divisor); amount != 0)
        return std::fmod(call.getNumber(dividend), amount);
    call.error = {QuorvelErrorInfo::parameter, "被除数不能是0，亲"};
    return 0;
}

/// Returns a random number between the two, which may be in either order.
float drawBetween(ScriptCall& call, const std::string& firstName, const std::string& secondName) {
    const float first = call.getNumber(firstName);
    const float second = call.getNumber(secondName);
    const float lowest = std::min(first, second);
    const float range = std::max(first, second) - lowest;
    // The quotient runs from 0 to 1 with both ends included. For 5 and 2, the lowest is 2 and the
    // range 3, so results lie from 2 to 5. Two equal numbers give that number.
    return static_cast<float>(std::rand() / static_cast<double>(RAND_MAX) * range + lowest);
}

// ---- Texts. They are temporary ones, except where a number is converted.

bool contains(ScriptCall& call, const std::string& textName, const std::string& partName) {
    const std::string text = call.getText(textName);
    // An empty part is found in every text, so a missing part variable yields true after it has
    // been reported.
    return text.find(call.getText(partName)) != std::string::npos;
}

// Two missing variables both read as empty texts and therefore count as equal.
bool areEqual(ScriptCall& call, const std::string& firstName, const std::string& secondName) {
    const std::string text = call.getText(firstName);
    return text == call.getText(secondName);
}

std::string joinTwo(ScriptCall& call, const std::string& firstName, const std::string& secondName) {
    const std::string text = call.getText(firstName);
    return text + call.getText(secondName);
}

std::string joinFive(ScriptCall& call, const std::string& first, const std::string& second,
                     const std::string& third, const std::string& fourth, const std::string& fifth) {
    std::string joined;
    // The list is walked from first to fifth, which fixes the order of both the pieces and the
    // reports. A missing text adds nothing, and the others are still joined.
    for (const std::string* const name : {&first, &second, &third, &fourth, &fifth})
        joined += call.getText(*name);
    return joined;
}

// ---- Labels

void setTitle(ScriptCall& call, const std::string& key, const std::string& title) {
    // The title is used as the tree passes it. It is not the name of a temporary text.
    if (const QuorvelOrvManager* const scene = call.findScene())
        scene->setLabelTitle(key, title, call.error);
}

/// The contents of the placeholders are temporary texts.
void fillPlaceholders(ScriptCall& call, const std::string& key, const std::string& firstName,
                      const std::string& secondName, const std::string& thirdName,
                      const std::string& fourthName) {
    // A missing text is passed on as an empty one, so the other placeholders are still updated.
    const std::string first = call.getText(firstName);
    const std::string second = call.getText(secondName);
    const std::string third = call.getText(thirdName);
    const std::string fourth = call.getText(fourthName);
    if (const QuorvelOrvManager* const scene = call.findScene())
        scene->updatePlaceHolder(key, first, second, third, fourth, call.error);
}

}  // namespace

OperationFamily getTextOperations() {
    OperationFamily family;

    family.steps = {
        {"setLabelTitle", "setSceneLabelTitle", setTitle},
        {"updateLabelPlaceHolder", "updateSceneLabelPlaceHolder", fillPlaceholders},
    };

    family.values = {
        {"findSubString", contains},
        {"stringEqual", areEqual},
        {"stringLen",
         [](ScriptCall& call, const std::string& textName) {
             // This counts bytes, not characters: in UTF-8, most Chinese characters count as
             // three.
             return static_cast<float>(call.getText(textName).size());
         }},
        {"stringLink", joinTwo},
        {"stringLinkMoreOperator", joinFive},
        {"stringToFloat",
         [](ScriptCall& /*call*/, const std::string& text) { return readScriptNumber(text); }},
        {"floatToString", [](ScriptCall& /*call*/,
                             float number) { return engine::format("%f", static_cast<double>(number)); }},
        {"floatFormat",
         [](ScriptCall& /*call*/, float number, int decimals) { return formatNumber(number, decimals); }},

        {"numberOperator", calculate},
        {"numModOperator", divideForRemainder},
        {"numRandOperator",
         [](ScriptCall& call, const std::string& numberName) {
             // Nothing random is drawn here. The half is added before the conversion to a whole
             // number, so 2.6 is converted as 3.1. The result is a text, not a number.
             return std::to_string(engine::toInt(call.getNumber(numberName) + 0.5));
         }},
        {"randOperator", drawBetween},
    };
    return family;
}

}  // namespace lumora
