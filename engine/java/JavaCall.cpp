/*
 * Calls static Java methods through an exchangeable Bridge, with typed results. The public
 * functions differ only in the result type they give the call() template, which derives the JNI
 * signature from the arguments and that type, passes both to the bridge and unpacks the answer.
 * Every failure ends in the caller's substitute value, so callers can't tell it from a real result
 * that is equal. The installed bridge is the only shared state.
 */
#include "engine/java/JavaCall.h"

#include <atomic>

namespace engine::java {
namespace {

// Atomic, so that one thread may install a bridge while others look it up. That doesn't keep the
// bridge alive: it must outlast the calls that already fetched it.
std::atomic<Bridge*> installed = nullptr;

const char* typeCode(const Value& value) {
    // In the order of the alternatives of Value, whose index selects the code: int32_t is at index
    // 2 and gives "I". The assertion below compares only the counts, so a reordering must be made
    // in both places.
    static constexpr const char* codes[] = {
        "V", "Z", "I", "J", "F", "D", "Ljava/lang/String;", "[B", "[Ljava/lang/String;", "[I", "[F",
    };
    static_assert(std::size(codes) == std::variant_size_v<Value>);
    return codes[value.index()];
}

template <typename Result>
Result call(const char* classPath, const char* method, const std::vector<Value>& arguments,
            const Result& missing) {
    // Fetched once, so that the check and the call use the same bridge.
    Bridge* const java = bridge();
    if (!java)
        return missing;
    // A string and a bool passed to callInt() give "(Ljava/lang/String;Z)I". The C++ types must
    // match the Java parameters exactly, since an int64_t gives "J" and wouldn't find a method
    // that takes an int.
    std::string signature = "(";
    for (const Value& argument : arguments)
        signature += typeCode(argument);
    signature += ")";
    signature += typeCode(Value(Result()));

    Value result;
    if (!java->callStatic(classPath, method, signature.c_str(), arguments, &result))
        return missing;
    // Null if the bridge stored another type than the one asked for, which then counts as a
    // missing result.
    const Result* const typed = std::get_if<Result>(&result);
    return typed ? *typed : missing;
}

}  // namespace

Bridge* bridge() {
    return installed;
}

void installBridge(Bridge* bridge) {
    installed = bridge;
}

void callVoid(const char* classPath, const char* method, const std::vector<Value>& arguments) {
    // std::monostate gives the signature its "V", and the result is ignored.
    call<std::monostate>(classPath, method, arguments, {});
}

bool callBool(const char* classPath, const char* method, const std::vector<Value>& arguments, bool missing) {
    return call<bool>(classPath, method, arguments, missing);
}

int32_t callInt(const char* classPath, const char* method, const std::vector<Value>& arguments,
                int32_t missing) {
    return call<int32_t>(classPath, method, arguments, missing);
}

int64_t callLong(const char* classPath, const char* method, const std::vector<Value>& arguments,
                 int64_t missing) {
    return call<int64_t>(classPath, method, arguments, missing);
}

float callFloat(const char* classPath, const char* method, const std::vector<Value>& arguments,
                float missing) {
    return call<float>(classPath, method, arguments, missing);
}

double callDouble(const char* classPath, const char* method, const std::vector<Value>& arguments,
                  double missing) {
    return call<double>(classPath, method, arguments, missing);
}

std::string callString(const char* classPath, const char* method, const std::vector<Value>& arguments,
                       const std::string& missing) {
    return call<std::string>(classPath, method, arguments, missing);
}

Bytes callBytes(const char* classPath, const char* method, const std::vector<Value>& arguments) {
    return call<Bytes>(classPath, method, arguments, {});
}

std::vector<int32_t> callInts(const char* classPath, const char* method,
                              const std::vector<Value>& arguments) {
    return call<std::vector<int32_t>>(classPath, method, arguments, {});
}

std::vector<float> callFloats(const char* classPath, const char* method,
                              const std::vector<Value>& arguments) {
    return call<std::vector<float>>(classPath, method, arguments, {});
}

std::vector<std::string> callStrings(const char* classPath, const char* method,
                                     const std::vector<Value>& arguments) {
    return call<std::vector<std::string>>(classPath, method, arguments, {});
}

}  // namespace engine::java
