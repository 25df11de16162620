/*
 * Resolves a static Java method once and keeps what later calls need. Exceptions are printed and
 * cleared after the lookup and after each call, so none stays pending.
 */
#include "host/JavaMethod.h"

JavaMethod::JavaMethod(const char* classPath, const char* name, const char* signature) {
    JNIEnv* const env = JavaMachine::environment();
    if (const jclass found = env->FindClass(classPath)) {
        // A local reference is valid only on this thread. The global one serves other threads and
        // keeps the class loaded, which keeps the method id valid.
        class_ = static_cast<jclass>(env->NewGlobalRef(found));
        env->DeleteLocalRef(found);
        id_ = env->GetStaticMethodID(class_, name, signature);
    }
    // A failed lookup leaves an exception pending, and most JNI calls are not allowed until it is
    // cleared.
    reportException();
}

// Prints and clears a pending exception. Returns whether there was one.
bool JavaMethod::reportException() {
    JNIEnv* const env = JavaMachine::environment();
    if (!env->ExceptionCheck())
        return false;
    env->ExceptionDescribe();
    env->ExceptionClear();
    return true;
}
