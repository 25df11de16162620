#pragma once

#include <utility>

/// Device properties and sensor controls, provided by the Java side.
class Device {
public:
    /// Returns the safe area as two fractions of the screen, exactly as the platform reports them. Returns
    /// (1, 1) below API level 28.
    static std::pair<float, float> getSafeAreaPercentage();

    /// Turns the gyroscope on or off. While it is on, each EventListenerGyroscope receives its readings.
    static void setGyroScopeEnabled(bool enabled);
    static void setGyroScopeInterval(float interval);
};
