/*
 * Passes the engine's mix to Java on request: start() stores the callback that produces samples,
 * and mixInto() runs it piece by piece into the caller's array.
 */
#include "engine/natives/JavaAudioOutput.h"

#include <algorithm>
#include <utility>

namespace engine {

JavaAudioOutput* JavaAudioOutput::getInstance() {
    static JavaAudioOutput* const instance = [] {
        auto* const output = new JavaAudioOutput();
        installAudioOutput(output);
        return output;
    }();
    return instance;
}

void JavaAudioOutput::mixInto(JNIEnv* env, jfloatArray samples) {
    constexpr int channels = 2;
    constexpr int framesPerPiece = 1024;

    // Mixing may wait for the main thread, so it works on a copy and does not pin the Java array.
    float piece[channels * framesPerPiece] = {};
    // Samples are interleaved in pairs, so 5,001 elements give 2,500 frames, mixed as 1,024, 1,024
    // and 452.
    const int frames = samples ? env->GetArrayLength(samples) / channels : 0;
    // Held for all pieces, so once stop() returns the callback no longer runs. The callback itself
    // must not call start() or stop().
    const std::lock_guard lock(mutex_);
    for (int done = 0; done < frames; done += framesPerPiece) {
        const int count = std::min(frames - done, framesPerPiece);
        // Without a callback the piece keeps its initial zeros, which are silence.
        if (fill_)
            fill_(piece, count);
        env->SetFloatArrayRegion(samples, channels * done, channels * count, piece);
    }
}

void JavaAudioOutput::start(std::function<void(float*, int)> fill) {
    const std::lock_guard lock(mutex_);
    fill_ = std::move(fill);
}

void JavaAudioOutput::stop() {
    const std::lock_guard lock(mutex_);
    fill_ = nullptr;
}

}  // namespace engine
