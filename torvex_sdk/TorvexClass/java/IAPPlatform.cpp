/*
 * Forwards each request to the Java method named in the call. The names are plain strings, so a
 * method renamed in Java is not noticed when this is compiled.
 */
#include "torvex_sdk/TorvexClass/java/IAPPlatform.h"

#include "engine/java/JavaCall.h"

namespace java = engine::java;

namespace iap {
namespace {

// JNI writes class names with slashes instead of dots.
constexpr const char* javaClass = "com/orv/iap/IAPJniHelper";

}  // namespace

void IAPPlatform::loadIAPConfig(const std::string& json) {
    java::callVoid(javaClass, "loadIAPConfig", {json});
}

void IAPPlatform::purchase(const std::string& productId) {
    java::callVoid(javaClass, "purchase", {productId});
}

// A text without a description gives a result whose `valid` is false.
IAPProductInfo IAPPlatform::getProductInfo(const std::string& productId) {
    return IAPProductInfo(java::callString(javaClass, "getProductInfoJsonString", {productId}));
}

void IAPPlatform::setLogMode(bool on) {
    java::callVoid(javaClass, "setLogMode", {on});
}

void IAPPlatform::restorePurchases() {
    java::callVoid(javaClass, "restorePurchases");
}

}  // namespace iap
