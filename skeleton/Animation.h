#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "skeleton/Pose.h"

namespace skeleton {

/// The keys of one channel of one bone or slot. Between two keys values run evenly.
struct ValueTimeline {
    Channel channel;
    uint16_t target;
    uint32_t keyCount;
    // Where its keys begin in the animation's lists.
    uint32_t firstTime;
    uint32_t firstValue;
};

/// An animation as skeletons play it. Never changed once it is built.
struct Animation {
    std::string name;
    /// Seconds.
    float duration = 0;

    std::vector<ValueTimeline> timelines;
    std::vector<float> times;
    // Already combined with the setup pose.
    std::vector<float> values;
    std::vector<AttachmentTimeline> attachments;
    std::vector<DrawOrderKey> drawOrders;
    std::vector<EventKey> events;

    /// Puts what this animation has keys for to its place at `time`; the rest of the pose stays.
    void apply(float time, Pose* pose) const;
};

}  // namespace skeleton
