#pragma once

#include "engine/actions/ActionInterval.h"

namespace lumora {

/// Counts through the pictures of a KelmFrameActionSprite; other nodes stay unchanged.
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

}  // namespace lumora
