#pragma once

#include <jni.h>

#include <string>

#include "engine/java/JavaCall.h"

namespace engine::java {

/// The Java side behind a real virtual machine. Calls may come from any thread; threads that the machine does
/// not know are attached for as long as they live.
class JniBridge : public Bridge {
public:
    /// Classes are looked up through the loader of `appClass`, which the app's own classes share. Called
    /// where FindClass knows that class: in JNI_OnLoad, or on the thread that made the machine.
    JniBridge(JavaVM* machine, const char* appClass);

    bool callStatic(const char* classPath, const char* method, const char* signature,
                    const std::vector<Value>& arguments, Value* result) override;

private:
    jclass findClass(JNIEnv* env, const char* classPath) const;

    JavaVM* machine_;
    jobject classLoader_ = nullptr;
    jmethodID loadClass_ = nullptr;
};

/// A Java text with the content of `utf8`; malformed sequences become U+FFFD. A local reference of the
/// caller's.
jstring toJavaString(JNIEnv* env, const std::string& utf8);
/// "" for null. Unpaired surrogates become U+FFFD.
std::string fromJavaString(JNIEnv* env, jstring text);

}  // namespace engine::java
