/*
 * Calls static Java methods from C++ and carries arguments and results across as plain C++ values.
 * A call gets an environment for its thread, opens a frame of local references, finds the class
 * and method, converts the arguments, makes the call, copies the answer out and closes the frame.
 * The helpers leave Java exceptions pending, and the calling method clears them before it logs or
 * returns. Calls share just the machine and the class loader found at construction, and only read
 * them.
 */
#include "engine/java/JniBridge.h"

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"

namespace engine::java {
namespace {

// Returns the calling thread's JNIEnv, or null on failure. Attaches the thread if necessary, and then
// detaches it when it exits.
JNIEnv* currentEnvironment(JavaVM* machine) {
    struct Attachment {
        JavaVM* machine = nullptr;
        ~Attachment() {
            if (machine)
                machine->DetachCurrentThread();
        }
    };
    // Stays empty on threads that were attached elsewhere, such as Java's own, so the destructor
    // detaches just the threads that were attached here.
    static thread_local Attachment attachment;

    void* env = nullptr;
    if (machine->GetEnv(&env, JNI_VERSION_1_6) == JNI_OK)
        return static_cast<JNIEnv*>(env);
#ifdef __ANDROID__
    // A daemon thread does not keep the machine from shutting down. Android's header declares the
    // first parameter as JNIEnv**, the desktop one as void**, hence the two branches.
    const jint attached = machine->AttachCurrentThreadAsDaemon(reinterpret_cast<JNIEnv**>(&env), nullptr);
#else
    const jint attached = machine->AttachCurrentThreadAsDaemon(&env, nullptr);
#endif
    if (attached != JNI_OK)
        return nullptr;
    attachment.machine = machine;
    return static_cast<JNIEnv*>(env);
}

// Creating a Java object throws when Java has run out of memory. Until that exception is cleared, almost no
// other JNI function may be called.

// Logs and clears a pending exception. Returns true if there was one.
bool clearException(JNIEnv* env) {
    if (!env->ExceptionCheck())
        return false;
    // Prints the exception and its stack trace, which has to happen before the exception is
    // cleared.
    env->ExceptionDescribe();
    env->ExceptionClear();
    return true;
}

// Returns a local reference, or null if the array cannot be created. If a string fails, the loop
// stops with the exception pending and the remaining elements null, so the caller must check for
// an exception before it uses the array.
jobjectArray toJavaStrings(JNIEnv* env, const std::vector<std::string>& texts) {
    const jclass stringClass = env->FindClass("java/lang/String");
    const jobjectArray array = env->NewObjectArray(static_cast<jsize>(texts.size()), stringClass, nullptr);
    for (size_t i = 0; array && i < texts.size(); i++) {
        const jstring text = toJavaString(env, texts[i]);
        if (!text)
            break;
        env->SetObjectArrayElement(array, static_cast<jsize>(i), text);
        // Without this, each element would hold a local reference until the frame is closed, and a
        // long list would exceed the room that callStatic reserves.
        env->DeleteLocalRef(text);
    }
    return array;
}

// A null array gives an empty list, and a null element gives "".
std::vector<std::string> fromJavaStrings(JNIEnv* env, jobjectArray array) {
    std::vector<std::string> texts(array ? env->GetArrayLength(array) : 0);
    for (size_t i = 0; i < texts.size(); i++) {
        const auto text = static_cast<jstring>(env->GetObjectArrayElement(array, static_cast<jsize>(i)));
        texts[i] = fromJavaString(env, text);
        env->DeleteLocalRef(text);
    }
    return texts;
}

// Converts each type that a Value can hold to a jvalue. Objects are local references in the caller's frame.
struct ToJava {
    // JNI reads each jvalue by the parameter's type in the signature, so the type that the Value
    // holds must match it: int32_t for I, int64_t for J.
    JNIEnv* env;

    jvalue operator()(std::monostate) const { return {}; }
    jvalue operator()(bool value) const { return {.z = value}; }
    jvalue operator()(int32_t value) const { return {.i = value}; }
    jvalue operator()(int64_t value) const { return {.j = value}; }
    jvalue operator()(float value) const { return {.f = value}; }
    jvalue operator()(double value) const { return {.d = value}; }
    jvalue operator()(const std::string& value) const { return {.l = toJavaString(env, value)}; }
    jvalue operator()(const std::vector<std::string>& value) const {
        return {.l = toJavaStrings(env, value)};
    }
    jvalue operator()(const Bytes& value) const {
        const auto length = static_cast<jsize>(value.size());
        // Null when Java is out of memory. The copy is skipped then, and callStatic notices the
        // pending exception before it would call the method.
        const jbyteArray array = env->NewByteArray(length);
        if (array)
            env->SetByteArrayRegion(array, 0, length, reinterpret_cast<const jbyte*>(value.data()));
        return {.l = array};
    }
    jvalue operator()(const std::vector<int32_t>& value) const {
        const auto length = static_cast<jsize>(value.size());
        const jintArray array = env->NewIntArray(length);
        if (array)
            env->SetIntArrayRegion(array, 0, length, value.data());
        return {.l = array};
    }
    jvalue operator()(const std::vector<float>& value) const {
        const auto length = static_cast<jsize>(value.size());
        const jfloatArray array = env->NewFloatArray(length);
        if (array)
            env->SetFloatArrayRegion(array, 0, length, value.data());
        return {.l = array};
    }
};

// Copies an object into the kind of Value that its JNI type descriptor selects, so that the result
// no longer refers to Java. A null string or array becomes an empty one.
Value fromJavaObject(JNIEnv* env, jobject object, const std::string& type) {
    if (type == "Ljava/lang/String;")
        return fromJavaString(env, static_cast<jstring>(object));
    if (type == "[Ljava/lang/String;")
        return fromJavaStrings(env, static_cast<jobjectArray>(object));
    const jsize length = object ? env->GetArrayLength(static_cast<jarray>(object)) : 0;
    if (type == "[B") {
        Bytes bytes(length);
        if (object)
            env->GetByteArrayRegion(static_cast<jbyteArray>(object), 0, length,
                                    reinterpret_cast<jbyte*>(bytes.data()));
        return bytes;
    }
    if (type == "[I") {
        std::vector<int32_t> numbers(length);
        if (object)
            env->GetIntArrayRegion(static_cast<jintArray>(object), 0, length, numbers.data());
        return numbers;
    }
    if (type == "[F") {
        std::vector<float> numbers(length);
        if (object)
            env->GetFloatArrayRegion(static_cast<jfloatArray>(object), 0, length, numbers.data());
        return numbers;
    }
    return {};
}

// Picks the JNI function by the first letter of the result type, so that of "[B" leads to the
// object function. If the method throws, a primitive result means nothing, and the caller discards
// it.
Value callMethod(JNIEnv* env, jclass type, jmethodID method, const std::string& resultType,
                 const jvalue* arguments) {
    switch (resultType[0]) {
        case 'V':
            env->CallStaticVoidMethodA(type, method, arguments);
            return {};
        case 'Z':
            return env->CallStaticBooleanMethodA(type, method, arguments) != JNI_FALSE;
        case 'I':
            return static_cast<int32_t>(env->CallStaticIntMethodA(type, method, arguments));
        case 'J':
            // The cast makes sure that the Value holds an int64_t, because jlong can be a
            // different type of the same size.
            return static_cast<int64_t>(env->CallStaticLongMethodA(type, method, arguments));
        case 'F':
            return env->CallStaticFloatMethodA(type, method, arguments);
        case 'D':
            return env->CallStaticDoubleMethodA(type, method, arguments);
        default: {
            const jobject object = env->CallStaticObjectMethodA(type, method, arguments);
            // No JNI call may be made while an exception is pending; the caller handles the exception.
            return env->ExceptionCheck() ? Value() : fromJavaObject(env, object, resultType);
        }
    }
}

}  // namespace

JniBridge::JniBridge(JavaVM* machine, const char* appClass) : machine_(machine) {
    JNIEnv* const env = currentEnvironment(machine);
    const jclass app = env->FindClass(appClass);
    if (clearException(env) || !app) {
        log("Java: no class %s; only the system's classes can be called", appClass);
        return;
    }
    // The class of a class object is java.lang.Class, which declares getClassLoader.
    const jclass classClass = env->GetObjectClass(app);
    const jmethodID getClassLoader =
        env->GetMethodID(classClass, "getClassLoader", "()Ljava/lang/ClassLoader;");
    const jobject loader = env->CallObjectMethod(app, getClassLoader);
    // classLoader_ stays null then, and findClass falls back to FindClass.
    if (clearException(env) || !loader)
        return;
    const jclass loaderClass = env->FindClass("java/lang/ClassLoader");
    loadClass_ = env->GetMethodID(loaderClass, "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
    // A local reference is valid on one thread and for a limited time. The global one can be used
    // on every thread and keeps the loader alive.
    classLoader_ = env->NewGlobalRef(loader);
}

// On an attached native thread, FindClass sees only the system's classes, so the app's loader is
// asked instead. It expects dots: "java/lang/String" becomes "java.lang.String". If the class does
// not exist, an exception is left pending for the caller to clear.
jclass JniBridge::findClass(JNIEnv* env, const char* classPath) const {
    if (!classLoader_)
        return env->FindClass(classPath);
    std::string name = classPath;
    for (char& c : name) {
        if (c == '/')
            c = '.';
    }
    const jstring text = toJavaString(env, name);
    return text ? static_cast<jclass>(env->CallObjectMethod(classLoader_, loadClass_, text)) : nullptr;
}

bool JniBridge::callStatic(const char* classPath, const char* method, const char* signature,
                           const std::vector<Value>& arguments, Value* result) {
    JNIEnv* const env = currentEnvironment(machine_);
    // Room for one object per argument and eight more, such as the class, its name and the answer.
    // Three arguments ask for 11.
    const jint references = static_cast<jint>(arguments.size()) + 8;
    if (!env || env->PushLocalFrame(references) != JNI_OK) {
        if (env)
            env->ExceptionClear();
        log("Java: %s.%s cannot be called on this thread", classPath, method);
        return false;
    }
    const jclass type = findClass(env, classPath);
    // loadClass throws if there is no such class, and GetStaticMethodID may not be called while
    // that exception is pending.
    const jmethodID id =
        env->ExceptionCheck() || !type ? nullptr : env->GetStaticMethodID(type, method, signature);
    if (env->ExceptionCheck() || !id) {
        // This has to come before log, because a log line may itself be sent to Java.
        env->ExceptionClear();
        env->PopLocalFrame(nullptr);
        log("Java: no method %s.%s%s", classPath, method, signature);
        return false;
    }

    std::vector<jvalue> values;
    values.reserve(arguments.size());
    // After a failed conversion the rest are skipped, which leaves `values` too short. It is not
    // used then, because the exception is still pending below.
    for (const Value& argument : arguments) {
        if (!env->ExceptionCheck())
            values.push_back(std::visit(ToJava{env}, argument));
    }

    // The part after the parameters: "(ILjava/lang/String;)[B" gives "[B".
    const std::string resultType = std::string(signature).substr(std::string(signature).find(')') + 1);
    Value answer = env->ExceptionCheck() ? Value() : callMethod(env, type, id, resultType, values.data());
    const bool threw = clearException(env);
    // Frees the class, the arguments and the returned object together. `answer` is a C++ copy by
    // now and outlives them.
    env->PopLocalFrame(nullptr);
    if (threw) {
        log("Java: %s.%s threw", classPath, method);
        return false;
    }
    *result = std::move(answer);
    return true;
}

jstring toJavaString(JNIEnv* env, const std::string& utf8) {
    // Goes through UTF-16 because JNI's UTF-8 functions use a modified form, which differs for
    // U+0000 and for characters above U+FFFF. U+1F600 becomes the two units D83D DE00.
    const std::u16string units = utf8ToUtf16(utf8);
    return env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
}

std::string fromJavaString(JNIEnv* env, jstring text) {
    if (!text)
        return {};
    // GetStringRegion copies the units into this buffer, so nothing has to be released afterwards.
    std::u16string units(static_cast<size_t>(env->GetStringLength(text)), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
    return utf16ToUtf8(units);
}

}  // namespace engine::java
