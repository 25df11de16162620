#pragma once

#include <utility>

/// What the Java side knows about the device and switches on it.
class Device {
public:
    /// Two fractions of the screen, as the platform gives them; (1, 1) before API level 28.
    static std::pair<float, float> getSafeAreaPercentage();

    /// While it is on, EventListenerGyroscope hears the gyroscope.
    static void setGyroScopeEnabled(bool enabled);
    static void setGyroScopeInterval(float interval);
};
