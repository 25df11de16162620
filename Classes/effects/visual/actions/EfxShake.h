#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Geometry.h"

/// An action that shakes a node about the position it had at the start, and puts it back there when it ends
/// or is stopped. It cannot be copied.
class EfxShake : public engine::ActionInterval {
public:
    /// Creates a shake that moves the node 60 times a second, by up to `strength` points on each axis.
    static EfxShake* create(float duration, float strength);
    /// Creates a shake that moves the node every `interval` 60ths of a second, starting with the first. With
    /// an interval of 0 the node moves only once.
    static EfxShake* createWithStrength(float duration, float strengthX, float strengthY, int interval);
    bool initWithDuration(float duration, float strengthX, float strengthY, int interval);

    /// Sets whether the shake grows from nothing to its full strength, which is the default, or has its full
    /// strength throughout.
    void setProgressScaling(bool enabled) { progressScaling_ = enabled; }

    void startWithTarget(engine::Node* target) override;
    void update(float progress) override;
    void stop() override;

private:
    engine::Vec2 home_;
    engine::Vec2 strength_;
    int interval_ = 1;
    /// The number of the latest move, from 0 on.
    int move_ = -1;
    bool progressScaling_ = true;
};
