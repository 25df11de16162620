#pragma once

#include "engine/scene/Layer.h"

namespace engine {

/// Keeps every touch from what lies below it while it and all its ancestors are visible.
class BlockTouchLayer : public Layer {
public:
    static BlockTouchLayer* create();
    bool init() override;
};

}  // namespace engine
