#pragma once

#include <jni.h>

#include <string>

/// The virtual machine that stands for the phone's Java side. A process has one, and it lives until the
/// process ends.
class JavaMachine {
public:
    /// Starts the machine. `checked` turns on its checks of JNI calls. Returns false, and writes why to
    /// standard error, if it cannot be started.
    static bool start(const std::string& classPath, bool checked = false);
    /// Has the Java side load the native library at `path`, as an app does. Returns whether it was loaded.
    static bool loadLibrary(const std::string& path);
    /// Returns the JNI environment of the calling thread. A thread that the machine does not know yet is
    /// attached until it ends. The machine must have been started.
    static JNIEnv* environment();
};
