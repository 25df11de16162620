/*
 * Converts between points and pixels through two mappings, one for the surface and one for scissor
 * boxes. A design resolution fixes the visible size and the scale; later frame sizes change only
 * the scale. Both paths end in showCentred(), which replaces both mappings. GL counts y upwards
 * but surface positions count it downwards, so conversions to and from the latter flip y with the
 * frame height.
 */
#include "engine/app/View.h"

#include <algorithm>
#include <cmath>

#include "engine/app/Platform.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/render/Gl.h"

namespace engine {
namespace {

bool hasArea(const Size& size) {
    return size.width > 0 && size.height > 0;
}

// Clamps before rounding, because a scene file can give a node any position.
GLint toPixel(float place) {
    return GLint(std::lround(std::clamp(place, -1e6f, 1e6f)));
}

// Returns the whole pixels that a rectangle in points covers, with y pointing up.
Rect toPixels(const Rect& rect, const View::Mapping& mapping) {
    const auto [scale, origin] = mapping;
    // Rounds the edges rather than the size, so that neighbours stay flush. At scale 1.5, the
    // spans 0 to 1 and 1 to 2 become 0 to 2 and 2 to 3, without a gap or overlap.
    const GLint left = toPixel(origin.x + rect.minX() * scale.x);
    const GLint bottom = toPixel(origin.y + rect.minY() * scale.y);
    const GLint right = toPixel(origin.x + rect.maxX() * scale.x);
    const GLint top = toPixel(origin.y + rect.maxY() * scale.y);
    // GL rejects a scissor box with a negative width or height.
    return {float(left), float(bottom), float(std::max(0, right - left)), float(std::max(0, top - bottom))};
}

}  // namespace

View* View::create(const Size& frameSize) {
    return engine::create<View>(frameSize);
}

bool View::init(const Size& frameSize) {
    setFrameSize(frameSize);
    return true;
}

void View::setFrameSize(const Size& pixels) {
    frameSize_ = pixels;
    if (!hasDesign_) {
        visibleSize_ = pixels;
        return;
    }
    // No scale can be computed for an empty size.
    if (!hasArea(pixels) || !hasArea(visibleSize_))
        return;
    // The smaller ratio makes both directions fit. If 400 x 300 points at scale 2 move to a 1600 x
    // 900 surface, growth is min(2, 1.5) = 1.5, the scale becomes 3 and 200 pixels stay free on
    // either side.
    const float growth = std::min(pixels.width / (visibleSize_.width * surface_.scale.x),
                                  pixels.height / (visibleSize_.height * surface_.scale.y));
    showCentred(surface_.scale * growth);
}

void View::setDesignResolutionSize(float width, float height, ResolutionPolicy policy) {
    if (!hasArea({width, height})) {
        log("View: a design resolution needs a width and a height");
        return;
    }
    Vec2 scale(frameSize_.width / width, frameSize_.height / height);
    // An empty surface would give a zero scale, by which the visible size is divided below.
    if (!hasArea(frameSize_))
        scale = {1, 1};
    else if (policy == ResolutionPolicy::FixedWidth)
        scale.y = scale.x;
    else if (policy == ResolutionPolicy::FixedHeight)
        scale.x = scale.y;
    hasDesign_ = true;
    // With FixedWidth, a 960 x 640 design on 1920 x 1080 pixels gets scale 2 and shows 960 x 540
    // points.
    visibleSize_ = {frameSize_.width / scale.x, frameSize_.height / scale.y};
    showCentred(scale);
}

void View::showCentred(Vec2 scale) {
    const Vec2 origin(std::round((frameSize_.width - visibleSize_.width * scale.x) / 2),
                      std::round((frameSize_.height - visibleSize_.height * scale.y) / 2));
    surface_ = scissor_ = {scale, origin};
}

Rect View::getSafeAreaRect() const {
    // The part of an inset that falls in the letterbox margin covers nothing.
    const auto [scale, margin] = surface_;
    const Platform::Insets& insets = Platform::getSafeAreaInsets();
    // An inset of 100 pixels with a margin of 40 and scale 2 takes 30 points.
    const float left = std::max(0.0f, insets.left - margin.x) / scale.x;
    const float right = std::max(0.0f, insets.right - margin.x) / scale.x;
    const float bottom = std::max(0.0f, insets.bottom - margin.y) / scale.y;
    const float top = std::max(0.0f, insets.top - margin.y) / scale.y;
    return {left, bottom, std::max(0.0f, visibleSize_.width - left - right),
            std::max(0.0f, visibleSize_.height - bottom - top)};
}

Vec2 View::pixelsToPoints(float x, float y) const {
    const auto [scale, origin] = surface_;
    return {(x - origin.x) / scale.x, (frameSize_.height - y - origin.y) / scale.y};
}

Rect View::pointsToPixels(const Rect& rect) const {
    const Rect upwards = toPixels(rect, surface_);
    return {{upwards.minX(), frameSize_.height - upwards.maxY()}, upwards.size};
}

void View::setViewport() const {
    const auto [scale, origin] = surface_;
    gl::Viewport(toPixel(origin.x), toPixel(origin.y), toPixel(visibleSize_.width * scale.x),
                 toPixel(visibleSize_.height * scale.y));
}

void View::setScissorInPoints(const Rect& rect) const {
    const auto [corner, size] = toPixels(rect, scissor_);
    gl::Scissor(GLint(corner.x), GLint(corner.y), GLint(size.width), GLint(size.height));
}

bool View::isScissorEnabled() const {
    return gl::IsEnabled(GL_SCISSOR_TEST) == GL_TRUE;
}

Rect View::getScissorRect() const {
    GLint box[4] = {};
    gl::GetIntegerv(GL_SCISSOR_BOX, box);
    const auto [scale, origin] = scissor_;
    // Inverts the mapping that setScissorInPoints() used, but returns the box after rounding to
    // whole pixels.
    return {(float(box[0]) - origin.x) / scale.x, (float(box[1]) - origin.y) / scale.y,
            float(box[2]) / scale.x, float(box[3]) / scale.y};
}

}  // namespace engine
