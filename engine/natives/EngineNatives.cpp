// The native methods of the engine's own Java classes, and JNI_OnLoad.

#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/events/Event.h"
#include "engine/java/JavaLog.h"
#include "engine/java/JniBridge.h"
#include "engine/natives/HostSetup.h"
#include "engine/natives/JavaAudioOutput.h"
#include "engine/sprite/VideoPlayer.h"
#include "engine/ui/TextEntry.h"

using engine::EventDispatcher;
using engine::HostSetup;
using engine::Platform;
using engine::java::fromJavaString;

extern "C" {

// The VM calls this when it loads the library, before Java can call the native methods below. The
// result names the JNI version that the library needs, and the VM refuses to load a library that
// names one it does not know.
JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* machine, void*) {
    // Never destroyed: worker threads may still call Java while the process exits.
    static auto* const bridge = new engine::java::JniBridge(machine, engine::java::engineHelperClass);
    engine::java::installBridge(bridge);
    engine::java::sendLogToJava();
    return JNI_VERSION_1_6;
}

// The VM finds this function by its name, which spells the Java package, class and method.
// Renaming one side alone makes the Java call fail with an UnsatisfiedLinkError. The jclass
// parameter means that the Java method is static, as are the others here.
JNIEXPORT jboolean JNICALL Java_com_brisvale_engine_EngineRenderer_nativeSetWritableFolder(JNIEnv* env,
                                                                                           jclass,
                                                                                           jstring path) {
    return HostSetup::getInstance()->setWritableFolder(fromJavaString(env, path));
}

// After a false result an earlier successful path stays in use, so the app can try again with
// another one until the launch.
JNIEXPORT jboolean JNICALL Java_com_brisvale_engine_EngineRenderer_nativeSetAssets(JNIEnv* env, jclass,
                                                                                   jstring path) {
    return HostSetup::getInstance()->setAssets(fromJavaString(env, path));
}

// Returns null if the application object does not exist yet or if Java has no memory for the
// array, so the caller must check for it.
JNIEXPORT jintArray JNICALL Java_com_brisvale_engine_EngineRenderer_nativeGetSurfaceAttributes(JNIEnv* env,
                                                                                               jclass) {
    if (!HostSetup::getInstance()->checkStarted("nativeGetSurfaceAttributes"))
        return nullptr;
    const engine::SurfaceAttributes bits = engine::Application::getInstance()->initGLContextAttrs();
    // The array carries no names, so the Java side relies on these positions: colours and alpha at
    // 0 to 3, depth at 4 and stencil at 5.
    const jint inOrder[] = {bits.red, bits.green, bits.blue, bits.alpha, bits.depth, bits.stencil};
    const jintArray array = env->NewIntArray(std::size(inOrder));
    // A null array means that an OutOfMemoryError is pending. It is thrown once this method
    // returns, and no array function may be called before that.
    if (array)
        env->SetIntArrayRegion(array, 0, std::size(inOrder), inOrder);
    return array;
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeSetScreen(JNIEnv*, jclass,
                                                                               jfloat dotsPerInch,
                                                                               jfloat left, jfloat bottom,
                                                                               jfloat right, jfloat top) {
    Platform::setScreenDensity(dotsPerInch);
    // The insets go in the order left, bottom, right, top, which differs from the left, top,
    // right, bottom common on Android.
    Platform::setSafeAreaInsets({left, bottom, right, top});
}

// Must run on the thread where the new GL context is current, because the GL functions are loaded
// and the resources recreated right here.
JNIEXPORT jboolean JNICALL Java_com_brisvale_engine_EngineRenderer_nativeSurfaceCreated(JNIEnv*, jclass) {
    return HostSetup::getInstance()->attachContext();
}

JNIEXPORT jboolean JNICALL Java_com_brisvale_engine_EngineRenderer_nativeSurfaceChanged(JNIEnv*, jclass,
                                                                                        jint width,
                                                                                        jint height) {
    // The && keeps the size from the platform until every earlier step has succeeded. A call that
    // comes too early only logs what is missing and returns false.
    return HostSetup::getInstance()->checkReadyToLaunch() && Platform::surfaceChanged(width, height);
}

JNIEXPORT jboolean JNICALL Java_com_brisvale_engine_EngineRenderer_nativeDrawFrame(JNIEnv*, jclass) {
    // The check also counts frames for the warning about missing sound, so it must run exactly
    // once per frame.
    return HostSetup::getInstance()->checkReadyToDraw("nativeDrawFrame") && Platform::drawFrame();
}

JNIEXPORT jboolean JNICALL Java_com_brisvale_engine_EngineRenderer_nativeStepFrame(JNIEnv*, jclass,
                                                                                   jfloat seconds) {
    // Differs from nativeDrawFrame only in that the caller supplies the seconds. Both add to the
    // same count of silent frames.
    return HostSetup::getInstance()->checkReadyToDraw("nativeStepFrame") && Platform::drawFrame(seconds);
}

JNIEXPORT jboolean JNICALL Java_com_brisvale_engine_EngineRenderer_nativeIsAnimating(JNIEnv*, jclass) {
    return engine::Director::getInstance()->isAnimating();
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeMixAudio(JNIEnv* env, jclass,
                                                                              jfloatArray samples) {
    // Noted before mixing and whatever the array is, so even a pull with a null array prevents the
    // warning about missing sound.
    HostSetup::getInstance()->noteAudioPulled();
    engine::JavaAudioOutput::getInstance()->mixInto(env, samples);
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativePause(JNIEnv*, jclass) {
    Platform::enterBackground();
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeResume(JNIEnv*, jclass) {
    Platform::enterForeground();
}

// `phase` is 0 for began, 1 for moved, 2 for ended and 3 for cancelled.
JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeTouch(JNIEnv*, jclass, jint id,
                                                                           jint phase, jfloat x, jfloat y) {
    // A number outside 0 to 3 has no matching phase, so the touch is dropped without a message
    // instead of being cast to an invalid enum value.
    if (phase >= 0 && phase <= static_cast<jint>(EventDispatcher::TouchPhase::Cancelled))
        Platform::postTouch(id, static_cast<EventDispatcher::TouchPhase>(phase), x, y);
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeKeyReleased(JNIEnv*, jclass,
                                                                                 jint keyCode) {
    Platform::postKeyReleased(keyCode);
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeTextChanged(JNIEnv* env, jclass,
                                                                                 jstring text) {
    // The text is converted during the call, because the reference to the Java string is valid
    // only until this method returns.
    engine::TextEntry::postText(fromJavaString(env, text));
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeTextEnded(JNIEnv*, jclass,
                                                                               jboolean byReturn) {
    engine::TextEntry::postEnd(byReturn);
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_VideoPlayer_nativeEnded(JNIEnv*, jclass, jint video) {
    engine::VideoPlayer::postEnd(video);
}

JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineAccelerometer_onSensorChanged(JNIEnv*, jclass, jfloat x,
                                                                                    jfloat y, jfloat z,
                                                                                    jlong nanoseconds) {
    // Dividing as double keeps fractions of a second: 2,500,000,000 ns become 2.5, where an
    // integer division would give 2. A float would be too coarse for large timestamps.
    Platform::postAcceleration({x, y, z, static_cast<double>(nanoseconds) / 1e9});
}

}  // extern "C"
