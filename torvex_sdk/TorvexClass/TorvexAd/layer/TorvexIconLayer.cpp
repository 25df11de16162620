#include "torvex_sdk/TorvexClass/TorvexAd/layer/TorvexIconLayer.h"

TorvexIconLayer* TorvexIconLayer::Layer(const std::string&) {
    return nullptr;
}

void TorvexIconLayer::toParentLayer(engine::Node*) {}
