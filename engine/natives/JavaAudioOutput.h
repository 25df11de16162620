#pragma once

#include <jni.h>

#include <functional>
#include <mutex>

#include "engine/audio/AudioEngine.h"

namespace engine {

/// The audio output of an app: a Java thread pulls the mix and writes it to the sound device.
class JavaAudioOutput : public AudioOutput {
public:
    /// Returns the one instance. The first call installs it as the engine's output; it is never destroyed.
    static JavaAudioOutput* getInstance();

    /// Fills `samples` with the next part of the mix, or with silence while this output is stopped. A null
    /// array is ignored, and so is the last element of an array of odd length. Any thread may call this.
    void mixInto(JNIEnv* env, jfloatArray samples);

    void start(std::function<void(float* samples, int frames)> fill) override;
    void stop() override;

private:
    JavaAudioOutput() = default;

    std::mutex mutex_;
    std::function<void(float*, int)> fill_;
};

}  // namespace engine
