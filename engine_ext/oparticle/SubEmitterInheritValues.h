#pragma once

#include <limits>

#include "engine/math/Color.h"

namespace OPX {

/// What particles take over from the particle that they were emitted from. The defaults change nothing.
struct SubEmitterInheritValues {
    engine::Color4B color;
    float size = 1;
    /// Degrees that are added to the particles' own rotation.
    float rotation = 0;
    float lifetime = 1;
    /// The point of the cycle at which the start curves are read, unless it is infinite.
    float duration = std::numeric_limits<float>::infinity();
};

}  // namespace OPX
