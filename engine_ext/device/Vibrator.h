#pragma once

#include <cstdint>
#include <string>

/// Controls the device's vibration. It is disabled by default, and ignores all requests while disabled.
class Vibrator {
public:
    static Vibrator* getInstance();

    void setEnable(bool enabled) { enabled_ = enabled; }

    // The arguments are passed on unchanged; the Java side defines their meaning.

    void vibrate(int32_t first, int32_t second);
    /// Plays one of the platform's predefined vibration effects.
    void vibrate(const std::string& name);
    void playVibrationSequence(const std::string& pattern);

private:
    Vibrator() = default;

    bool enabled_ = false;
};
