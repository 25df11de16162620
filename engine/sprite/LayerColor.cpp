/*
 * Fills the content rectangle with one quad whose corner colours come from colorAt(), which
 * subclasses override to vary the fill. draw() rebuilds the quad from the current size, colour,
 * opacity and blend function, so a setter only has to store its value. The create() overloads
 * build on each other, adding first the colour and then the size.
 */
#include "engine/sprite/LayerColor.h"

#include "engine/render/GLProgram.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Renderer.h"

namespace engine {

LayerColor* LayerColor::create() {
    return engine::create<LayerColor>();
}

LayerColor* LayerColor::create(Color4B color) {
    LayerColor* layer = create();
    if (layer) {
        layer->setColor({color.r, color.g, color.b});
        // init() leaves the layer transparent, so the colour's alpha has to be applied as the
        // opacity.
        layer->setOpacity(color.a);
    }
    return layer;
}

LayerColor* LayerColor::create(Color4B color, float width, float height) {
    LayerColor* layer = create(color);
    if (layer)
        layer->setContentSize({width, height});
    return layer;
}

LayerColor::LayerColor() = default;
LayerColor::~LayerColor() = default;

bool LayerColor::init() {
    if (!Layer::init())
        return false;
    setColor(Color3B::black);
    setOpacity(0);
    return true;
}

void LayerColor::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    // Draw even a transparent layer, because it may be the stencil of a clipping node.
    if (!renderer->checkVisibility(transform, contentSize_))
        return;
    // Corners are fractions of the content size, and y = 1 is the top edge.
    quad_.topLeft = makeCorner(0, 1);
    quad_.bottomLeft = makeCorner(0, 0);
    quad_.topRight = makeCorner(1, 1);
    quad_.bottomRight = makeCorner(1, 0);
    GLProgramState* state = getGLProgramState();
    if (!state)
        state = GLProgramState::getOrCreateWithGLProgramName(GLProgram::positionColor);
    command_.init(getGlobalZOrder(), nullptr, state, blend_, &quad_, 1, transform, flags);
    renderer->addCommand(&command_);
}

// Ignores the corner, which gives an even fill. The displayed values are used, not the node's own
// settings alone.
Color4F LayerColor::colorAt(Vec2 /*corner*/) const {
    const Color3B color = getDisplayedColor();
    return toColor4F({color.r, color.g, color.b, getDisplayedOpacity()});
}

// Scales a fractional corner to points and converts its colour to bytes. For red 1 at opacity 0.5,
// a premultiplied source factor makes scale 127.5 and red 128; with another source factor scale is
// 255 and red stays full. Alpha is the same in both cases.
Vertex LayerColor::makeCorner(float x, float y) const {
    const Color4F color = colorAt({x, y});
    // A source factor of GL_ONE expects premultiplied colours.
    const float scale = 255 * (blend_.src == BlendFunc::premultiplied.src ? color.a : 1);
    const auto byte = [](float value) { return toByte(value + 0.5f); };
    Vertex vertex;
    vertex.x = x * contentSize_.width;
    vertex.y = y * contentSize_.height;
    vertex.color = {byte(color.r * scale), byte(color.g * scale), byte(color.b * scale), byte(color.a * 255)};
    return vertex;
}

}  // namespace engine
