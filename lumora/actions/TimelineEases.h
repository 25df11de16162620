#pragma once

#include "engine/actions/ActionEase.h"

namespace lumora {

/// Turns a gradual change into a jump at its beginning.
class ORVEaseInstant : public engine::ActionEase {
public:
    /// Null without an inner action.
    static ORVEaseInstant* create(engine::ActionInterval* inner);
    bool init(engine::ActionInterval* inner) { return initWithAction(inner); }
    ORVEaseInstant* clone() const override { return create(cloneInner()); }
    /// Null where the inner action has no reverse.
    ORVEaseInstant* reverse() const override { return create(inner_->reverse()); }

    /// The jump takes no time, so it does not wait for the next frame.
    void begin() override { update(0); }
    void update(float progress) override { inner_->update(progress < 0 ? 0 : 1); }
};

/// Runs an action along the curve with two control points between (0, 0) and (1, 1); x is the time.
class EaseBezierByTimeAction : public engine::ActionEase {
public:
    /// Null without an inner action.
    static EaseBezierByTimeAction* create(engine::ActionInterval* inner);
    bool init(engine::ActionInterval* inner) { return initWithAction(inner); }
    EaseBezierByTimeAction* clone() const override;
    /// Has the four numbers in the opposite order. Null where the inner action has no reverse.
    EaseBezierByTimeAction* reverse() const override;

    /// All 0 until set.
    virtual void setBezierParamer(float x1, float y1, float x2, float y2);
    void update(float progress) override;

private:
    float x1_ = 0;
    float y1_ = 0;
    float x2_ = 0;
    float y2_ = 0;
};

}  // namespace lumora
