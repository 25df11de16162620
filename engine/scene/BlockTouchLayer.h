#pragma once

#include "engine/scene/Layer.h"

namespace engine {

/// A layer that swallows every touch while it and all its ancestors are visible, so nodes below it get none.
class BlockTouchLayer : public Layer {
public:
    static BlockTouchLayer* create();
    bool init() override;
};

}  // namespace engine
