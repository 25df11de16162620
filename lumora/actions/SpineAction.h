#pragma once

#include "engine/actions/ActionInterval.h"
#include "lumora/actions/SpineActionInstant.h"

namespace lumora {

/// Plays an EditorSkeletonAnimation from the given frame for the action's duration, then resets it to its
/// setup pose. Does nothing on other nodes.
class SpineAction : public engine::ActionInterval {
public:
    static SpineAction* create(float duration, const SkeletonFrame& frame);
    bool initWithDuration(float duration, const SkeletonFrame& frame);
    SpineAction* clone() const override { return create(getDuration(), frame_); }

    void startWithTarget(engine::Node* target) override;
    void update(float) override {}
    void stop() override;

private:
    SkeletonFrame frame_;
};

}  // namespace lumora
