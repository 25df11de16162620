#pragma once

#include <cstdint>
#include <string>

/// Lets the device vibrate. Off at first; while it is off, every request does nothing.
class Vibrator {
public:
    static Vibrator* getInstance();

    void setEnable(bool enabled) { enabled_ = enabled; }

    // What the arguments mean is up to the Java side.

    void vibrate(int32_t first, int32_t second);
    /// One of the platform's own vibrations.
    void vibrate(const std::string& name);
    void playVibrationSequence(const std::string& pattern);

private:
    Vibrator() = default;

    bool enabled_ = false;
};
