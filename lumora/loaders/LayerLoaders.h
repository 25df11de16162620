#pragma once

#include "engine/scene/BlockTouchLayer.h"
#include "engine/sprite/LayerColor.h"
#include "engine/sprite/LayerGradient.h"
#include "engine_ext/ui/OrvSafeAreaLayer.h"
#include "lumora/loaders/LayerLoader.h"

namespace lumora {

class LayerColorLoader : public LoaderOf<engine::LayerColor, LayerLoader> {
public:
    LayerColorLoader();
};

class LayerGradientLoader : public LoaderOf<engine::LayerGradient, LayerLoader> {
public:
    LayerGradientLoader();
};

class BlockTouchLayerLoader : public LoaderOf<engine::BlockTouchLayer, LayerLoader> {};

/// Ignores the stored position and size, because a safe-area layer lays itself out.
class OrvSafeAreaLayerLoader : public LoaderOf<OrvSafeAreaLayer> {
public:
    OrvSafeAreaLayerLoader();
};

}  // namespace lumora
