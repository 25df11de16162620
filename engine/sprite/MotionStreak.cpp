/*
 * Leaves a fading, textured ribbon behind a moving position. update() follows the target if there
 * is one, ages the recorded places, drops expired ones from the front and adds the current
 * position at the back, so places_ runs from oldest to newest. draw() turns them into a strip with
 * two vertices per place. The places are in the parent's space, not the node's own.
 */
#include "engine/sprite/MotionStreak.h"

#include <algorithm>

#include "engine/app/Director.h"
#include "engine/render/Renderer.h"
#include "engine/texture/Texture.h"
#include "engine/texture/TextureCache.h"

namespace engine {

namespace {

// Each point needs two vertices, and 16-bit indices must be able to address them all.
constexpr size_t maxPlaces = 4096;

}  // namespace

MotionStreak* MotionStreak::create(float fadeSeconds, float minSegment, float width, Color3B color,
                                   const std::string& file) {
    return create(fadeSeconds, minSegment, width, color,
                  Director::getInstance()->getTextureCache()->addImage(file));
}

MotionStreak* MotionStreak::create(float fadeSeconds, float minSegment, float width, Color3B color,
                                   Texture* texture) {
    if (!texture)
        return nullptr;
    MotionStreak* streak = engine::create<MotionStreak>();
    if (!streak)
        return nullptr;
    // The lower bound keeps update() from dividing by zero.
    streak->fadeSeconds_ = std::max(fadeSeconds, 0.001f);
    // At 0 a place is added on every update, even while the streak stands still.
    streak->minSegment_ = std::max(minSegment, 0.0f);
    streak->width_ = width;
    streak->texture_ = texture;
    // Must agree with addEdges(), which prepares the vertex colours by the same texture property.
    streak->blend_ =
        texture->hasPremultipliedAlpha() ? BlendFunc::premultiplied : BlendFunc::nonPremultiplied;
    streak->setColor(color);
    streak->scheduleUpdate();
    return streak;
}

MotionStreak::MotionStreak() = default;
MotionStreak::~MotionStreak() = default;

void MotionStreak::followNode(Node* node, Vec2 offset) {
    followed_ = node;
    offset_ = offset;
}

void MotionStreak::cleanup() {
    followed_ = nullptr;
    Node::cleanup();
}

void MotionStreak::update(float dt) {
    // The target may have a different parent, so its position is converted through world space. If
    // it is not running, the streak stays put and its tail still fades.
    if (followed_ && followed_->isRunning() && getParent())
        setPosition(getParent()->convertToNodeSpace(followed_->convertToWorldSpaceAR({})) + offset_);

    // Life runs from 1 to 0 in fadeSeconds_: with 0.5 seconds, a dt of 0.1 takes off 0.2. Places
    // all age equally, so the oldest expires first and only the front needs checking.
    for (Place& place : places_)
        place.life -= dt / fadeSeconds_;
    while (!places_.empty() && places_.front().life <= 0)
        places_.pop_front();

    const Vec2 here = getPosition();
    if (places_.empty() || places_.back().position.distance(here) >= minSegment_)
        places_.push_back({here, 1});
    // At most one place is added per update, so removing one is enough to keep the limit.
    if (places_.size() > maxPlaces)
        places_.pop_front();
}

void MotionStreak::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const size_t count = places_.size();
    if (count < 2)
        return;
    vertices_.clear();
    // At either end the missing neighbour is replaced by the place itself, so the direction comes
    // from the one segment there.
    for (size_t i = 0; i < count; ++i)
        addEdges(places_[i > 0 ? i - 1 : 0], places_[i], places_[std::min(i + 1, count - 1)],
                 float(i) / float(count - 1));
    // Two triangles join each point to the next. The pattern never changes, so only append what is missing.
    for (size_t i = indices_.size() / 6; i + 1 < count; ++i) {
        // Place i owns vertices 2i and 2i + 1, so i = 3 gives the triangles 6, 7, 8 and 8, 7, 9.
        // indices_ may be longer than the ribbon needs; the count passed below limits its use.
        for (const size_t corner : {0, 1, 2, 2, 1, 3})
            indices_.push_back(static_cast<uint16_t>(i * 2 + corner));
    }

    const Triangles ribbon{vertices_.data(), indices_.data(), int(count * 2), int((count - 1) * 6)};
    // The extra transform cancels the node's own, so places already recorded do not move along
    // with the node.
    command_.init(getGlobalZOrder(), texture_.get(), getGLProgramState(), blend_, ribbon,
                  transform * getParentToNodeTransform(), flags);
    renderer->addCommand(&command_);
}

void MotionStreak::addEdges(const Place& before, const Place& place, const Place& after, float along) {
    // Taking the direction from neighbour to neighbour gives both segments that meet here the same
    // edge points, without a gap.
    const Vec2 direction = (after.position - before.position).normalized();
    const Vec2 side = Vec2(-direction.y, direction.x) * (width_ / 2);
    // A displayed opacity of 200 at life 0.25 gives 50.
    const auto opacity = static_cast<uint8_t>(getDisplayedOpacity() * place.life);
    const Color4B color = vertexColor(getDisplayedColor(), opacity, texture_->hasPremultipliedAlpha());
    for (const float edge : {0.0f, 1.0f}) {
        // The factor is 1 for edge 0 and -1 for edge 1, which puts the two vertices on opposite
        // sides of the place.
        const Vec2 point = place.position + side * (1 - 2 * edge);
        Vertex& vertex = vertices_.emplace_back();
        vertex.x = point.x;
        vertex.y = point.y;
        vertex.color = color;
        vertex.texCoord = {edge, along};
    }
}

}  // namespace engine
