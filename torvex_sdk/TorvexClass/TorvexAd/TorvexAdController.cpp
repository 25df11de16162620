#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"

#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"

TorvexAdController::TorvexAdController() = default;
TorvexAdController::~TorvexAdController() = default;

TorvexAdController* TorvexAdController::getInstance() {
    static auto* const instance = new TorvexAdController();
    return instance;
}

void TorvexAdController::init(const std::map<std::string, std::string>& positions) {
    for (const auto& [position, placementId] : positions)
        addAdInit(position, placementId);
}

void TorvexAdController::addAdInit(const std::string& position, const std::string& placementId) {
    const std::lock_guard lock(mutex_);
    ads_.try_emplace(position, std::make_unique<TorvexInterstitialAd>(placementId));
}

void TorvexAdController::firstRequestAdMap(const std::string&) {}

void TorvexAdController::requestAdMap() {}

TorvexInterstitialAd* TorvexAdController::getTorvexInterstitialAd(const std::string& position) {
    return find(position);
}

TorvexInterstitialAd* TorvexAdController::find(const std::string& position) const {
    const std::lock_guard lock(mutex_);
    auto found = ads_.find(position);
    if (found == ads_.end())
        found = ads_.find("0");
    return found == ads_.end() ? nullptr : found->second.get();
}

std::optional<AdResData> TorvexAdController::getValidAdResData(const std::string& position) {
    TorvexInterstitialAd* const ad = find(position);
    return ad ? ad->getValidAdResData() : std::nullopt;
}

bool TorvexAdController::isHasAd(const std::string& position) const {
    const TorvexInterstitialAd* const ad = find(position);
    return ad && ad->hasAdResData();
}

void TorvexAdController::showAdForPosition(const std::string& position) {
    if (TorvexInterstitialAd* const ad = find(position))
        ad->showAd();
}

void TorvexAdController::clickAdForPosition(const std::string& position) {
    if (TorvexInterstitialAd* const ad = find(position))
        ad->clickAd();
}

void TorvexAdController::closeAdForPosition(const std::string& position) {
    if (TorvexInterstitialAd* const ad = find(position))
        ad->closeAd();
}

std::vector<std::string> TorvexAdController::getInstalledAdArray() {
    return {};
}
