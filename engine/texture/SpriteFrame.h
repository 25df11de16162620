#pragma once

#include <string>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"
#include "engine/texture/Texture.h"

namespace engine {

/// One image within a texture: its rectangle, and the transparent border that was trimmed from it. An image
/// that is stored at another scale still has its own size: what is not said to be in pixels is in points.
class SpriteFrame : public RefCounted {
public:
    /// Creates an untrimmed, unrotated frame that covers `rect`.
    static SpriteFrame* createWithTexture(Texture* texture, const Rect& rect);
    /// Creates a frame from its measures in pixels of the texture, of which `scaleRatio` make up a point.
    static SpriteFrame* createWithTexture(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                                          const Size& originalSize, float scaleRatio = 1);
    /// Creates a frame that covers a whole image file and is named `file`. Returns null if it
    /// cannot be loaded.
    static SpriteFrame* create(const std::string& file);

    Texture* getTexture() const { return texture_.get(); }
    void setTexture(Texture* texture) { texture_ = texture; }

    /// Returns the rectangle in the texture, measured from the upper left corner. Its size is
    /// the unrotated one.
    Rect getRect() const { return {rect_.origin / scaleRatio_, rect_.size / scaleRatio_}; }
    const Rect& getRectInPixels() const { return rect_; }
    /// Returns true if the image is stored rotated 90 degrees clockwise in the texture.
    bool isRotated() const { return rotated_; }
    /// Returns the part of the texture that the image takes up as it is stored, in texture coordinates.
    Rect getTextureArea() const;
    /// Returns the offset from the centre of the untrimmed image to the centre of the trimmed rectangle.
    Vec2 getOffset() const { return offset_ / scaleRatio_; }
    Vec2 getOffsetInPixels() const { return offset_; }
    /// Returns the size of the untrimmed image.
    Size getOriginalSize() const { return originalSize_ / scaleRatio_; }
    Size getOriginalSizeInPixels() const { return originalSize_; }
    /// Returns the number of texture pixels for each point of the image's width and height.
    float getScaleRatio() const { return scaleRatio_; }

    /// Returns the name that the frame was registered under.
    const std::string& getName() const { return name_; }
    void setName(const std::string& name) { name_ = name; }
    /// Returns the name of the sprite sheet that the frame came from, as it was passed to the cache, or "".
    virtual const std::string& getPlist() const { return plist_; }
    void setPlist(const std::string& plist) { plist_ = plist; }

private:
    RefPtr<Texture> texture_;
    Rect rect_;
    Vec2 offset_;
    Size originalSize_;
    float scaleRatio_ = 1;
    std::string name_;
    std::string plist_;
    bool rotated_ = false;
};

}  // namespace engine
