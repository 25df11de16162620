/*
 * Draws an image as up to nine quads, cut along insets so that the edges can keep their thickness
 * while the rest stretches. Changes to the frame, size, insets or rendering type mark the quads as
 * outdated, and the next visible draw() rebuilds them in updateQuads(), which calls cut() once per
 * axis and combines the resulting columns and rows. Colour and opacity changes only rewrite the
 * vertex colours through updateQuadColors(). Insets and positions refer to the untrimmed image,
 * but texture positions to the trimmed one.
 */
#include "engine/sprite/Scale9Sprite.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/render/GLProgram.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/TextureMapping.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"

namespace engine {

namespace {

// One row or column of slices: a span of the image (0 to 1) and the span that it is drawn to.
struct Strip {
    float pictureFrom = 0;
    float pictureTo = 1;
    float from = 0;
    float to = 0;
};

// Slices one axis. The trimmed image covers `trimStart` to `trimStart + trimLength` of
// the untrimmed `length`.
std::array<Strip, 3> cut(float length, float trimStart, float trimLength, float insetLow, float insetHigh,
                         float drawnLength) {
    insetLow = std::clamp(insetLow, 0.0f, length);
    // The low edge wins if the insets exceed the image: 20 and 20 on a length of 30 become 20 and
    // 10, with an empty centre.
    insetHigh = std::clamp(insetHigh, 0.0f, length - insetLow);
    // If the two edges do not fit, shrink them proportionally.
    const float edges = insetLow + insetHigh;
    // Insets of 10 and 10 at a drawn length of 10 shrink by 0.5 to 5 each.
    const float shrink = edges > drawnLength ? drawnLength / edges : 1;
    const std::array source{0.0f, insetLow, length - insetHigh, length};
    const std::array drawn{0.0f, insetLow * shrink, drawnLength - insetHigh * shrink, drawnLength};

    std::array<Strip, 3> strips;
    for (size_t i = 0; i < strips.size(); ++i) {
        // Each slice is limited to the part that has pixels. With length 30 trimmed to 3 to 27,
        // insets of 10 and a drawn length of 60, the first slice shows fractions 0 to 7/24, drawn
        // from 3 to 10. The centre has a stretch of 4 and is drawn from 10 to 50. A slice wholly
        // in the trimmed border gets equal ends, and updateQuads() skips it.
        const float from = std::clamp(source[i], trimStart, trimStart + trimLength);
        const float to = std::clamp(source[i + 1], trimStart, trimStart + trimLength);
        const float width = source[i + 1] - source[i];
        const float stretch = width > 0 ? (drawn[i + 1] - drawn[i]) / width : 0;
        strips[i].pictureFrom = (from - trimStart) / trimLength;
        strips[i].pictureTo = (to - trimStart) / trimLength;
        strips[i].from = drawn[i] + (from - source[i]) * stretch;
        // When the insets use up the whole image, the centre has no width but must still fill its
        // gap, so it repeats a single line of the image.
        strips[i].to = width > 0 ? drawn[i] + (to - source[i]) * stretch : drawn[i + 1];
    }
    return strips;
}

GLProgramState* grayState() {
    constexpr const char* key = "positionTextureGray";
    GLProgramCache* programs = GLProgramCache::getInstance();
    // The program is built on first use and then shared through the cache. Tint applies before the
    // conversion, and the weights sum to 1, so white stays white. Being linear, the conversion
    // suits premultiplied colours too.
    if (!programs->getGLProgram(key)) {
        programs->addGLProgram(GLProgram::createWithFragment(R"(
precision mediump float;
varying lowp vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
void main() {
    vec4 color = v_color * texture2D(u_texture, v_texCoord);
    gl_FragColor = vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a);
}
)"),
                               key);
    }
    return GLProgramState::getOrCreateWithGLProgramName(key);
}

}  // namespace

Scale9Sprite* Scale9Sprite::create() {
    return engine::create<Scale9Sprite>();
}

Scale9Sprite* Scale9Sprite::create(const std::string& file) {
    Scale9Sprite* sprite = create();
    return sprite->initWithFile(file) ? sprite : nullptr;
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrame(SpriteFrame* frame) {
    Scale9Sprite* sprite = create();
    return sprite->initWithSpriteFrame(frame) ? sprite : nullptr;
}

Scale9Sprite* Scale9Sprite::createWithSpriteFrameName(const std::string& name) {
    Scale9Sprite* sprite = create();
    return sprite->initWithSpriteFrameName(name) ? sprite : nullptr;
}

Scale9Sprite::Scale9Sprite() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

Scale9Sprite::~Scale9Sprite() = default;

bool Scale9Sprite::initWithFile(const std::string& file) {
    return initWithSpriteFrame(SpriteFrame::create(file));
}

bool Scale9Sprite::initWithSpriteFrame(SpriteFrame* frame) {
    if (!frame)
        return false;
    setSpriteFrame(frame);
    return true;
}

bool Scale9Sprite::initWithSpriteFrameName(const std::string& name) {
    return initWithSpriteFrame(SpriteFrameCache::getInstance()->getSpriteFrameByName(name));
}

void Scale9Sprite::setSpriteFrame(SpriteFrame* frame) {
    // Only compared below, never dereferenced, because replacing the old frame may free its
    // texture.
    const Texture* previous = frame_ ? frame_->getTexture() : nullptr;
    frame_ = frame;
    quadsDirty_ = true;
    if (!frame || !frame->getTexture())
        return;
    // Frames that share a texture keep the current blend function, so a custom one survives such a
    // change. A different texture resets it to match its alpha.
    if (frame->getTexture() != previous) {
        const bool premultiplied = frame->getTexture()->hasPremultipliedAlpha();
        blend_ = premultiplied ? BlendFunc::premultiplied : BlendFunc::nonPremultiplied;
        setOpacityModifyRGB(premultiplied);
    }
    setContentSize(getPreferredSize());
}

void Scale9Sprite::setPreferredSize(const Size& size) {
    preferredSize_ = size;
    setContentSize(size);
}

Size Scale9Sprite::getPreferredSize() const {
    return preferredSize_ == Size() && frame_ ? frame_->getOriginalSize() : preferredSize_;
}

void Scale9Sprite::setContentSize(const Size& size) {
    Node::setContentSize(size);
    quadsDirty_ = true;
}

void Scale9Sprite::setInset(float* inset, float value) {
    *inset = value;
    quadsDirty_ = true;
}

void Scale9Sprite::setRenderingType(RenderingType type) {
    renderingType_ = type;
    quadsDirty_ = true;
}

void Scale9Sprite::setState(State state) {
    state_ = state;
    setGLProgramState(state == State::Gray ? grayState() : nullptr);
}

void Scale9Sprite::setCopyFlip(int* direction, int value) {
    const int sign = (value > 0) - (value < 0);
    // Only a change of sign counts: after 5 is stored as 1, passing 3 does nothing.
    if (std::exchange(*direction, sign) != sign) {
        markTransformDirty();
        setContentSize(getContentSize());
    }
}

void Scale9Sprite::setOpacityModifyRGB(bool modify) {
    opacityModifyRGB_ = modify;
    updateQuadColors();
}

void Scale9Sprite::updateDisplayedColor(Color3B parentColor) {
    Node::updateDisplayedColor(parentColor);
    updateQuadColors();
}

void Scale9Sprite::updateDisplayedOpacity(uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    updateQuadColors();
}

void Scale9Sprite::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!frame_ || !frame_->getTexture() || !renderer->checkVisibility(transform, contentSize_))
        return;
    // This follows the visibility test, so a sprite off screen stays marked and is rebuilt once it
    // is seen.
    if (std::exchange(quadsDirty_, false))
        updateQuads();
    command_.init(getGlobalZOrder(), frame_->getTexture(), getGLProgramState(), blend_, quads_.data(),
                  quads_.size(), transform, flags);
    renderer->addCommand(&command_);
}

void Scale9Sprite::updateQuads() {
    quads_.clear();
    const Size full = frame_->getOriginalSize();
    const Rect rect = frame_->getRect();
    const Vec2 offset = frame_->getOffset();
    // cut() divides by these lengths.
    if (rect.size.width <= 0 || rect.size.height <= 0)
        return;

    const bool slice = renderingType_ == RenderingType::Slice;
    const bool thirds = slice && insetLeft_ + insetTop_ + insetRight_ + insetBottom_ == 0;
    // In Simple mode the insets are 0, which leaves the outer strips empty, and a single quad
    // shows the whole image.
    const auto inset = [&](float value, float length) { return thirds ? length / 3 : slice ? value : 0; };
    // The offset is measured from the centre of the untrimmed image: a width of 100 trimmed to 60
    // with offset 5 starts at 20 + 5 = 25. The vertical offset is subtracted because it points up
    // while rows are counted downwards.
    const auto columns =
        cut(full.width, (full.width - rect.size.width) / 2 + offset.x, rect.size.width,
            inset(insetLeft_, full.width), inset(insetRight_, full.width), contentSize_.width);
    // Rows run from top to bottom, as in the image.
    const auto rows =
        cut(full.height, (full.height - rect.size.height) / 2 - offset.y, rect.size.height,
            inset(insetTop_, full.height), inset(insetBottom_, full.height), contentSize_.height);

    const TextureMapping picture(frame_->getRectInPixels(), frame_->isRotated(),
                                 frame_->getTexture()->getContentSize());
    for (const Strip& row : rows) {
        for (const Strip& column : columns) {
            if (column.from >= column.to || row.from >= row.to)
                continue;
            Quad& quad = quads_.emplace_back();
            quad.topLeft.x = quad.bottomLeft.x = column.from;
            quad.topRight.x = quad.bottomRight.x = column.to;
            // In a height of 60, a row from 0 to 10 lies between y 60 and y 50.
            quad.topLeft.y = quad.topRight.y = contentSize_.height - row.from;
            quad.bottomLeft.y = quad.bottomRight.y = contentSize_.height - row.to;
            quad.topLeft.texCoord = picture.at(column.pictureFrom, row.pictureFrom);
            quad.topRight.texCoord = picture.at(column.pictureTo, row.pictureFrom);
            quad.bottomLeft.texCoord = picture.at(column.pictureFrom, row.pictureTo);
            quad.bottomRight.texCoord = picture.at(column.pictureTo, row.pictureTo);
        }
    }
    updateQuadColors();
}

void Scale9Sprite::updateQuadColors() {
    const Color4B color = vertexColor(getDisplayedColor(), getDisplayedOpacity(), opacityModifyRGB_);
    for (Quad& quad : quads_)
        quad.topLeft.color = quad.bottomLeft.color = quad.topRight.color = quad.bottomRight.color = color;
}

}  // namespace engine
