#include <algorithm>
#include <span>
#include <string_view>

#include "lumora/bake/BakeBatcher.h"
#include "lumora/bake/CommandBuff.h"
#include "lumora/bake/OrvBakeNode.h"
#include "lumora/bake/OrvMixAnimationBakeModel.h"

using engine::Color4B;
using engine::Mat4;
using engine::Renderer;
using engine::Texture;
using engine::Vec2;

namespace {

/// The slot that speech bubbles are placed by.
constexpr std::string_view speechSlot = "slot_duihua";

Color4B faded(Color4B color, uint8_t opacity) {
    if (opacity == 255)
        return color;
    const auto fade = [opacity](uint8_t channel) { return static_cast<uint8_t>(channel * opacity / 255); };
    return {fade(color.r), fade(color.g), fade(color.b), fade(color.a)};
}

/// Gives all vertices of a slot this colour. They always share one.
void paint(std::span<engine::Vertex> vertices, Color4B color) {
    if (vertices.front().color == color)
        return;
    for (engine::Vertex& vertex : vertices)
        vertex.color = color;
}

}  // namespace

void OrvBakeNode::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (selfDraw_ && !host_)
        drawSelfFunc(renderer, transform, flags);
}

void OrvBakeNode::drawSelfFunc(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    if (isMixing())
        drawMixBake(renderer, transform, flags);
    else if (currentAnimation_ && playhead_.getFrameCount() > 0)
        drawBake(renderer, transform, flags);
}

void OrvBakeNode::drawBake(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    const Mat4 ownTransform = flipX_ ? transform * Mat4::scaling(-1, 1, 1) : transform;
    const Vec2 offset = follower_.getOffset();
    slots_->drawnOffset = offset;
    const int frame = playhead_.getFrame();
    BakeBatcher batcher({renderer, getGlobalZOrder(), getGLProgramState(), ownTransform, flags},
                        slots_->getIndices());
    int drawOrder = currentAnimation_->findDrawOrder(frame);
    const int slotCount = currentAnimation_->getSlotCount();
    for (int i = 0; i < slotCount; ++i) {
        const OrvSlotBakeModel& slot = *currentAnimation_->getSlotByDrawOrder(i, frame, &drawOrder);
        BKAE_FRAME_PLAY& state = slots_->stateOf(slot);
        if (state.drawAttachedFirst) {
            batcher.flush();
            if (OrvBakeNode* const attached = attachments_.find(slot.getSlotName()))
                attached->drawSelfFunc(renderer, transform, flags);
        }
        if (!slot.slotShoudBeDrawSlot() || slot.getFrameSkip(frame))
            continue;
        Texture* const texture = fillSlot(slot, &state, offset);
        batcher.add(texture, slot.getBlendFunc(frame), state.triangles);
    }
    batcher.flush();
}

Texture* OrvBakeNode::fillSlot(const OrvSlotBakeModel& slot, BKAE_FRAME_PLAY* state, Vec2 offset) {
    static const OrvSkinInfo bakedPicture;
    const std::string& name = slot.getSlotName();
    const int frame = playhead_.getFrame();
    const BakeSlotLooks::Picture* const picture = looks_.findPicture(name, state);
    const std::span<engine::Vertex> vertices = slots_->verticesOf(*state);
    slot.getTriangles(frame, state, offset, playhead_.getFraction(), vertices, true,
                      picture ? picture->skin : bakedPicture);
    paint(vertices, faded(looks_.tint(name, state->color), getDisplayedOpacity()));
    if (name == speechSlot)
        speechPos_ = offset;

    if (picture)
        return picture->texture.get();
    return texture_ ? texture_.get() : slot.getTexture(frame);
}

void OrvBakeNode::drawMixBake(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    OrvMixAnimationBakeModel& mix = static_cast<OrvMixAnimationBakeModel&>(*currentAnimation_);
    const int frames = playhead_.getFrameCount();
    const float left = frames > 0 ? 1 - playhead_.getPosition() / static_cast<float>(frames) : 0;
    // The pose that the cross-fade begins with was moved already.
    const Vec2 offset = follower_.getOffset() - slots_->drawnOffset * left;
    for (const int key : mix.getMixBakeFrameArrAllKey()) {
        const engine::Triangles& triangles = mix.getTriangles(key, playhead_.getPosition(), offset);
        Texture* const texture = texture_ ? texture_.get() : mix.getTexture(key);
        CommandBuff::getInstance()->addCommand(renderer, getGlobalZOrder(), texture, getGLProgramState(),
                                               mix.getBlendFunc(key), triangles, transform, flags);
    }
}
