#include "engine/particle/ParticleQuads.h"

#include <cmath>

#include "engine/render/Renderer.h"
#include "engine/sprite/TextureMapping.h"
#include "engine/texture/Texture.h"

namespace engine {

namespace {

// Converts particle colours to vertex colours, applying the node's displayed colour and opacity.
class ColorScale {
public:
    explicit ColorScale(const ParticleEmitter& system) : premultiplies_(system.isOpacityModifyRGB()) {
        const Color3B color = system.getDisplayedColor();
        alpha_ = system.getDisplayedOpacity();
        const float opacity = alpha_ / 255;
        red_ = color.r * opacity;
        green_ = color.g * opacity;
        blue_ = color.b * opacity;
    }

    Color4B at(const ParticleData& p, size_t i) const {
        const float factor = premultiplies_ ? p.alpha[i] : 1;
        return {toByte(p.red[i] * factor * red_), toByte(p.green[i] * factor * green_),
                toByte(p.blue[i] * factor * blue_), toByte(p.alpha[i] * alpha_)};
    }

private:
    bool premultiplies_;
    float red_;
    float green_;
    float blue_;
    float alpha_;
};

// Converts particle positions to node space for drawing.
class ParticlePlaces {
public:
    explicit ParticlePlaces(const ParticleEmitter& system)
        : type_(system.getPositionType()), emitter_(system.getEmitterPosition()) {
        if (type_ == ParticleEmitter::positionFree) {
            worldToNode_ = system.getWorldToNodeTransform();
            emitter_ = worldToNode_.transformPoint(emitter_);
        }
    }

    Vec2 at(const ParticleData& p, size_t i) const {
        const Vec2 place(p.x[i], p.y[i]);
        const Vec2 start(p.startX[i], p.startY[i]);
        switch (type_) {
            case ParticleEmitter::positionFree:
                return place + worldToNode_.transformPoint(start) - emitter_;
            case ParticleEmitter::positionRelative:
                return place + start - emitter_;
            default:
                return place;
        }
    }

private:
    int type_;
    Vec2 emitter_;
    Mat4 worldToNode_ = Mat4::identity;
};

void setVertex(Vertex* vertex, Vec2 place, Color4B color, Tex2F texCoord) {
    vertex->x = place.x;
    vertex->y = place.y;
    vertex->color = color;
    vertex->texCoord = texCoord;
}

}  // namespace

void ParticleQuads::allocate(size_t capacity) {
    quads_.assign(capacity, {});
}

void ParticleQuads::setTextureRect(const Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                                   const Size& untrimmedSize) {
    const TextureMapping picture(rect, rotated, texture ? texture->getContentSize() : rect.size);
    topLeft_ = picture.at(0, 0);
    topRight_ = picture.at(1, 0);
    bottomLeft_ = picture.at(0, 1);
    bottomRight_ = picture.at(1, 1);

    const auto reach = [](float half, float side) { return side > 0 ? half * 2 / side : 0; };
    left_ = reach(rect.size.width / 2 - offset.x, untrimmedSize.width);
    right_ = reach(rect.size.width / 2 + offset.x, untrimmedSize.width);
    bottom_ = reach(rect.size.height / 2 - offset.y, untrimmedSize.height);
    top_ = reach(rect.size.height / 2 + offset.y, untrimmedSize.height);
}

void ParticleQuads::update(const ParticleEmitter& system, const ParticleData& particles, size_t count) {
    if (count == 0)
        return;
    const ParticlePlaces places(system);
    const ColorScale colors(system);
    for (size_t i = 0; i < count; i++) {
        const Vec2 centre = places.at(particles, i);
        const Color4B color = colors.at(particles, i);
        const float turn = degreesToRadians(-particles.rotation[i]);
        const float half = particles.size[i] / 2;
        // The right and up axes of the rotated particle, each half the particle's size long.
        const Vec2 across = Vec2(std::cos(turn), std::sin(turn)) * half;
        const Vec2 up(-across.y, across.x);

        Quad& quad = quads_[i];
        setVertex(&quad.topLeft, centre - across * left_ + up * top_, color, topLeft_);
        setVertex(&quad.bottomLeft, centre - across * left_ - up * bottom_, color, bottomLeft_);
        setVertex(&quad.topRight, centre + across * right_ + up * top_, color, topRight_);
        setVertex(&quad.bottomRight, centre + across * right_ - up * bottom_, color, bottomRight_);
    }
}

void ParticleQuads::draw(Renderer* renderer, const ParticleEmitter& system, size_t count,
                         const Mat4& transform, uint32_t flags) {
    if (count == 0 || !system.getTexture())
        return;
    command_.init(system.getGlobalZOrder(), system.getTexture(), system.getGLProgramState(),
                  system.getBlendFunc(), quads_.data(), count, transform, flags);
    renderer->addCommand(&command_);
}

}  // namespace engine
