#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

namespace lumora {

/// Rotates a node to an angle in degrees without taking the shortest way: from 350 to 10 it rotates back
/// through 340 degrees.
template <float (engine::Node::*get)() const, void (engine::Node::*set)(float)>
class FullTurnAction : public engine::ActionInterval {
public:
    static FullTurnAction* create(float duration, float degrees) {
        return engine::createWith<FullTurnAction>(&FullTurnAction::initWithDuration, duration, degrees);
    }
    bool initWithDuration(float duration, float degrees) {
        end_ = degrees;
        return ActionInterval::initWithDuration(duration);
    }
    FullTurnAction* clone() const override { return create(duration_, end_); }

    void startWithTarget(engine::Node* target) override {
        ActionInterval::startWithTarget(target);
        start_ = (target->*get)();
    }
    void update(float progress) override {
        (target_->*set)(progress == 1 ? end_ : start_ + (end_ - start_) * progress);
    }

private:
    float start_ = 0;
    float end_ = 0;
};

using ORVRotateTo = FullTurnAction<&engine::Node::getRotation, &engine::Node::setRotation>;
using ORVRotateXTo = FullTurnAction<&engine::Node::getRotationSkewX, &engine::Node::setRotationSkewX>;
using ORVRotateYTo = FullTurnAction<&engine::Node::getRotationSkewY, &engine::Node::setRotationSkewY>;

}  // namespace lumora
