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
    /// From points to the pixels of what is drawn into, with y upwards.
    struct Mapping {
        Vec2 scale{1, 1};  // pixels a point
        Vec2 origin;       // the pixel of the point (0, 0)
    };

    static View* create(const Size& frameSize);
    bool init(const Size& frameSize);

    void setName(const std::string& name) { name_ = name; }
    const std::string& getName() const { return name_; }

    /// The surface in pixels. Screens are laid out once, so a new size does not change the visible size that
    /// a design resolution gave: all of it is shown, as large as it fits, in the middle of the surface.
    void setFrameSize(const Size& pixels);
    const Size& getFrameSize() const { return frameSize_; }

    /// Fixed width keeps the design's width and gives the height that the surface leaves, and the other way
    /// round.
    void setDesignResolutionSize(float width, float height, ResolutionPolicy policy);

    /// The frame size until a design resolution is set.
    Size getVisibleSize() const { return visibleSize_; }
    /// The part without notches and rounded corners, in points.
    Rect getSafeAreaRect() const;

    /// Pixels a point.
    float getScaleX() const { return surface_.scale.x; }
    float getScaleY() const { return surface_.scale.y; }
    /// Converts a surface position (pixels, y downwards) to a world point.
    Vec2 pixelsToPoints(float x, float y) const;

    /// Applies the viewport, or a scissor rectangle given in points.
    void setViewport() const;
    void setScissorInPoints(const Rect& rect) const;
    bool isScissorEnabled() const;
    Rect getScissorRect() const;
    /// The mapping of scissor rectangles while something else than the surface is drawn into. Answers the
    /// previous one, to restore.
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
