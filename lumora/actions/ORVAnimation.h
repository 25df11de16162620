#pragma once

#include "lumora/actions/TimelineInstant.h"

namespace lumora {

/// Plays a sequence of the scene whose root is the target node. Does nothing on other nodes.
class ORVAnimation : public TimelineInstant {
public:
    /// Creates the action. The ids -1 and -2 select the scene's auto-play sequence; if it has none, the scene
    /// is reset to its base values.
    static ORVAnimation* create(int sequenceId);
    bool initWithAnimationId(int sequenceId);
    ORVAnimation* clone() const override { return create(sequenceId_); }
    void update(float) override;

private:
    int sequenceId_ = 0;
};

}  // namespace lumora
