#pragma once

#include "engine/actions/ActionEase.h"

namespace lumora {

constexpr float jumpToEnd(float progress) {
    return progress < 0 ? 0 : 1;
}

/// Turns a gradual change into a jump at its beginning.
using ORVEaseInstant = engine::CurveEase<jumpToEnd>;

/// Runs an action along the curve with two control points between (0, 0) and (1, 1); x is the time.
class EaseBezierByTimeAction : public engine::ActionEase {
public:
    /// Null without an inner action.
    static EaseBezierByTimeAction* create(engine::ActionInterval* inner);
    bool init(engine::ActionInterval* inner) { return initWithAction(inner); }
    EaseBezierByTimeAction* clone() const override;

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
