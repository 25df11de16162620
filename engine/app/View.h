#pragma once

#include <string>
#include <utility>

#include "engine/base/RefCounted.h"
#include "engine/math/Geometry.h"

namespace engine {

enum class ResolutionPolicy { None, FixedWidth, FixedHeight };

/// Maps the surface's pixels to the design's points. World points run from the lower left corner of the
/// visible area.
class View : public RefCounted {
public:
    static View* create(const Size& frameSize);
    bool init(const Size& frameSize);

    void setName(const std::string& name) { name_ = name; }
    const std::string& getName() const { return name_; }

    /// The surface in pixels.
    void setFrameSize(const Size& pixels);
    const Size& getFrameSize() const { return frameSize_; }

    /// Fixed width keeps the design's width and gives the height that the surface leaves, and the other way
    /// round.
    void setDesignResolutionSize(float width, float height, ResolutionPolicy policy);

    /// The frame size until a design resolution is set.
    Size getVisibleSize() const;
    /// The part without notches and rounded corners, in points.
    Rect getSafeAreaRect() const;

    /// Pixels a point.
    float getScaleX() const { return scaleX_; }
    float getScaleY() const { return scaleY_; }
    /// Converts a surface position (pixels, y downwards) to a world point.
    Vec2 pixelsToPoints(float x, float y) const;

    /// Applies the viewport, or a scissor rectangle given in points.
    void setViewport() const;
    void setScissorInPoints(const Rect& rect) const;
    bool isScissorEnabled() const;
    Rect getScissorRect() const;
    /// Pixels a point of scissor rectangles while something else than the surface is drawn into. Answers the
    /// previous value, to restore.
    Vec2 exchangeScissorScale(Vec2 scale) { return std::exchange(scissorScale_, scale); }

    bool isVREnabled() const { return false; }

private:
    void updateScale();

    std::string name_;
    Size frameSize_;
    Size designSize_;
    ResolutionPolicy policy_ = ResolutionPolicy::None;
    float scaleX_ = 1;
    float scaleY_ = 1;
    Vec2 scissorScale_{1, 1};
};

}  // namespace engine
