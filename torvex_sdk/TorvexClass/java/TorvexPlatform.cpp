#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

#include <utility>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/statistics/retained/TorvexRetained.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace java = engine::java;

namespace {

constexpr const char* javaClass = "common/platform";

}  // namespace

TorvexPlatform* TorvexPlatform::getInstance() {
    static auto* const instance = new TorvexPlatform();
    return instance;
}

int64_t TorvexPlatform::getInstallTime() {
    return static_cast<int64_t>(askDouble("getInstallTime"));
}

void TorvexPlatform::showDialog(const std::string& title, const std::string& message,
                                const std::vector<std::string>& buttons, std::function<void(int)> callback) {
    TXASSERT(buttons.size() < 4, "原生弹窗框按钮数量不能超过3个");
    constexpr const char* signature = "(Ljava/lang/String;Ljava/lang/String;[Ljava/lang/String;)V";
    java::Bridge* const bridge = java::bridge();
    java::Value nothing;
    if (bridge && bridge->callStatic(javaClass, "showDialog", signature, {title, message, buttons}, &nothing))
        _dialogCallback.set(std::move(callback));
}

void TorvexPlatform::showMarket(const std::string& package) {
    ad::AdConditionGameResume::shared()->pauseBySDK();
    call("showMarket", {package});
}

void TorvexPlatform::showMarketForTorvex(const std::string& package) {
    ad::AdConditionGameResume::shared()->pauseBySDK();
    call("showMarketForTorvex", {package});
}

void TorvexPlatform::showSelfMarket() {
    ad::AdConditionGameResume::shared()->pauseBySDK();
    call("showSelfMarket");
}

void TorvexPlatform::UserLogCustomerEvent(const std::string& name, const EventParameters& parameters) {
    call("EventUserLogCustomerEvent", {name, compactJsonText(Json(parameters))});
}

void TorvexPlatform::UserLogCustomerEvent(const std::string& name, float value,
                                          const EventParameters& parameters) {
    call("logFacebookCustomEvent", {name, value, compactJsonText(Json(parameters))});
}

void TorvexPlatform::loadSnapshot(const std::string& name, LoadSnapshotCallback callback) {
    if (callback)
        _loadSnapshotCallback.set(std::move(callback));
    call("loadDefaultSnapshot", {name});
}

void TorvexPlatform::saveSnapshot(bool force, const std::string& text1, const std::string& text2,
                                  int64_t number1, const std::string& data, int64_t number2, int64_t number3,
                                  SaveSnapshotCallback callback) {
    if (callback)
        _saveSnapshotCallback.set(std::move(callback));
    call(force ? "forceSaveSnapshot" : "saveSnapshot",
         {text1, text2, number1, number2, number3, java::Bytes(data.begin(), data.end())});
}

void TorvexPlatform::checkGameServiceLoginStatus(LoginCallback callback) {
    _gameServiceLoginCallback.set(std::move(callback));
    call("checkGameServiceLoginStatus");
}

void TorvexPlatform::tryGameServiceLogin(LoginCallback callback) {
    _gameServiceLoginCallback.set(std::move(callback));
    call("tryGameServiceLogin");
}

void TorvexPlatform::convertOldKVData() {
    // The Java side writes into the settings store, so that has to exist.
    engine::SettingsStore::getInstance();
    call("convertOldKVData");
}

void TorvexPlatform::setReturnLevelType(int levelType) {
    TorvexRetained::getInstance()->setLevelType(levelType);
}

void TorvexPlatform::setReturnIntSpareListForIndex(int index, int value) {
    TorvexRetained::getInstance()->setIntSpare(index, value);
}

void TorvexPlatform::resetReturnSendDay() {
    TorvexRetained::resetSendDay();
}

void TorvexPlatform::handSendReturnRequest() {
    resetReturnSendDay();
    TorvexRetained::getInstance()->handSendRequest();
}

void TorvexPlatform::call(const char* method, const Arguments& arguments) {
    java::callVoid(javaClass, method, arguments);
}

bool TorvexPlatform::askBool(const char* method, const Arguments& arguments) {
    return java::callBool(javaClass, method, arguments);
}

int32_t TorvexPlatform::askInt(const char* method, const Arguments& arguments) {
    return java::callInt(javaClass, method, arguments);
}

int64_t TorvexPlatform::askLong(const char* method, const Arguments& arguments) {
    return java::callLong(javaClass, method, arguments);
}

double TorvexPlatform::askDouble(const char* method, const Arguments& arguments) {
    return java::callDouble(javaClass, method, arguments);
}

std::string TorvexPlatform::askString(const char* method, const Arguments& arguments) {
    return java::callString(javaClass, method, arguments);
}
