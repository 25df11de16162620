/*
 * Drives the game by calling static Java methods, looked up by class, name and signature. start()
 * must succeed before anything else here, because each lookup needs the virtual machine and the
 * native methods need the library. After that come the buffer sizes, the launch in a GL context,
 * and then frames, input and audio. Methods called repeatedly keep their lookup in a
 * function-local static, while those used during startup look it up on the spot.
 */
#include "host/GameLibrary.h"

#include <algorithm>

#include "host/JavaMachine.h"
#include "host/JavaMethod.h"
#include "host/JavaString.h"

namespace {

constexpr const char* renderer = "com/brisvale/engine/EngineRenderer";
constexpr jint backKey = 6;

bool setPath(const char* method, const std::string& path) {
    // The temporary string lives until the end of the full expression, so its reference is valid
    // throughout the call.
    return JavaMethod(renderer, method, "(Ljava/lang/String;)Z").callBool(JavaString(path).get());
}

bool surfaceChanged(int width, int height) {
    static const JavaMethod method(renderer, "nativeSurfaceChanged", "(II)Z");
    return method.callBool(width, height);
}

}  // namespace

bool GameLibrary::start(const std::string& dataFolder, const std::string& assets) {
    // The chain stops at the first step that fails. Its order matters: the library needs the
    // virtual machine, the native methods need the library, and both folders are set before
    // nativeStart runs.
    return JavaMachine::start(BRISVALE_JAVA_CLASSES) && JavaMachine::loadLibrary(BRISVALE_LIBRARY) &&
           setPath("nativeSetWritableFolder", dataFolder) && setPath("nativeSetAssets", assets) &&
           JavaMethod("common/platform", "openStore", "(Ljava/lang/String;)V")
               .call(JavaString(dataFolder).get()) &&
           JavaMethod(renderer, "nativeStart", "()V").call();
}

GameLibrary::BufferBits GameLibrary::getBufferBits() {
    constexpr jsize depthIndex = 4;
    constexpr jsize stencilIndex = 5;

    BufferBits bits;
    const JavaMethod method(renderer, "nativeGetSurfaceAttributes", "()[I");
    // If the call fails or returns null, both sizes stay 0. The array must have at least six
    // elements, or reading index 5 raises a Java exception.
    if (const auto attributes = static_cast<jintArray>(method.callObject())) {
        JNIEnv* const env = JavaMachine::environment();
        env->GetIntArrayRegion(attributes, depthIndex, 1, &bits.depth);
        env->GetIntArrayRegion(attributes, stencilIndex, 1, &bits.stencil);
        // Native code on an attached thread does not return to Java, which would free local
        // references, so they are deleted by hand.
        env->DeleteLocalRef(attributes);
    }
    return bits;
}

bool GameLibrary::launch(int width, int height, const ScreenEdges& edges) {
    constexpr float dotsPerInch = 160;
    if (!JavaMethod(renderer, "nativeSurfaceCreated", "()Z").callBool())
        return false;
    // The density and the edges are passed before the size, so they are known when the game
    // handles its first surfaceChanged().
    JavaMethod(renderer, "nativeSetScreen", "(FFFFF)V")
        .call(dotsPerInch, 0.0f, edges.gestureBar, 0.0f, edges.notch);
    return surfaceChanged(width, height);
}

void GameLibrary::resize(int width, int height) {
    surfaceChanged(width, height);
}

bool GameLibrary::drawFrame() {
    static const JavaMethod method(renderer, "nativeDrawFrame", "()Z");
    return method.callBool();
}

bool GameLibrary::stepFrame(float seconds) {
    static const JavaMethod method(renderer, "nativeStepFrame", "(F)Z");
    return method.callBool(seconds);
}

bool GameLibrary::isAnimating() {
    static const JavaMethod method(renderer, "nativeIsAnimating", "()Z");
    return method.callBool();
}

void GameLibrary::pause() {
    static const JavaMethod method(renderer, "nativePause", "()V");
    method.call();
}

void GameLibrary::resume() {
    static const JavaMethod method(renderer, "nativeResume", "()V");
    method.call();
}

void GameLibrary::touch(int finger, TouchPhase phase, float x, float y) {
    // The phase travels as its position in the enum: Began is 0, Moved 1 and Ended 2. Reordering
    // TouchPhase would change what the Java side receives.
    static const JavaMethod method(renderer, "nativeTouch", "(IIFF)V");
    method.call(finger, static_cast<jint>(phase), x, y);
}

void GameLibrary::releaseBackKey() {
    static const JavaMethod method(renderer, "nativeKeyReleased", "(I)V");
    method.call(backKey);
}

void GameLibrary::mixAudio(std::span<float> samples) {
    static const JavaMethod method(renderer, "nativeMixAudio", "([F)V");
    JNIEnv* const env = JavaMachine::environment();
    const auto length = static_cast<jsize>(samples.size());
    // Java cannot write into the caller's memory, so the block is mixed into a Java array and
    // copied back.
    const jfloatArray array = env->NewFloatArray(length);
    // If there is no array or the call throws, the block becomes silence instead of whatever the
    // buffer held before.
    if (array && method.call(array))
        env->GetFloatArrayRegion(array, 0, length, samples.data());
    else
        std::fill(samples.begin(), samples.end(), 0.0f);
    // An audio thread stays attached between blocks, so without this its local references would
    // grow with each one.
    env->DeleteLocalRef(array);
}
