#pragma once

#include "engine/actions/ActionEase.h"

namespace lumora {

/// An easing that jumps to the inner action's end value as soon as it starts.
class ORVEaseInstant : public engine::ActionEase {
public:
    /// Returns the action, or null if `inner` is null.
    static ORVEaseInstant* create(engine::ActionInterval* inner);
    bool init(engine::ActionInterval* inner) { return initWithAction(inner); }
    ORVEaseInstant* clone() const override { return create(cloneInner()); }
    /// Returns the reversed action, or null if the inner action cannot be reversed.
    ORVEaseInstant* reverse() const override { return create(inner_->reverse()); }

    /// Applies the jump immediately instead of waiting for the next frame.
    void begin() override { update(0); }
    void update(float progress) override { inner_->update(progress < 0 ? 0 : 1); }
};

/// Eases an action along a cubic Bezier curve from (0, 0) to (1, 1), where x is time and y is progress.
class EaseBezierByTimeAction : public engine::ActionEase {
public:
    /// Returns the action, or null if `inner` is null.
    static EaseBezierByTimeAction* create(engine::ActionInterval* inner);
    bool init(engine::ActionInterval* inner) { return initWithAction(inner); }
    EaseBezierByTimeAction* clone() const override;
    /// Returns the reversed action, whose four curve parameters are in the opposite order, or null if the
    /// inner action cannot be reversed.
    EaseBezierByTimeAction* reverse() const override;

    /// Sets the two inner control points. Both are (0, 0) by default.
    virtual void setBezierParamer(float x1, float y1, float x2, float y2);
    void update(float progress) override;

private:
    float x1_ = 0;
    float y1_ = 0;
    float x2_ = 0;
    float y2_ = 0;
};

}  // namespace lumora
