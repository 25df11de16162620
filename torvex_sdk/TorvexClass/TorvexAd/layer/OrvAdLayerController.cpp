#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"

OrvAdLayerController* OrvAdLayerController::getInstance() {
    static auto* const instance = new OrvAdLayerController();
    return instance;
}

void OrvAdLayerController::openInterstitialAdLayer(TorvexAdType, TorvexAd*, int, ad::AdAdapter*) {}

void OrvAdLayerController::openIconAdLayer() {}

void OrvAdLayerController::openTableViewAdLayer(int) {}

void OrvAdLayerController::openCallbackAdLayer(const std::string&) {}

void OrvAdLayerController::changeInterstitialAdIndexLayer(int) {}

void OrvAdLayerController::showInterstitial() {}

void OrvAdLayerController::clickInterstitial() {}

void OrvAdLayerController::closeInterstitial() {}
