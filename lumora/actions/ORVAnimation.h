#pragma once

#include "lumora/actions/TimelineInstant.h"

namespace lumora {

/// Plays a sequence of the scene whose root the node is; other nodes stay unchanged.
class ORVAnimation : public TimelineInstant {
public:
    /// -1 and -2 stand for the sequence that the scene plays by itself; without one it shows its base values.
    static ORVAnimation* create(int sequenceId);
    bool initWithAnimationId(int sequenceId);
    ORVAnimation* clone() const override { return create(sequenceId_); }
    void update(float) override;

private:
    int sequenceId_ = 0;
};

}  // namespace lumora
