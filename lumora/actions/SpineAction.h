#pragma once

#include "engine/actions/ActionInterval.h"
#include "lumora/actions/SpineActionInstant.h"

namespace lumora {

/// Lets an EditorSkeletonAnimation play from a frame on for some time; then it shows its setup pose. Other
/// nodes stay unchanged.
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
