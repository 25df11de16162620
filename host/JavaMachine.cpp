#include "host/JavaMachine.h"

#include <clocale>
#include <cstdio>
#include <vector>

#include "host/JavaMethod.h"
#include "host/JavaString.h"

namespace {

JavaVM* machine = nullptr;

/// Keeps the creating thread attached to the virtual machine for this object's lifetime.
class Attachment {
public:
    Attachment() { machine->AttachCurrentThreadAsDaemon(&env_, nullptr); }
    ~Attachment() { machine->DetachCurrentThread(); }
    JNIEnv* env() const { return static_cast<JNIEnv*>(env_); }

private:
    void* env_ = nullptr;
};

}  // namespace

bool JavaMachine::start(const std::string& classPath, bool checked) {
    std::vector<std::string> texts = {"-Djava.class.path=" + classPath, "-Xrs", "-XX:+UseSerialGC",
                                      "-Xshare:auto"};
    if (checked)
        texts.insert(texts.end(), {"-Xcheck:jni", "-Xmx32m"});
    std::vector<JavaVMOption> options(texts.size());
    for (size_t i = 0; i < texts.size(); i++)
        options[i].optionString = texts[i].data();

    JavaVMInitArgs arguments = {};
    arguments.version = JNI_VERSION_1_8;
    arguments.options = options.data();
    arguments.nOptions = static_cast<jint>(options.size());

    void* env = nullptr;
    if (JNI_CreateJavaVM(&machine, &env, &arguments) == JNI_OK) {
        // The machine has switched the process to the user's locale, which may write 0,5 for 0.5. A phone
        // never does, and the game could not read its own data.
        std::setlocale(LC_NUMERIC, "C");
        return true;
    }
    std::fputs("The Java virtual machine cannot be started.\n", stderr);
    return false;
}

bool JavaMachine::loadLibrary(const std::string& path) {
    return JavaMethod("com/brisvale/engine/EngineHelper", "load", "(Ljava/lang/String;)V")
        .call(JavaString(path).get());
}

JNIEnv* JavaMachine::environment() {
    void* env = nullptr;
    if (machine->GetEnv(&env, JNI_VERSION_1_8) == JNI_OK)
        return static_cast<JNIEnv*>(env);
    static thread_local const Attachment attachment;
    return attachment.env();
}
