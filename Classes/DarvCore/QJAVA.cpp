/*
 * Forwards each call to the Java class named by nativeUtils, finding the method by its name at run
 * time. The strings must therefore match the Java side exactly, and the C++ compiler cannot check
 * them.
 */
#include "Classes/DarvCore/QJAVA.h"

#include "engine/java/JavaCall.h"

using engine::java::callBool;
using engine::java::callVoid;

namespace {

constexpr const char* nativeUtils = "com/brisvale/game/NativeUtils";

}  // namespace

bool QJAVA::isNetwork() {
    // The last argument is the answer when Java has no such method.
    return callBool(nativeUtils, "Java_IsNetwork", {}, true);
}

void QJAVA::ShowRateDialog() {
    callVoid(nativeUtils, "Java_showEvaluateDialog");
}

void QJAVA::ShowRateGame() {
    callVoid(nativeUtils, "Java_showEvaluateGame");
}

void QJAVA::ShowAdDeclare() {
    callVoid(nativeUtils, "Java_showAdDeclare");
}

bool QJAVA::Java_isMaxVersion() {
    return callBool(nativeUtils, "Java_isMaxVersion", {}, true);
}

void QJAVA::Java_showUpdateVersionDialog() {
    callVoid(nativeUtils, "Java_showUpdateVersionDialog");
}

void QJAVA::reportLog(const std::string& text) {
    callVoid(nativeUtils, "Java_reportLog", {text});
}
