#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine::java {

/// The content of a Java byte array.
using Bytes = std::vector<uint8_t>;
/// An argument or a result of a Java method. std::monostate stands for void.
using Value = std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, Bytes,
                           std::vector<std::string>, std::vector<int32_t>, std::vector<float>>;

/// The library's interface to the Java side. JniBridge implements it with a virtual machine; tests install a
/// recording fake.
class Bridge {
public:
    virtual ~Bridge() = default;

    /// Calls a static method on the calling thread. The method is looked up by class path
    /// ("com/orv/iap/IAPJniHelper"), name and JNI signature. Returns false, leaving `result` unchanged, if
    /// the class or method is missing or the method throws.
    virtual bool callStatic(const char* classPath, const char* method, const char* signature,
                            const std::vector<Value>& arguments, Value* result) = 0;
};

/// Returns the installed bridge, or null if the program runs without a Java side.
Bridge* bridge();
/// Installs `bridge` without taking ownership. Passing null removes it.
void installBridge(Bridge* bridge);

// These call a static Java method; there is one for each result type. The signature is derived from the
// arguments. Each returns `missing`, or an empty array, if there is no Java side, the class or method is
// missing, or the method throws. Strings are UTF-8 in both directions, and a null Java string reads as "".
void callVoid(const char* classPath, const char* method, const std::vector<Value>& arguments = {});
bool callBool(const char* classPath, const char* method, const std::vector<Value>& arguments = {},
              bool missing = false);
int32_t callInt(const char* classPath, const char* method, const std::vector<Value>& arguments = {},
                int32_t missing = 0);
int64_t callLong(const char* classPath, const char* method, const std::vector<Value>& arguments = {},
                 int64_t missing = 0);
float callFloat(const char* classPath, const char* method, const std::vector<Value>& arguments = {},
                float missing = 0);
double callDouble(const char* classPath, const char* method, const std::vector<Value>& arguments = {},
                  double missing = 0);
std::string callString(const char* classPath, const char* method, const std::vector<Value>& arguments = {},
                       const std::string& missing = {});
Bytes callBytes(const char* classPath, const char* method, const std::vector<Value>& arguments = {});
std::vector<int32_t> callInts(const char* classPath, const char* method,
                              const std::vector<Value>& arguments = {});
std::vector<float> callFloats(const char* classPath, const char* method,
                              const std::vector<Value>& arguments = {});
std::vector<std::string> callStrings(const char* classPath, const char* method,
                                     const std::vector<Value>& arguments = {});

/// The engine's own support class on the Java side.
inline constexpr const char* engineHelperClass = "com/brisvale/engine/EngineHelper";

}  // namespace engine::java
