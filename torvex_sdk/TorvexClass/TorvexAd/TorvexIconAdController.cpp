#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"

#include "engine/base/Log.h"

TorvexIconAdController* TorvexIconAdController::getInstance() {
    static auto* const instance = new TorvexIconAdController();
    return instance;
}

void TorvexIconAdController::init(const std::string& placementId) {
    engine::log("TorvexIconAdController: no house ads yet for the placement %s", placementId.c_str());
}
