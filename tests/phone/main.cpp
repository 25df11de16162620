// Simulates a phone: runs the Java class TestApp with the command-line arguments, and implements the native
// methods of its Screen. Only the Java side loads the product's library.

#include <memory>
#include <vector>

#include "host/JavaMachine.h"
#include "host/JavaMethod.h"
#include "host/JavaString.h"
#include "offscreen/Pixels.h"
#include "offscreen/Surface.h"

namespace {

// The one surface drawn on. It is replaced by createContext() and released at the end of main().
std::unique_ptr<offscreen::Surface> surface;

jboolean createContext(JNIEnv*, jclass, jint width, jint height) {
    // Releases the old surface before the new one is built. Assignment alone would have both alive
    // for a moment.
    surface.reset();
    surface = std::make_unique<offscreen::Surface>(width, height);
    return surface->isValid();
}

jbyteArray readPixels(JNIEnv* env, jclass, jint width, jint height) {
    const std::vector<uint8_t> pixels = offscreen::readPixels(width, height);
    const auto length = static_cast<jsize>(pixels.size());
    const jbyteArray array = env->NewByteArray(length);
    // Copies the bytes into the Java array, so the vector may go when the function returns. Java
    // bytes are signed: a channel of 255 arrives as -1.
    env->SetByteArrayRegion(array, 0, length, reinterpret_cast<const jbyte*>(pixels.data()));
    return array;
}

// A template, because the native functions differ in type while JNI takes a plain pointer. The
// signature text must therefore match the function by hand.
template <typename Function>
bool addScreenMethod(std::string name, std::string signature, Function* function) {
    JNIEnv* const env = JavaMachine::environment();
    const jclass screen = env->FindClass("com/brisvale/test/Screen");
    const JNINativeMethod method = {name.data(), signature.data(), reinterpret_cast<void*>(function)};
    return screen && env->RegisterNatives(screen, &method, 1) == JNI_OK && !env->ExceptionCheck();
}

}  // namespace

int main(int count, char** arguments) {
    constexpr int expectedCount = 5;
    // The order matters: the machine must run before methods can be registered, and both methods
    // must be in place before Java calls them. Exit code 2 means that this setup failed, 1 that
    // the play itself did.
    if (count != expectedCount || !JavaMachine::start(BRISVALE_JAVA_CLASSES, true) ||
        !addScreenMethod("createContext", "(II)Z", createContext) ||
        !addScreenMethod("readPixels", "(II)[B", readPixels))
        return 2;

    const JavaMethod play("com/brisvale/test/TestApp", "play",
                          "(Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;Ljava/lang/String;)V");
    const bool passed = play.call(JavaString(arguments[1]).get(), JavaString(arguments[2]).get(),
                                  JavaString(arguments[3]).get(), JavaString(arguments[4]).get());
    surface.reset();
    return passed ? 0 : 1;
}
