#pragma once

#include <cstdint>

/// Plays the game's audio on the default sound device for this object's lifetime. It is silent if
/// there is no device.
class Speaker {
public:
    Speaker();
    /// Closes the device and waits for its audio thread to exit.
    ~Speaker();
    Speaker(const Speaker&) = delete;
    Speaker& operator=(const Speaker&) = delete;

private:
    uint32_t device_ = 0;
};
