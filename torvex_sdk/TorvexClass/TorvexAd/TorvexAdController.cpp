#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"

#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/java/TXASSERT.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

/// Stands for every position that was not set up.
constexpr const char* defaultPosition = "0";

}  // namespace

TorvexAdController::TorvexAdController() = default;
TorvexAdController::~TorvexAdController() = default;

TorvexAdController* TorvexAdController::getInstance() {
    static auto* const instance = new TorvexAdController();
    return instance;
}

void TorvexAdController::init(const std::map<std::string, std::string>& positions) {
    TXASSERT(positions.count(defaultPosition) != 0, "缺少0位置默认字段", AssertLevel::Fatal);
    for (const auto& [position, placementId] : positions)
        addAdInit(position, placementId);
}

void TorvexAdController::addAdInit(const std::string& position, const std::string& placementId) {
    if (ads_.count(position) != 0)
        return;
    auto ad = std::make_unique<TorvexInterstitialAd>(placementId);
    TorvexInterstitialAd* const added = ad.get();
    {
        const std::lock_guard lock(mutex_);
        ads_.emplace(position, std::move(ad));
    }
    const std::string deviceId = TorvexFile::getInstance()->getDeviceId();
    if (!deviceId.empty())
        added->requestAdArray(deviceId);
}

void TorvexAdController::firstRequestAdMap(const std::string& deviceId) {
    if (deviceId.empty())
        return;
    TorvexFile::getInstance()->setDeviceId(deviceId);
    requestAdMap();
}

void TorvexAdController::requestAdMap() {
    const std::string deviceId = TorvexFile::getInstance()->getDeviceId();
    if (deviceId.empty())
        return;
    for (const auto& [position, ad] : ads_)
        ad->requestAdArray(deviceId);
}

TorvexInterstitialAd* TorvexAdController::getTorvexInterstitialAd(const std::string& position) const {
    const std::lock_guard lock(mutex_);
    auto found = ads_.find(position);
    if (found == ads_.end())
        found = ads_.find(defaultPosition);
    return found == ads_.end() ? nullptr : found->second.get();
}

std::optional<AdResData> TorvexAdController::getValidAdResData(const std::string& position) {
    TorvexInterstitialAd* const ad = getTorvexInterstitialAd(position);
    return ad ? ad->getValidAdResData() : std::nullopt;
}

bool TorvexAdController::isHasAd(const std::string& position) const {
    const TorvexInterstitialAd* const ad = getTorvexInterstitialAd(position);
    return ad && ad->hasAdResData();
}

void TorvexAdController::showAdForPosition(const std::string& position) {
    if (TorvexInterstitialAd* const ad = getTorvexInterstitialAd(position))
        ad->showAd();
}

void TorvexAdController::clickAdForPosition(const std::string& position) {
    if (TorvexInterstitialAd* const ad = getTorvexInterstitialAd(position))
        ad->clickAd();
}

void TorvexAdController::closeAdForPosition(const std::string& position) {
    if (TorvexInterstitialAd* const ad = getTorvexInterstitialAd(position))
        ad->closeAd();
}

std::vector<std::string> TorvexAdController::getInstalledAdArray() {
    Json offered;
    parseJsonText(TorvexFile::getInstance()->getAdPackageSet(), &offered);
    std::vector<std::string> installed;
    for (const Json& package : jsonArray(offered))
        if (TorvexPlatform::isInstalledApp(jsonString(package)))
            installed.push_back(jsonString(package));
    return installed;
}
