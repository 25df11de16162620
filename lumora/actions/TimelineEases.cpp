#include "lumora/actions/TimelineEases.h"

namespace lumora {

ORVEaseInstant* ORVEaseInstant::create(engine::ActionInterval* inner) {
    return engine::create<ORVEaseInstant>(inner);
}

EaseBezierByTimeAction* EaseBezierByTimeAction::create(engine::ActionInterval* inner) {
    return engine::create<EaseBezierByTimeAction>(inner);
}

EaseBezierByTimeAction* EaseBezierByTimeAction::clone() const {
    EaseBezierByTimeAction* const copy = create(cloneInner());
    if (copy)
        copy->setBezierParamer(x1_, y1_, x2_, y2_);
    return copy;
}

EaseBezierByTimeAction* EaseBezierByTimeAction::reverse() const {
    EaseBezierByTimeAction* const reversed = create(inner_->reverse());
    if (reversed)
        reversed->setBezierParamer(y2_, x2_, y1_, x1_);
    return reversed;
}

void EaseBezierByTimeAction::setBezierParamer(float x1, float y1, float x2, float y2) {
    x1_ = x1;
    y1_ = y1;
    x2_ = x2;
    y2_ = y2;
}

void EaseBezierByTimeAction::update(float progress) {
    inner_->update(engine::tween::bezierByTime(x1_, y1_, x2_, y2_, progress));
}

}  // namespace lumora
