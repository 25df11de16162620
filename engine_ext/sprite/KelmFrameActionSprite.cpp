/*
 * Turns a prefix and an index into a frame name and changes the sprite's picture when the cache
 * knows that name.
 */
#include "engine_ext/sprite/KelmFrameActionSprite.h"

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"

KelmFrameActionSprite* KelmFrameActionSprite::create() {
    return engine::create<KelmFrameActionSprite>();
}

void KelmFrameActionSprite::setFrameIndex(int index) {
    // The index is kept even if no frame matches, so getFrameIndex() can then differ from the
    // picture shown.
    index_ = index;
    updateFramePrefixAndIndex();
}

void KelmFrameActionSprite::updateFramePrefixAndIndex() {
    const std::string name = prefix_ + std::to_string(index_) + ".png";
    const engine::SpriteFrame* const current = getSpriteFrame();
    if (engine::SpriteFrame* const frame = engine::SpriteFrameCache::getInstance()->findSpriteFrameByName(
            name, current ? current->getPlist() : ""))
        setSpriteFrame(frame);
}
