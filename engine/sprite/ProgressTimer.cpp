/*
 * Draws part of a sprite's image as a triangle fan whose extent follows a percentage. The progress
 * settings are only stored; draw() rebuilds the fan from them each time, as a rectangle in
 * buildBar() or a sector in buildSector(). Both hand fractions of the image to addPoint(), which
 * reads position, colour and texture coordinates from the held sprite. That sprite is not added as
 * a child, so the node passes colour, opacity and cascade changes on to it itself.
 */
#include "engine/sprite/ProgressTimer.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

#include "engine/render/Renderer.h"
#include "engine/sprite/Sprite.h"

namespace engine {

namespace {

// A sector has at most seven vertices: its centre, its two ends and four corners.
constexpr uint16_t fanIndices[] = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 6};

float between(float from, float to, float t) {
    return from + (to - from) * t;
}

}  // namespace

ProgressTimer* ProgressTimer::create(Sprite* sprite) {
    auto* timer = new ProgressTimer();
    timer->initWithSprite(sprite);
    timer->autorelease();
    return timer;
}

ProgressTimer::ProgressTimer() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

ProgressTimer::~ProgressTimer() = default;

// The node first takes over the sprite's colour and opacity, because setSprite() then writes the
// node's values back. Without this step a tinted sprite would lose its tint.
bool ProgressTimer::initWithSprite(Sprite* sprite) {
    if (sprite) {
        Node::setColor(sprite->getColor());
        Node::setOpacity(sprite->getOpacity());
    }
    setSprite(sprite);
    return true;
}

void ProgressTimer::setSprite(Sprite* sprite) {
    sprite_ = sprite;
    if (!sprite)
        return;
    setContentSize(sprite->getContentSize());
    sprite->setColor(getColor());
    sprite->setOpacity(getOpacity());
    updateCascade();
}

void ProgressTimer::setSpriteFrame(SpriteFrame* frame) {
    if (!sprite_)
        return;
    sprite_->setSpriteFrame(frame);
    setContentSize(sprite_->getContentSize());
}

void ProgressTimer::resetBySpriteFrame() {
    // The vertices are read from the sprite at each draw, so only the shader needs resetting.
    setGLProgramState(nullptr);
}

void ProgressTimer::setPercentage(float percentage) {
    // std::clamp() would let a NaN through, and the test for an empty timer in draw() would not
    // catch it either.
    percentage_ = std::isnan(percentage) ? 0 : std::clamp(percentage, 0.0f, 100.0f);
}

void ProgressTimer::setMidpoint(Vec2 midpoint) {
    midpoint_ = {std::clamp(midpoint.x, 0.0f, 1.0f), std::clamp(midpoint.y, 0.0f, 1.0f)};
}

void ProgressTimer::setColor(Color3B color) {
    if (sprite_)
        sprite_->setColor(color);
    Node::setColor(color);
}

void ProgressTimer::setOpacity(uint8_t opacity) {
    if (sprite_)
        sprite_->setOpacity(opacity);
    Node::setOpacity(opacity);
}

void ProgressTimer::setCascadeOpacityEnabled(bool enabled) {
    if (sprite_)
        sprite_->setCascadeOpacityEnabled(enabled);
    Node::setCascadeOpacityEnabled(enabled);
}

void ProgressTimer::updateDisplayedColor(Color3B parentColor) {
    if (sprite_)
        sprite_->updateDisplayedColor(parentColor);
    Node::updateDisplayedColor(parentColor);
}

void ProgressTimer::updateDisplayedOpacity(uint8_t parentOpacity) {
    if (sprite_)
        sprite_->updateDisplayedOpacity(parentOpacity);
    Node::updateDisplayedOpacity(parentOpacity);
}

void ProgressTimer::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (!sprite_ || !sprite_->getTexture() || percentage_ <= 0)
        return;
    fan_.clear();
    // A full sector covers the whole image, just like a full bar.
    if (type_ == Type::Bar || percentage_ == 100)
        buildBar(percentage_ / 100);
    else
        buildSector(percentage_ / 100);

    const int points = static_cast<int>(fan_.size());
    // A fan of n vertices has n - 2 triangles, so a bar's 4 vertices use the first 6 indices and 7
    // vertices use all 15.
    const Triangles triangles{fan_.data(), std::data(fanIndices), points, (points - 2) * 3};
    command_.init(getGlobalZOrder(), sprite_->getTexture(), getGLProgramState(), sprite_->getBlendFunc(),
                  triangles, transform, flags);
    renderer->addCommand(&command_);
}

void ProgressTimer::addPoint(float x, float y) {
    const TexturedRect& picture = sprite_->getPicture();
    const Tex2F origin = picture.bottomLeft, right = picture.bottomRight, top = picture.topLeft;
    Vertex& vertex = fan_.emplace_back();
    vertex.x = between(picture.left, picture.right, x);
    vertex.y = between(picture.bottom, picture.top, y);
    vertex.color = picture.color;
    // Starts at the bottom left corner and moves along the image's two edges, which also works for
    // an image stored rotated or flipped.
    vertex.texCoord = {origin.u + (right.u - origin.u) * x + (top.u - origin.u) * y,
                       origin.v + (right.v - origin.v) * x + (top.v - origin.v) * y};
}

// At rate (1, 0), midpoint (0, 0.5) and progress 0.25, width is 0.25 and left is 0, so the left
// quarter shows. Reversed, left is 0.75 and the right quarter shows. At progress 1 the whole image
// shows whatever the settings, which is why draw() can use this for a full sector.
void ProgressTimer::buildBar(float progress) {
    const float width = 1 - barChangeRate_.x * (1 - progress);
    const float height = 1 - barChangeRate_.y * (1 - progress);
    const float left = (reverse_ ? 1 - midpoint_.x : midpoint_.x) * (1 - width);
    const float bottom = (reverse_ ? 1 - midpoint_.y : midpoint_.y) * (1 - height);
    addPoint(left, bottom);
    addPoint(left + width, bottom);
    addPoint(left + width, bottom + height);
    addPoint(left, bottom + height);
}

// For a centred midpoint in a 100 by 100 image at progress 0.25, the points are (50, 50), (50,
// 100), the corner (100, 100) and the exit point (100, 50), which cover the top right quarter.
void ProgressTimer::buildSector(float progress) {
    const TexturedRect& picture = sprite_->getPicture();
    const Size size(picture.right - picture.left, picture.top - picture.bottom);
    if (size.width <= 0 || size.height <= 0)
        return;

    // Always work clockwise from the top, and mirror the points if the direction is reversed.
    const float full = 2 * std::numbers::pi_v<float>;
    // Mirrored here and back again in `add`: a midpoint x of 0.2 is worked on as 0.8 and ends up
    // at 0.2.
    const Vec2 middle((reverse_ ? 1 - midpoint_.x : midpoint_.x) * size.width, midpoint_.y * size.height);
    const auto add = [&](Vec2 point) {
        const float x = point.x / size.width;
        addPoint(reverse_ ? 1 - x : x, point.y / size.height);
    };

    add(middle);
    add({middle.x, size.height});
    const float end = progress * full;
    for (const Vec2 corner :
         {Vec2(size.width, size.height), Vec2(size.width, 0), Vec2(0, 0), Vec2(0, size.height)}) {
        // A corner that is the midpoint has no direction from there, so take the one from the centre.
        const Vec2 way = corner - (corner == middle ? Vec2(size.width / 2, size.height / 2) : middle);
        // With x passed first, the angle is 0 straight up and grows clockwise. The left half comes
        // out negative and needs a full turn added.
        float angle = std::atan2(way.x, way.y);
        if (angle < 0)
            angle += full;
        // A corner straight above the midpoint has already been added as the starting point.
        if (angle > 0 && angle < end)
            add(corner);
    }

    // The last vertex is where the ray leaves the image.
    const auto snap = [](float value) { return std::fabs(value) < 1e-6f ? 0 : value; };
    // The float cosine of a quarter turn is about -4e-8, not 0. With the midpoint on the bottom
    // edge, that would give a reach of 0 and pull the last vertex back to the midpoint.
    const Vec2 way(snap(std::sin(end)), snap(std::cos(end)));
    const float reachX = way.x > 0   ? (size.width - middle.x) / way.x
                         : way.x < 0 ? middle.x / -way.x
                                     : INFINITY;
    const float reachY = way.y > 0   ? (size.height - middle.y) / way.y
                         : way.y < 0 ? middle.y / -way.y
                                     : INFINITY;
    add(middle + way * std::min(reachX, reachY));
}

}  // namespace engine
