/*
 * Turns a picture's rectangle, trim offset and untrimmed size into corner offsets and texture
 * coordinates for a particle's quad.
 */
#include "engine_ext/oparticle/ParticleQuadVertexInfo.h"

#include "engine/sprite/TextureMapping.h"
#include "engine/texture/Texture.h"

namespace OPX {

using engine::Rect, engine::Size, engine::Texture, engine::Vec2;

OPX_PARTICLEQUAD_VERTEX_INFO OPX_PARTICLEQUAD_VERTEX_INFO::Create(const Texture* texture, const Rect& rect,
                                                                  bool rotated, Vec2 offset,
                                                                  const Size& untrimmedSize) {
    OPX_PARTICLEQUAD_VERTEX_INFO info;
    if (untrimmedSize.width > 0) {
        // Half the untrimmed width is the unit for both axes, which keeps the proportions. For a
        // width of 100, a trimmed width of 60 and an offset of 10, left is -0.4 and right is 0.8.
        const float unit = untrimmedSize.width / 2;
        info.left = (offset.x - rect.size.width / 2) / unit;
        info.right = (offset.x + rect.size.width / 2) / unit;
        info.bottom = (rect.size.height / 2 - offset.y) / unit;
        info.top = (rect.size.height / 2 + offset.y) / unit;
    }
    // Without a texture, the rectangle's own size stands in for the texture's.
    const engine::TextureMapping picture(rect, rotated, texture ? texture->getContentSize() : rect.size);
    info.uvTopLeft = picture.at(0, 0);
    info.uvTopRight = picture.at(1, 0);
    info.uvBottomLeft = picture.at(0, 1);
    info.uvBottomRight = picture.at(1, 1);
    return info;
}

}  // namespace OPX
