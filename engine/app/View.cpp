#include "engine/app/View.h"

#include <algorithm>
#include <cmath>

#include "engine/app/Platform.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Gl.h"

namespace engine {

View* View::create(const Size& frameSize) {
    return engine::create<View>(frameSize);
}

bool View::init(const Size& frameSize) {
    setFrameSize(frameSize);
    return true;
}

void View::setFrameSize(const Size& pixels) {
    frameSize_ = pixels;
    updateScale();
}

void View::setDesignResolutionSize(float width, float height, ResolutionPolicy policy) {
    if (width <= 0 || height <= 0) {
        log("View: a design resolution needs a width and a height");
        return;
    }
    designSize_ = {width, height};
    policy_ = policy;
    updateScale();
}

void View::updateScale() {
    if (designSize_ == Size())
        return;
    scaleX_ = frameSize_.width / designSize_.width;
    scaleY_ = frameSize_.height / designSize_.height;
    if (policy_ == ResolutionPolicy::FixedWidth)
        scaleY_ = scaleX_;
    else if (policy_ == ResolutionPolicy::FixedHeight)
        scaleX_ = scaleY_;
    // A surface of no size has no scale.
    if (!(scaleX_ > 0 && scaleY_ > 0))
        scaleX_ = scaleY_ = 1;
    scissorScale_ = {scaleX_, scaleY_};
}

Size View::getVisibleSize() const {
    return {frameSize_.width / scaleX_, frameSize_.height / scaleY_};
}

Rect View::getSafeAreaRect() const {
    const Size size = getVisibleSize();
    const Platform::Insets& insets = Platform::getSafeAreaInsets();
    const float left = insets.left / scaleX_;
    const float bottom = insets.bottom / scaleY_;
    return {left, bottom, std::max(0.0f, size.width - left - insets.right / scaleX_),
            std::max(0.0f, size.height - bottom - insets.top / scaleY_)};
}

Vec2 View::pixelsToPoints(float x, float y) const {
    return {x / scaleX_, (frameSize_.height - y) / scaleY_};
}

void View::setViewport() const {
    gl::Viewport(0, 0, GLsizei(frameSize_.width), GLsizei(frameSize_.height));
}

void View::setScissorInPoints(const Rect& rect) const {
    // Clipping nodes may stand at any place that a scene file names.
    const auto pixel = [](float place) { return GLint(std::lround(std::clamp(place, -1e6f, 1e6f))); };
    const GLint left = pixel(rect.minX() * scissorScale_.x);
    const GLint bottom = pixel(rect.minY() * scissorScale_.y);
    const GLint right = pixel(rect.maxX() * scissorScale_.x);
    const GLint top = pixel(rect.maxY() * scissorScale_.y);
    gl::Scissor(left, bottom, std::max(0, right - left), std::max(0, top - bottom));
}

bool View::isScissorEnabled() const {
    return gl::IsEnabled(GL_SCISSOR_TEST) == GL_TRUE;
}

Rect View::getScissorRect() const {
    GLint box[4] = {};
    gl::GetIntegerv(GL_SCISSOR_BOX, box);
    return {float(box[0]) / scissorScale_.x, float(box[1]) / scissorScale_.y, float(box[2]) / scissorScale_.x,
            float(box[3]) / scissorScale_.y};
}

}  // namespace engine
