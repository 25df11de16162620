#include "Classes/UI/WylMainLayer.h"

#include "engine/base/Log.h"
#include "engine/scene/Layer.h"

engine::Layer* WylMainLayer::Layer() {
    engine::log("WylMainLayer: the first screen is not there yet");
    return engine::Layer::create();
}
