#include "skeleton/Animation.h"

#include <algorithm>

namespace skeleton {

namespace {

// Returns the last keyframe at or before `time`, or null if there is none.
template <typename Key>
const Key* lastKey(const std::vector<Key>& keys, float time) {
    const auto next = std::upper_bound(keys.begin(), keys.end(), time,
                                       [](float t, const Key& key) { return t < key.time; });
    return next == keys.begin() ? nullptr : &next[-1];
}

// Writes the timeline's values at `time` to `result`, which must have room for one keyframe's values.
void sample(const Animation& animation, const ValueTimeline& timeline, float time, float* result) {
    const int width = widthOf(timeline.channel);
    const float* const times = &animation.times[timeline.firstTime];
    const float* const values = &animation.values[timeline.firstValue];
    const size_t next = std::upper_bound(times, times + timeline.keyCount, time) - times;
    if (next == 0 || next == timeline.keyCount) {
        std::copy_n(values + (next ? next - 1 : 0) * width, width, result);
        return;
    }
    const float* const from = values + (next - 1) * width;
    const float* const to = from + width;
    const float passed = (time - times[next - 1]) / (times[next] - times[next - 1]);
    for (int i = 0; i < width; ++i)
        result[i] = from[i] + (to[i] - from[i]) * passed;
}

}  // namespace

void Animation::apply(float time, Pose* pose) const {
    for (const ValueTimeline& timeline : timelines) {
        float value[4];
        sample(*this, timeline, time, value);
        switch (timeline.channel) {
            case Channel::Rotation:
                pose->bones[timeline.target].rotation = value[0];
                break;
            case Channel::Position:
                pose->bones[timeline.target].position = {value[0], value[1]};
                break;
            case Channel::Scale:
                pose->bones[timeline.target].scale = {value[0], value[1]};
                break;
            case Channel::Shear:
                pose->bones[timeline.target].shear = {value[0], value[1]};
                break;
            case Channel::Color:
                pose->slots[timeline.target].color = {value[0], value[1], value[2], value[3]};
                break;
        }
    }
    for (const AttachmentTimeline& timeline : attachments) {
        if (const AttachmentKey* key = lastKey(timeline.keys, time))
            pose->slots[timeline.slot].attachment = key->attachment;
    }
    if (const DrawOrderKey* key = lastKey(drawOrders, time))
        pose->drawOrder = key->slots;
}

}  // namespace skeleton
