/*
 * Keeps one placement for the life of the process and requests its ads once a device id is there
 * too. init() makes the request when an id is already stored, firstRequestAd() when the id arrives
 * after init().
 */
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"

#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

TorvexTableViewAdController::TorvexTableViewAdController() = default;
TorvexTableViewAdController::~TorvexTableViewAdController() = default;

TorvexTableViewAdController* TorvexTableViewAdController::getInstance() {
    static auto* const instance = new TorvexTableViewAdController();
    return instance;
}

void TorvexTableViewAdController::init(const std::string& placementId) {
    torvexAd_ = std::make_unique<TorvexAd>(placementId);
    const std::string deviceId = TorvexFile::getInstance()->getDeviceId();
    if (!deviceId.empty())
        torvexAd_->requestAdArray(deviceId);
}

void TorvexTableViewAdController::firstRequestAd(const std::string& deviceId) {
    if (!torvexAd_ || deviceId.empty())
        return;
    // init() looks for the stored id, so a later call of it can request the ads without waiting
    // for this method.
    TorvexFile::getInstance()->setDeviceId(deviceId);
    torvexAd_->requestAdArray(deviceId);
}
