/*
 * Keeps replacement colours and pictures by slot name and applies them when a slot is drawn. Slots
 * without an entry keep their baked look.
 */
#include "lumora/bake/BakeSlotLooks.h"

#include <algorithm>

#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"

using engine::Color4B;
using engine::Color4F;

Color4F BakeSlotLooks::getColor(const std::string& slotName) const {
    const auto found = colors_.find(slotName);
    return found == colors_.end() ? Color4F{0, 0, 0, 0} : found->second;
}

Color4B BakeSlotLooks::tint(const std::string& slotName, Color4B baked) const {
    if (colors_.empty())
        return baked;
    const auto found = colors_.find(slotName);
    if (found == colors_.end())
        return baked;
    const Color4F& color = found->second;
    // Only the alpha of the baked colour is kept. A colour with alpha 0.5 on a baked alpha of 200
    // gives alpha 100, and a red of 1 then becomes 100 as well.
    const float alpha = std::min(color.a, 1.0f) * float(baked.a);
    const auto premultiplied = [alpha](float channel) {
        return engine::toByte(std::min(channel, 1.0f) * alpha);
    };
    return {premultiplied(color.r), premultiplied(color.g), premultiplied(color.b), engine::toByte(alpha)};
}

void BakeSlotLooks::setPicture(const std::string& slotName, const OrvSkinInfo& skin) {
    Picture& picture = pictures_[slotName];
    picture.skin = skin;
    // Set even if the texture stays the same, because the corners within it may differ.
    picture.isNew = true;
}

const BakeSlotLooks::Picture* BakeSlotLooks::findPicture(const std::string& slotName,
                                                         BKAE_FRAME_PLAY* state) {
    if (pictures_.empty())
        return nullptr;
    const auto found = pictures_.find(slotName);
    if (found == pictures_.end())
        return nullptr;
    Picture& picture = found->second;
    // Looked up at each call, so a sprite frame that is loaded, replaced or removed later takes
    // effect.
    const engine::SpriteFrame* const frame =
        engine::SpriteFrameCache::getInstance()->findSpriteFrameByName(picture.skin.frameName);
    engine::Texture* const texture = frame ? frame->getTexture() : nullptr;
    // This also covers a texture that has disappeared, after which the baked coordinates have to
    // be written again.
    if (picture.isNew || !(picture.texture == texture))
        state->uvDone = false;
    picture.isNew = false;
    picture.texture = texture;
    return texture ? &picture : nullptr;
}
