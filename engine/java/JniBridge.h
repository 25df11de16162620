#pragma once

#include <jni.h>

#include <string>

#include "engine/java/JavaCall.h"

namespace engine::java {

/// The bridge to a real Java virtual machine. Any thread may call it. A native thread is attached to the
/// machine on its first call and stays attached until it exits.
class JniBridge : public Bridge {
public:
    /// Creates a bridge that looks classes up through the class loader of `appClass`, which the app's
    /// classes share. Call it where FindClass can find that class: in JNI_OnLoad, or on the thread that
    /// created the machine.
    JniBridge(JavaVM* machine, const char* appClass);

    bool callStatic(const char* classPath, const char* method, const char* signature,
                    const std::vector<Value>& arguments, Value* result) override;

private:
    jclass findClass(JNIEnv* env, const char* classPath) const;

    JavaVM* machine_;
    jobject classLoader_ = nullptr;
    jmethodID loadClass_ = nullptr;
};

/// Converts `utf8` to a Java string and returns a local reference, which the caller owns. Malformed sequences
/// become U+FFFD.
jstring toJavaString(JNIEnv* env, const std::string& utf8);
/// Converts a Java string to UTF-8. Returns "" for null. Unpaired surrogates become U+FFFD.
std::string fromJavaString(JNIEnv* env, jstring text);

}  // namespace engine::java
