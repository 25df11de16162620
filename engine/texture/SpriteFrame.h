#pragma once

#include <string>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/math/Geometry.h"
#include "engine/texture/Texture.h"

namespace engine {

/// A rectangle of a texture that stands for one picture, with the transparent border that was trimmed off.
class SpriteFrame : public RefCounted {
public:
    /// The whole rectangle, untrimmed.
    static SpriteFrame* createWithTexture(Texture* texture, const Rect& rect);
    static SpriteFrame* createWithTexture(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                                          const Size& originalSize);
    /// The whole picture of a file, or null. The file's path becomes the frame's name.
    static SpriteFrame* create(const std::string& file);

    Texture* getTexture() const { return texture_.get(); }
    void setTexture(Texture* texture) { texture_ = texture; }

    /// Upper left corner based, as in the picture file; unrotated size.
    const Rect& getRect() const { return rect_; }
    const Rect& getRectInPixels() const { return rect_; }
    /// The picture stands turned by 90 degrees clockwise in the texture.
    bool isRotated() const { return rotated_; }
    /// From the middle of the untrimmed picture to the middle of the rectangle.
    Vec2 getOffset() const { return offset_; }
    Size getOriginalSize() const { return originalSize_; }

    /// The name that the frame was registered under.
    const std::string& getName() const { return name_; }
    void setName(const std::string& name) { name_ = name; }
    /// The sheet that it came from, as the caller named it, or "".
    virtual const std::string& getPlist() const { return plist_; }
    void setPlist(const std::string& plist) { plist_ = plist; }
    const std::string& getTextureFilename() const { return texture_ ? texture_->getPath() : name_; }

private:
    RefPtr<Texture> texture_;
    Rect rect_;
    Vec2 offset_;
    Size originalSize_;
    std::string name_;
    std::string plist_;
    bool rotated_ = false;
};

}  // namespace engine
