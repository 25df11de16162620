/*
 * Narrows the view's scissor rectangle and later restores the earlier one. open() saves the
 * enclosing rectangle in the object, so an object can hold one clip at a time, and nested clips
 * must be closed in reverse order.
 */
#include "engine/ui/ScissorClip.h"

#include <algorithm>

#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/render/Gl.h"

namespace engine {
namespace {

// Returns the intersection, which is empty if the rectangles do not overlap.
Rect intersection(const Rect& a, const Rect& b) {
    // For the x ranges 0 to 10 and 20 to 30, x is 20 and the width 10 - 20 is raised to 0.
    const float x = std::max(a.minX(), b.minX());
    const float y = std::max(a.minY(), b.minY());
    return {x, y, std::max(0.0f, std::min(a.maxX(), b.maxX()) - x),
            std::max(0.0f, std::min(a.maxY(), b.maxY()) - y)};
}

}  // namespace

void ScissorClip::open(const Rect& rect) {
    const View* const view = Director::getInstance()->getView();
    hasOuter_ = view->isScissorEnabled();
    if (hasOuter_) {
        outer_ = view->getScissorRect();
        view->setScissorInPoints(intersection(outer_, rect));
    } else {
        gl::Enable(GL_SCISSOR_TEST);
        view->setScissorInPoints(rect);
    }
}

void ScissorClip::close() {
    if (hasOuter_)
        Director::getInstance()->getView()->setScissorInPoints(outer_);
    else
        gl::Disable(GL_SCISSOR_TEST);
}

}  // namespace engine
