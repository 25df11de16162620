#pragma once

#include "engine/actions/ActionInterval.h"

namespace orvaction {

/// An action that makes a Label, OrvLabel or LabelPlus count from one number to another, evenly over its
/// duration. It has no effect on other nodes.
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
};

}  // namespace orvaction
