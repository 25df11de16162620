#pragma once

#include <string>
#include <vector>

namespace skeleton {
class SkeletonData;
}

namespace lumora {

/// What to bake of a skeleton.
struct BakeRequest {
    std::string skin;                      ///< if empty, the first one
    std::vector<std::string> attachBones;  ///< the bones whose ways are recorded for OrvBakeNodes to follow
    /// At the default rate, OrvBakeNode::playAnimation() plays at the skeleton's own speed.
    int framesPerSecond = 15;
};

/// Plays every animation of a skeleton and writes them as the bake file `folder` + "/" + `name` + ".obk". An
/// animation that cannot be baked is left out, and the reason is logged. So is the whole skeleton if its
/// pictures lie on several pages of the atlas, because an OrvBakeNode has one texture for all of them.
void bakeSkeleton(skeleton::SkeletonData* data, const BakeRequest& request, const std::string& name,
                  const std::string& folder);

}  // namespace lumora
