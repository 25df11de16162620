#pragma once

#include <cstdint>
#include <vector>

#include "skeleton/SkeletonDescription.h"

namespace skeleton {

struct SlotPose {
    engine::Color4F color;
    /// The index of the attachment name that the slot shows, or `none`.
    uint16_t attachment = none;
};

/// The part of a skeleton's state that animations change.
struct Pose {
    std::vector<BoneTransform> bones;
    std::vector<SlotPose> slots;
    /// Slot indices, from back to front.
    std::vector<uint16_t> drawOrder;

    /// Blends this pose towards `other`, which must have the same bones and slots. An `amount` of 0 changes
    /// nothing, and 1 gives the bone transforms and colours of `other`. Rotations take the shortest path.
    /// Attachments and the draw order are not changed.
    void blendTowards(const Pose& other, float amount);
};

}  // namespace skeleton
