#include "host/JavaMachine.h"

#include <jni.h>

#include "engine/base/Log.h"
#include "engine/java/JavaCall.h"
#include "engine/java/JniBridge.h"

bool JavaMachine::start(const std::string& classPath, const std::string& libraryPath, bool checked) {
    std::string path = "-Djava.class.path=" + classPath;
    std::string options[] = {path, "-Xrs", "-XX:+UseSerialGC", "-Xshare:auto", "-Xcheck:jni"};
    JavaVMOption list[std::size(options)];
    for (size_t i = 0; i < std::size(options); i++)
        list[i] = {options[i].data(), nullptr};

    JavaVMInitArgs arguments = {};
    arguments.version = JNI_VERSION_1_8;
    arguments.options = list;
    arguments.nOptions = checked ? std::size(options) : std::size(options) - 1;

    JavaVM* machine = nullptr;
    JNIEnv* env = nullptr;
    if (JNI_CreateJavaVM(&machine, reinterpret_cast<void**>(&env), &arguments) != JNI_OK) {
        engine::log("Java: no virtual machine; its side answers defaults");
        return false;
    }

    const jclass helper = env->FindClass(engine::java::engineHelperClass);
    const jmethodID load = helper ? env->GetStaticMethodID(helper, "load", "(Ljava/lang/String;)V") : nullptr;
    if (load) {
        const jstring library = engine::java::toJavaString(env, libraryPath);
        env->CallStaticVoidMethod(helper, load, library);
        env->DeleteLocalRef(library);
    }
    if (env->ExceptionCheck()) {
        env->ExceptionDescribe();
        env->ExceptionClear();
        return false;
    }
    return load != nullptr;
}
