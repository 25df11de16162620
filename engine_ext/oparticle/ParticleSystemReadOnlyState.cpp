/*
 * Combines node scale, parent scale and render scale according to the scaling mode.
 */
#include "engine_ext/oparticle/ParticleSystemReadOnlyState.h"

#include "engine/scene/Node.h"

namespace OPX {

void ParticleSystemReadOnlyState::SetGlobalScale(const engine::Node& system) {
    globalScale = {1, 1, 1};
    if (scalingMode == hierarchy || scalingMode == local)
        globalScale = {system.getScaleX(), system.getScaleY(), system.getScaleZ()};
    if (scalingMode == hierarchy && system.getParent()) {
        engine::Vec3 scale, translation;
        engine::Vec4 rotation;
        // The parent's transform lacks the node's own scale, so the two are multiplied: 2 under a
        // parent of 3 gives 6.
        system.getParent()->getNodeToWorldTransform().decompose(&scale, &rotation, &translation);
        globalScale = {globalScale.x * scale.x, globalScale.y * scale.y, globalScale.z * scale.z};
    }
    // Applies in every mode, `none` included.
    globalScale = globalScale * GetRenderScale();
}

}  // namespace OPX
