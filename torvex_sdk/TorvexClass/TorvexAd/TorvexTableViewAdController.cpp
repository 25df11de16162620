#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"

#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"

TorvexTableViewAdController::TorvexTableViewAdController() = default;
TorvexTableViewAdController::~TorvexTableViewAdController() = default;

TorvexTableViewAdController* TorvexTableViewAdController::getInstance() {
    static auto* const instance = new TorvexTableViewAdController();
    return instance;
}

void TorvexTableViewAdController::init(const std::string& placementId) {
    torvexAd_ = std::make_unique<TorvexAd>(placementId);
}

void TorvexTableViewAdController::firstRequestAd(const std::string&) {}
