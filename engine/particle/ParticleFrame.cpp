/*
 * Computes how far a possibly trimmed image extends from a particle's centre and which texture
 * coordinates its corners have.
 */
#include "engine/particle/ParticleFrame.h"

#include "engine/sprite/TextureMapping.h"
#include "engine/texture/Texture.h"

namespace engine {

namespace {

// For a 60 wide image in an untrimmed width of 100 with offset 10, the left reach is 20 * 2 / 100
// = 0.4 and the right 0.8. An empty side gives 0 instead of a division by zero.
float reach(float half, float side) {
    return side > 0 ? half * 2 / side : 0;
}

}  // namespace

ParticleFrame::ParticleFrame(const Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                             const Size& untrimmedSize)
    : left(reach(rect.size.width / 2 - offset.x, untrimmedSize.width)),
      right(reach(rect.size.width / 2 + offset.x, untrimmedSize.width)),
      bottom(reach(rect.size.height / 2 - offset.y, untrimmedSize.height)),
      top(reach(rect.size.height / 2 + offset.y, untrimmedSize.height)) {
    const TextureMapping picture(rect, rotated, texture ? texture->getContentSize() : rect.size);
    topLeft = picture.at(0, 0);
    topRight = picture.at(1, 0);
    bottomLeft = picture.at(0, 1);
    bottomRight = picture.at(1, 1);
}

}  // namespace engine
