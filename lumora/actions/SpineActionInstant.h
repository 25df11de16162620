#pragma once

#include <string>

#include "lumora/actions/TimelineInstant.h"

namespace lumora {

/// A point in time in a skeleton animation. The name "Null", like an empty name, means no animation.
struct SkeletonFrame {
    std::string animation;
    float time = 0;
    bool loop = true;

    bool isEmpty() const { return animation.empty() || animation == "Null"; }
};

/// Plays a skeleton animation from its start, or shows the setup pose if the frame is empty. The frame's
/// `time` is ignored. Does nothing on nodes that are not skeletons.
class SpineActionInstant : public TimelineInstant {
public:
    static SpineActionInstant* create(const SkeletonFrame& frame);
    bool initWithSkeletonFrame(const SkeletonFrame& frame);
    SpineActionInstant* clone() const override { return create(frame_); }
    void update(float) override;

private:
    SkeletonFrame frame_;
};

}  // namespace lumora
