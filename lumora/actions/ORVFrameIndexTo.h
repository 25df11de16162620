#pragma once

#include "engine/actions/ActionInterval.h"

namespace lumora {

/// Animates the frame index of a KelmFrameActionSprite. Does nothing on other nodes.
class ORVFrameIndexTo : public engine::ActionInterval {
public:
    static ORVFrameIndexTo* create(float duration, int start, int end);
    bool initWithDuration(float duration, int start, int end);
    ORVFrameIndexTo* clone() const override { return create(duration_, start_, end_); }

    void update(float progress) override;

private:
    int start_ = 0;
    int end_ = 0;
};

/// The name of the action in binary scenes.
using BinFrameIndexTo = ORVFrameIndexTo;

}  // namespace lumora
