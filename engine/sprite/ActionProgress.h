#pragma once

#include "engine/actions/ActionInterval.h"

namespace engine {

/// Animates the percentage of a ProgressTimer from one value to another. Has no effect on other nodes.
class ProgressFromTo : public ActionInterval {
public:
    static ProgressFromTo* create(float duration, float from, float to);
    bool init(float duration, float from, float to);
    ProgressFromTo* clone() const override { return create(duration_, from_, to_); }

    void update(float progress) override;

private:
    float from_ = 0;
    float to_ = 0;
};

}  // namespace engine
