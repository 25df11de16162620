#include "Classes/UI/WylLoading.h"

#include "engine/base/Log.h"

engine::Node* WylLoading::Layer(ResLoadType type) {
    engine::log("WylLoading: the way to the %s is not there yet", type == ResLoadType::Map ? "map" : "level");
    return nullptr;
}
