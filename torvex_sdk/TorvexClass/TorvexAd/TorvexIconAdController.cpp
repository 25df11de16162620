#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"

#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"

TorvexIconAdController::TorvexIconAdController() = default;
TorvexIconAdController::~TorvexIconAdController() = default;

TorvexIconAdController* TorvexIconAdController::getInstance() {
    static auto* const instance = new TorvexIconAdController();
    return instance;
}

void TorvexIconAdController::init(const std::string& placementId) {
    adIndex_ = IconCcbiPathData::noIndex;
    torvexAd_ = std::make_unique<TorvexAd>(placementId);
}

void TorvexIconAdController::firstRequestAd(const std::string&) {}

IconCcbiPathData TorvexIconAdController::getNextIconPath() {
    IconCcbiPathData icon;
    if (!torvexAd_)
        return icon;
    int tries = 0;
    do {
        ++adIndex_;
        if (adIndex_ >= torvexAd_->getAdMaxNum())
            adIndex_ = 0;
        icon = torvexAd_->getIconCcbiPath(adIndex_);
        ++tries;
    } while (icon.index == IconCcbiPathData::noIndex && tries < torvexAd_->getAdMaxNum());
    return icon;
}

std::optional<AdResData> TorvexIconAdController::getAdResData() {
    return torvexAd_ ? torvexAd_->getAdResData(adIndex_) : std::nullopt;
}

void TorvexIconAdController::showAd() {
    if (torvexAd_)
        torvexAd_->showAd(adIndex_);
}

void TorvexIconAdController::clickAd() {
    if (torvexAd_)
        torvexAd_->clickAd(adIndex_);
}
