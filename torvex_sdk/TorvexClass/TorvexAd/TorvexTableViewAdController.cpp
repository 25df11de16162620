#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"

#include "engine/base/Log.h"

TorvexTableViewAdController* TorvexTableViewAdController::getInstance() {
    static auto* const instance = new TorvexTableViewAdController();
    return instance;
}

void TorvexTableViewAdController::init(const std::string& placementId) {
    engine::log("TorvexTableViewAdController: no house ads yet for the placement %s", placementId.c_str());
}
