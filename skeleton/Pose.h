#pragma once

#include <cstdint>
#include <vector>

#include "skeleton/SkeletonDescription.h"

namespace skeleton {

struct SlotPose {
    engine::Color4F color;
    /// The attachment name shown, or none.
    uint16_t attachment = none;
};

/// All that animations change.
struct Pose {
    std::vector<BoneTransform> bones;
    std::vector<SlotPose> slots;
    /// Slots, the rearmost first.
    std::vector<uint16_t> drawOrder;

    /// Moves this pose towards `other`, which has the same bones and slots: 0 changes nothing, 1 gives the
    /// bones and colours of `other`. Attachments and draw order stay. Bones turn the short way round.
    void blendTowards(const Pose& other, float amount);
};

}  // namespace skeleton
