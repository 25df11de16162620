#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"

#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

TorvexIconAdController::TorvexIconAdController() = default;
TorvexIconAdController::~TorvexIconAdController() = default;

TorvexIconAdController* TorvexIconAdController::getInstance() {
    static auto* const instance = new TorvexIconAdController();
    return instance;
}

void TorvexIconAdController::init(const std::string& placementId) {
    adIndex_ = IconCcbiPathData::noIndex;
    torvexAd_ = std::make_unique<TorvexAd>(placementId);
    const std::string deviceId = TorvexFile::getInstance()->getDeviceId();
    if (!deviceId.empty())
        torvexAd_->requestAdArray(deviceId);
}

void TorvexIconAdController::firstRequestAd(const std::string& deviceId) {
    if (!torvexAd_ || deviceId.empty())
        return;
    TorvexFile::getInstance()->setDeviceId(deviceId);
    torvexAd_->requestAdArray(deviceId);
}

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
    adsId_ = torvexAd_->getAdPlacementIdByMapIndex(adIndex_);
    return icon;
}

int TorvexIconAdController::getCurShowAdIndex() const {
    return torvexAd_ ? torvexAd_->findAd(adsId_, adIndex_) : IconCcbiPathData::noIndex;
}

std::optional<AdResData> TorvexIconAdController::getAdResData() {
    return torvexAd_ ? torvexAd_->getAdResData(getCurShowAdIndex()) : std::nullopt;
}

void TorvexIconAdController::showAd() {
    if (torvexAd_)
        torvexAd_->showAd(getCurShowAdIndex());
}

void TorvexIconAdController::clickAd() {
    if (torvexAd_)
        torvexAd_->clickAd(getCurShowAdIndex());
}
