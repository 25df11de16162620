#pragma once

#include <string>
#include <utility>

#include "engine/base/RefCounted.h"
#include "engine/math/Geometry.h"

namespace engine {

enum class ResolutionPolicy { None, FixedWidth, FixedHeight };

/// Maps surface pixels to design points. The origin of world points is the lower left corner of the
/// visible area.
class View : public RefCounted {
public:
    /// A mapping from points to the pixels of a render target, with y pointing up.
    struct Mapping {
        Vec2 scale{1, 1};  // pixels per point
        Vec2 origin;       // the pixel position of the point (0, 0)
    };

    static View* create(const Size& frameSize);
    bool init(const Size& frameSize);

    void setName(const std::string& name) { name_ = name; }
    const std::string& getName() const { return name_; }

    /// Sets the surface size in pixels. Screens are laid out only once, so after a design resolution is
    /// set this no longer changes the visible size: the visible area is scaled to fit the new surface and
    /// centred in it. Set the design resolution again before the next screen is laid out.
    void setFrameSize(const Size& pixels);
    const Size& getFrameSize() const { return frameSize_; }

    /// Sets the design resolution. FixedWidth keeps the design width and derives the visible height
    /// from the surface's aspect ratio, and FixedHeight does the reverse. None stretches the design to
    /// fill the surface.
    void setDesignResolutionSize(float width, float height, ResolutionPolicy policy);

    /// Returns the visible size in points. It equals the frame size until a design resolution is set.
    Size getVisibleSize() const { return visibleSize_; }
    /// Returns the part of the visible area that is free of notches and rounded corners, in points.
    Rect getSafeAreaRect() const;

    /// Return the number of pixels per point.
    float getScaleX() const { return surface_.scale.x; }
    float getScaleY() const { return surface_.scale.y; }
    /// Converts a surface position (pixels, y downwards) to a world point.
    Vec2 pixelsToPoints(float x, float y) const;
    /// Returns the whole pixels of the surface that `rect` covers. Its origin is the upper left corner, with
    /// y pointing down.
    Rect pointsToPixels(const Rect& rect) const;

    /// Sets the GL viewport to the visible area.
    void setViewport() const;
    /// Sets the GL scissor box from a rectangle in points.
    void setScissorInPoints(const Rect& rect) const;
    bool isScissorEnabled() const;
    Rect getScissorRect() const;
    /// Sets the mapping for scissor rectangles, for drawing to a render target other than the surface.
    /// Returns the previous mapping, which the caller restores afterwards.
    Mapping exchangeScissorMapping(const Mapping& mapping) { return std::exchange(scissor_, mapping); }

    bool isVREnabled() const { return false; }

private:
    void showCentred(Vec2 scale);

    std::string name_;
    Size frameSize_;
    Size visibleSize_;
    bool hasDesign_ = false;
    Mapping surface_;
    Mapping scissor_;
};

}  // namespace engine
