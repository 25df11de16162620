#pragma once

#include <string>

#include "lumora/actions/TimelineInstant.h"

namespace lumora {

/// A place in a skeleton's animation. The name "Null" means the same as none.
struct SkeletonFrame {
    std::string animation;
    float time = 0;
    bool loop = true;

    bool isEmpty() const { return animation.empty() || animation == "Null"; }
};

/// Plays a skeleton's animation from its start, or shows the setup pose. Nodes without skeleton stay
/// unchanged. The time in the frame does not count.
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
