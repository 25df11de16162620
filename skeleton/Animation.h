#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "skeleton/Pose.h"

namespace skeleton {

/// The keyframes of one channel of one bone or slot. Values are interpolated linearly between keyframes.
struct ValueTimeline {
    Channel channel;
    uint16_t target;
    uint32_t keyCount;
    // The indices at which this timeline starts in Animation::times and Animation::values.
    uint32_t firstTime;
    uint32_t firstValue;
};

/// An animation in its runtime form. It is immutable once built.
struct Animation {
    std::string name;
    /// In seconds.
    float duration = 0;

    std::vector<ValueTimeline> timelines;
    std::vector<float> times;
    // Absolute values: the setup pose has already been applied to them.
    std::vector<float> values;
    std::vector<AttachmentTimeline> attachments;
    std::vector<DrawOrderKey> drawOrders;
    std::vector<EventKey> events;

    /// Sets every property that this animation has keyframes for to its value at `time`. The rest of the pose
    /// is left unchanged.
    void apply(float time, Pose* pose) const;
};

}  // namespace skeleton
