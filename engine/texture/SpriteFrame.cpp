/*
 * Builds autoreleased frames, all through the longer createWithTexture(), and stores their
 * measures as given, in texture pixels; the getters that return points divide by the scale ratio.
 */
#include "engine/texture/SpriteFrame.h"

#include "engine/app/Director.h"
#include "engine/texture/TextureCache.h"

namespace engine {

SpriteFrame* SpriteFrame::createWithTexture(Texture* texture, const Rect& rect) {
    return createWithTexture(texture, rect, false, {}, rect.size);
}

SpriteFrame* SpriteFrame::createWithTexture(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                                            const Size& originalSize, float scaleRatio) {
    auto* frame = new SpriteFrame();
    frame->texture_ = texture;
    frame->rect_ = rect;
    frame->rotated_ = rotated;
    frame->offset_ = offset;
    frame->originalSize_ = originalSize;
    frame->scaleRatio_ = scaleRatio;
    frame->autorelease();
    return frame;
}

Rect SpriteFrame::getTextureArea() const {
    const Size whole = texture_->getContentSizeInPixels();
    // A rotated image lies on its side, so its stored width and height are swapped: a rectangle of
    // 64 x 32 at (64, 32) in a texture of 256 x 128 gives (0.25, 0.25, 0.125, 0.5).
    const Size stored = rotated_ ? Size(rect_.size.height, rect_.size.width) : rect_.size;
    return {rect_.origin.x / whole.width, rect_.origin.y / whole.height, stored.width / whole.width,
            stored.height / whole.height};
}

SpriteFrame* SpriteFrame::create(const std::string& file) {
    Texture* texture = Director::getInstance()->getTextureCache()->addImage(file);
    if (!texture)
        return nullptr;
    SpriteFrame* frame = createWithTexture(texture, Rect({}, texture->getContentSize()));
    frame->setName(file);
    return frame;
}

}  // namespace engine
