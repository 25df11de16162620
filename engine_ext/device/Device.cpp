/*
 * Forwards safe area and gyroscope requests to static methods of a Java helper class.
 */
#include "engine_ext/device/Device.h"

#include "engine/java/JavaCall.h"

using namespace engine::java;

std::pair<float, float> Device::getSafeAreaPercentage() {
    constexpr int firstLevelWithCutouts = 28;
    // Older systems are not asked for the safe area and report the full screen, as 1 and 1.
    if (callInt(engineHelperClass, "getApiLevel") < firstLevelWithCutouts)
        return {1, 1};
    const std::vector<float> fractions = callFloats(engineHelperClass, "GetSafeAreaPercentage");
    // Fewer than two values also count as the full screen.
    return fractions.size() < 2 ? std::pair(1.0f, 1.0f) : std::pair(fractions[0], fractions[1]);
}

void Device::setGyroScopeEnabled(bool enabled) {
    callVoid(engineHelperClass, enabled ? "enableGyroScope" : "disableGyroScope");
}

void Device::setGyroScopeInterval(float interval) {
    callVoid(engineHelperClass, "setGyroScopeInterval", {interval});
}
