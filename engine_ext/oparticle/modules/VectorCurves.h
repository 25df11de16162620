#pragma once

#include "engine/math/Mat4.h"
#include "engine_ext/oparticle/AABB.h"
#include "engine_ext/oparticle/curves/MinMaxCurve.h"

namespace OPX {

/// Three curves that give a vector over a particle's life.
struct VectorCurves {
    /// Returns the box of all vectors whose coordinates are in the ranges that `findRange` returns for the
    /// curves, in the node's space and multiplied by `factor`.
    AABB FindBox(engine::Vec2 (MinMaxCurve::*findRange)() const, float factor,
                 const engine::Mat4& localToWorldNoScale) const;

    MinMaxCurve x;
    MinMaxCurve y;
    MinMaxCurve z;
    /// Whether the vector is a direction in the world, or one in the node's space.
    bool inWorldSpace = false;
};

}  // namespace OPX
