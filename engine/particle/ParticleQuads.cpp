/*
 * Turns the simulated particles into textured quads and queues them for rendering as one command.
 * For each update, two helpers capture the system's transform and colour once, then convert every
 * particle with them. allocate() must have made room for at least `count` particles before
 * update() or draw(), because neither checks the size of the array.
 */
#include "engine/particle/ParticleQuads.h"

#include <cmath>

#include "engine/particle/ParticleMath.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {

// Converts particle colours to vertex colours, applying the node's displayed colour and opacity.
class ColorScale {
public:
    // alpha_ is a float, so the division keeps fractions: an opacity of 51 gives 0.2, and a red of
    // 200 becomes 40.
    explicit ColorScale(const ParticleEmitter& system) : premultiplies_(system.isOpacityModifyRGB()) {
        const Color3B color = system.getDisplayedColor();
        alpha_ = system.getDisplayedOpacity();
        const float opacity = alpha_ / 255;
        red_ = color.r * opacity;
        green_ = color.g * opacity;
        blue_ = color.b * opacity;
    }

    // The node's opacity always scales the colour, but the particle's own alpha does so only when
    // premultiplying. A red of 1 with alpha 0.5 and a red_ of 200 gives 100 then, and 200
    // otherwise.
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
        // The first two cases subtract the emitter's movement since the particle's birth, so that
        // the particle stays behind when the emitter moves. With a relative place of 5, a start of
        // 10 and an emitter now at 30, the result is -15. In other modes particles follow the
        // node.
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

void setVertex(Vertex* vertex, Vec2 place, float depth, Color4B color, Tex2F texCoord) {
    vertex->x = place.x;
    vertex->y = place.y;
    vertex->z = depth;
    vertex->color = color;
    vertex->texCoord = texCoord;
}

}  // namespace

void ParticleQuads::allocate(size_t capacity) {
    quads_ = std::vector<Quad>(capacity);
}

void ParticleQuads::update(const ParticleEmitter& system, const ParticleData& particles,
                           const ParticleShapes& shapes, size_t count) {
    if (count == 0)
        return;
    const ParticlePlaces places(system);
    const ColorScale colors(system);
    // Its sizes are 0, so all four extents are 0 and the corners of each quad meet at the
    // particle's centre.
    static const ParticleFrame blank(nullptr, {}, false, {}, {});
    const std::span<const ParticleFrame> frames =
        shapes.frames.empty() ? std::span(&blank, 1) : shapes.frames;
    const int lastFrame = static_cast<int>(frames.size()) - 1;
    for (size_t i = 0; i < count; i++) {
        const Vec2 centre = places.at(particles, i);
        const Color4B color = colors.at(particles, i);
        // Negated because positive rotations are clockwise with y pointing up: 90 degrees gives
        // the right axis (0, -1) and the up axis (1, 0).
        const float turn = degreesToRadians(-particles.rotation[i]);
        const float depth = shapes.depth ? shapes.depth[i] : 0;
        // With 4 frames, an index of 2.9 shows frame 2, 7 shows frame 3, and a negative or NaN
        // index shows frame 0.
        const ParticleFrame& frame =
            frames[shapes.frameIndex ? cutToWhole(shapes.frameIndex[i], lastFrame) : 0];
        // The right and up axes of the rotated particle, half its width and half its height long.
        const Vec2 axis(std::cos(turn), std::sin(turn));
        const Vec2 across = axis * (shapes.width[i] / 2);
        const Vec2 up = Vec2(-axis.y, axis.x) * (shapes.height[i] / 2);
        const Vec2 left = centre - across * frame.left;
        const Vec2 right = centre + across * frame.right;

        Quad& quad = quads_[i];
        setVertex(&quad.topLeft, left + up * frame.top, depth, color, frame.topLeft);
        setVertex(&quad.bottomLeft, left - up * frame.bottom, depth, color, frame.bottomLeft);
        setVertex(&quad.topRight, right + up * frame.top, depth, color, frame.topRight);
        setVertex(&quad.bottomRight, right - up * frame.bottom, depth, color, frame.bottomRight);
    }
}

void ParticleQuads::draw(Renderer* renderer, const ParticleEmitter& system, size_t count,
                         const Mat4& transform, uint32_t flags) {
    if (count == 0 || !system.getTexture())
        return;
    command_.init(system.getGlobalZOrder(), system.getTexture(), system.getGLProgramState(),
                  system.getBlendFunc(), quads_.data(), count, transform, flags);
    // The renderer gets the address of the member, so this object must stay alive while the
    // renderer uses the command.
    renderer->addCommand(&command_);
}

}  // namespace engine
