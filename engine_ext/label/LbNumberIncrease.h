#pragma once

#include "engine/actions/ActionInterval.h"

namespace orvaction {

/// Counts the number that a Label, an OrvLabel or a LabelPlus shows from one value to another, one step a
/// frame. Other nodes stay unchanged.
class LbNumberIncrease : public engine::ActionInterval {
public:
    static LbNumberIncrease* create(float duration, int from, int to);
    bool init(float duration, int from, int to);

    void startWithTarget(engine::Node* target) override;
    void stop() override;
    void update(float progress) override;

private:
    void show(int number) const;

    int from_ = 0;
    int to_ = 0;
    /// Frames of the whole run at the director's pace.
    double frameCount_ = 0;
    int frame_ = 0;
};

}  // namespace orvaction
