#pragma once

#include <jni.h>

#include <string>

/// The Java virtual machine that stands in for the phone's Java side. There is one per process, and it lives
/// until the process ends.
class JavaMachine {
public:
    /// Starts the virtual machine. `checked` enables its validation of JNI calls, and leaves it as little
    /// memory as a phone does. Returns false and prints an error to standard error if it cannot be started.
    static bool start(const std::string& classPath, bool checked = false);
    /// Loads the native library at `path` from the Java side, as an app does. Returns whether it was loaded.
    static bool loadLibrary(const std::string& path);
    /// Returns the JNI environment of the calling thread. If necessary, attaches the thread to the virtual
    /// machine until the thread exits. start() must have succeeded first.
    static JNIEnv* environment();
};
