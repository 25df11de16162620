#pragma once

#include <jni.h>

#include "host/JavaMachine.h"

/// A static method of a Java class. Any thread may call it, with arguments of JNI's types. If the method is
/// missing or throws, the exception is written to standard error and the call returns false or null.
class JavaMethod {
public:
    /// Looks the method up. Its class stays loaded for the rest of the process.
    JavaMethod(const char* classPath, const char* name, const char* signature);

    /// Calls a void method. Returns whether it completed.
    template <typename... Arguments>
    bool call(Arguments... arguments) const {
        if (id_)
            JavaMachine::environment()->CallStaticVoidMethod(class_, id_, arguments...);
        return id_ && !reportException();
    }

    /// Calls a boolean method and returns its result.
    template <typename... Arguments>
    bool callBool(Arguments... arguments) const {
        const bool result =
            id_ && JavaMachine::environment()->CallStaticBooleanMethod(class_, id_, arguments...);
        return !reportException() && result;
    }

    /// Calls a method that returns an object. The caller owns the local reference.
    template <typename... Arguments>
    jobject callObject(Arguments... arguments) const {
        const jobject result =
            id_ ? JavaMachine::environment()->CallStaticObjectMethod(class_, id_, arguments...) : nullptr;
        return reportException() ? nullptr : result;
    }

private:
    static bool reportException();

    jclass class_ = nullptr;
    jmethodID id_ = nullptr;
};
