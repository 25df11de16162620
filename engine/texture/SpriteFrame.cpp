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

SpriteFrame* SpriteFrame::create(const std::string& file) {
    Texture* texture = Director::getInstance()->getTextureCache()->addImage(file);
    if (!texture)
        return nullptr;
    SpriteFrame* frame = createWithTexture(texture, Rect({}, texture->getContentSize()));
    frame->setName(file);
    return frame;
}

}  // namespace engine
