/*
 * Draws a glowing strip between two points as one textured quad that is rebuilt on every draw.
 * init() takes the cross-section texture, draw() places two corners at each end point, and
 * prepareProgram() supplies the shader state with its time and length. The renderer receives
 * pointers to the quad and the command, so both are members rather than locals.
 */
#include "engine/sprite/BeamNode.h"

#include <array>
#include <cmath>

#include "engine/app/Director.h"
#include "engine/render/GLProgram.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Renderer.h"
#include "engine/texture/Texture.h"

namespace engine {

namespace {

constexpr float beamWidth = 40;

// Returns a white texture, one pixel wide, whose opacity falls off from the middle to both edges.
Texture* beamProfile() {
    // Built on the first call and shared by all beams.
    static Texture* const profile = [] {
        constexpr int height = 64;
        std::array<uint8_t, height * 4> pixels;
        for (int y = 0; y < height; ++y) {
            // Zero is the middle and 1 an edge. Row 0 gives |0.5 / 64 * 2 - 1| = 0.984, so its
            // glow is 255 * 0.016 squared, which truncates to 0.
            const float distance = std::fabs((float(y) + 0.5f) / height * 2 - 1);
            const auto glow = static_cast<uint8_t>(255 * std::pow(1 - distance, 2.0f));
            // All four channels get the same value, so the white is already multiplied by its
            // opacity.
            std::fill_n(pixels.begin() + y * 4, 4, glow);
        }
        auto* texture = new Texture();
        texture->initWithData(pixels.data(), 1, height, {1, height});
        return texture;
    }();
    return profile;
}

}  // namespace

BeamNode* BeamNode::create() {
    return engine::create<BeamNode>();
}

BeamNode::BeamNode() = default;
BeamNode::~BeamNode() = default;

bool BeamNode::init() {
    profile_ = beamProfile();
    return Node::init();
}

void BeamNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const Vec2 way = end_ - start_;
    if (!profile_ || way == Vec2())
        return;
    // Perpendicular to the beam and 20 long, so the quad reaches half the width to either side. A
    // zero-length beam has no such direction, hence the early return.
    const Vec2 side = Vec2(-way.y, way.x).normalized() * (beamWidth / 2);
    const Color4B color = vertexColor(getDisplayedColor(), getDisplayedOpacity(), true);
    const auto place = [&](Vertex* vertex, Vec2 point, float u, float v) {
        vertex->x = point.x;
        vertex->y = point.y;
        vertex->color = color;
        vertex->texCoord = {u, v};
    };
    place(&quad_.topLeft, start_ + side, 0, 0);
    place(&quad_.bottomLeft, start_ - side, 0, 1);
    place(&quad_.topRight, end_ + side, 1, 0);
    place(&quad_.bottomRight, end_ - side, 1, 1);

    // Light uses additive blending.
    command_.init(getGlobalZOrder(), profile_.get(), prepareProgram(), {1, 1}, &quad_, 1, transform, flags);
    renderer->addCommand(&command_);
}

GLProgramState* BeamNode::prepareProgram() {
    // A state set on the node takes precedence; the clock and the uniforms are then left alone.
    if (getGLProgramState())
        return getGLProgramState();
    GLProgram* program = GLProgramCache::getInstance()->getGLProgram("laser");
    if (!program)
        return nullptr;
    // A state belongs to one program, so it is replaced when the cache returns another program
    // under this name.
    if (!laser_ || laser_->getGLProgram() != program)
        laser_ = GLProgramState::create(program);
    // Time advances per draw, so the animation pauses while the beam is not drawn.
    time_ += Director::getInstance()->getDeltaTime();
    laser_->setUniformFloat("u_time", time_);
    laser_->setUniformFloat("u_length", start_.distance(end_));
    return laser_.get();
}

}  // namespace engine
