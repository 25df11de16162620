#pragma once

#include <cstdint>
#include <functional>

#include "engine/audio/AudioEngine.h"

/// Plays the engine's mix on the machine's sound device. Silent where there is none.
class SdlAudioOutput : public engine::AudioOutput {
public:
    ~SdlAudioOutput() override { stop(); }

    void start(std::function<void(float* samples, int frames)> fill) override;
    void stop() override;

private:
    static void callback(void* output, uint8_t* bytes, int length);

    std::function<void(float*, int)> fill_;
    uint32_t device_ = 0;
};
