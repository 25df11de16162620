#include "torvex_sdk/TorvexClass/java/OrvGoogleRemoteConfig.h"

#include <utility>

#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace orvgoogle {

OrvGoogleRemoteConfig* OrvGoogleRemoteConfig::getInstance() {
    static auto* const instance = new OrvGoogleRemoteConfig();
    return instance;
}

OrvGoogleRemoteConfig::OrvGoogleRemoteConfig() {
    _init();
}

void OrvGoogleRemoteConfig::_init() {
    TorvexPlatform::remoteConfigFetchAndActivate();
}

void OrvGoogleRemoteConfig::registeFetchCallBack(FetchCallback callback) {
    _fetchCallbacks.push_back(std::move(callback));
}

void OrvGoogleRemoteConfig::forchFetchAndActive(FetchCallback callback) {
    registeFetchCallBack(std::move(callback));
    _init();
}

std::string OrvGoogleRemoteConfig::getString(const std::string& key) const {
    return TorvexPlatform::getGoogleRemoteConfigString(key);
}

bool OrvGoogleRemoteConfig::getBool(const std::string& key) const {
    return TorvexPlatform::getGoogleRemoteConfigBool(key);
}

int64_t OrvGoogleRemoteConfig::getLong(const std::string& key) const {
    return TorvexPlatform::getGoogleRemoteConfigLong(key);
}

double OrvGoogleRemoteConfig::getDouble(const std::string& key) const {
    return TorvexPlatform::getGoogleRemoteConfigDouble(key);
}

std::string OrvGoogleRemoteConfig::getJson(const std::string& key, nlohmann::json* value) const {
    return parseJsonText(getString(key), value) ? "" : "The value of \"" + key + "\" is not valid JSON.";
}

void OrvGoogleRemoteConfig::callbackWithFetchActiveFinished() {
    for (const FetchCallback& callback : std::exchange(_fetchCallbacks, {})) {
        if (callback)
            callback();
    }
}

}  // namespace orvgoogle
