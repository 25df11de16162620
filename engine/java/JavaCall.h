#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine::java {

/// An argument or a result of a Java method. Nothing stands for void.
using Bytes = std::vector<uint8_t>;
using Value = std::variant<std::monostate, bool, int32_t, int64_t, float, double, std::string, Bytes,
                           std::vector<std::string>, std::vector<int32_t>, std::vector<float>>;

/// The Java side as the library sees it. The real one is a virtual machine; tests install a recording
/// stand-in.
class Bridge {
public:
    virtual ~Bridge() = default;

    /// Calls a static method, looked up by class path ("com/orv/iap/IAPJniHelper"), name and JNI signature,
    /// on the calling thread. False when class or method are missing or the method threw; `result` is
    /// untouched then.
    virtual bool callStatic(const char* classPath, const char* method, const char* signature,
                            const std::vector<Value>& arguments, Value* result) = 0;
};

/// The bridge in use, or null when the program runs without a Java side.
Bridge* bridge();
/// Not owned; null removes it.
void installBridge(Bridge* bridge);

// Calls by result type. The signature is derived from the arguments. Without a Java side, and when class or
// method are missing or the method throws, each answers `missing`. Text is UTF-8 both ways; a null text reads
// as "".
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
std::vector<float> callFloats(const char* classPath, const char* method,
                              const std::vector<Value>& arguments = {});
std::vector<std::string> callStrings(const char* classPath, const char* method,
                                     const std::vector<Value>& arguments = {});

/// The engine's own support class on the Java side.
inline constexpr const char* engineHelperClass = "com/brisvale/engine/EngineHelper";

}  // namespace engine::java
