#pragma once

#include <cmath>

#include "engine/actions/ActionTransform.h"
#include "engine/base/RefPtr.h"
#include "engine/scene/Node.h"

/// A path that also turns its node, which is drawn pointing up, to face the way it goes.
template <typename Path>
class TurningPath : public Path {
public:
    void update(float progress) override {
        if (!this->target_)
            return;
        const engine::Vec2 before = this->previousPosition_;
        Path::update(progress);
        const engine::Vec2 step = this->target_->getPosition() - before;
        // A node that has not moved has no direction.
        if (step != engine::Vec2())
            this->target_->setRotation(90 - engine::radiansToDegrees(std::atan2(step.y, step.x)));
    }
};

class ColBezierTo : public TurningPath<engine::BezierTo> {
public:
    static ColBezierTo* create(float duration, const engine::BezierConfig& config) {
        return engine::create<ColBezierTo>(duration, config);
    }
    ColBezierTo* clone() const override { return create(duration_, config_); }
};

class ColJumpTo : public TurningPath<engine::JumpTo> {
public:
    static ColJumpTo* create(float duration, engine::Vec2 end, float height, int jumps) {
        return engine::create<ColJumpTo>(duration, end, height, jumps);
    }
    ColJumpTo* clone() const override { return create(duration_, end_, height_, jumps_); }
};
