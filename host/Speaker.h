#pragma once

#include <cstdint>

/// Plays the game's sound on the machine's sound device while it lives. Without a device it stays silent.
class Speaker {
public:
    Speaker();
    /// Waits until the device's thread has ended.
    ~Speaker();
    Speaker(const Speaker&) = delete;
    Speaker& operator=(const Speaker&) = delete;

private:
    uint32_t device_ = 0;
};
