/*
 * Turns the node's place in its animation into draw commands, slot by slot in draw order. Both the
 * scene's draw() and a host's drawAttached() end in drawSelfFunc(), which chooses between a plain
 * frame and a cross-fade. A plain frame collects its slots in a batcher, while a cross-fade issues
 * a command for each slot. Attached nodes are drawn recursively between the slots. The plain path
 * leaves its offset in slots_->drawnOffset, and the cross-fade that follows relies on it.
 */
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

// Scales alpha and the colour channels alike. The product is computed as int, so it cannot
// overflow a byte, and the division rounds down: channel 200 at opacity 128 gives 25600 / 255 =
// 100.
Color4B faded(Color4B color, uint8_t opacity) {
    if (opacity == 255)
        return color;
    const auto fade = [opacity](uint8_t channel) { return static_cast<uint8_t>(channel * opacity / 255); };
    return {fade(color.r), fade(color.g), fade(color.b), fade(color.a)};
}

// Returns a reference, so the fallback for a slot without a replacement is static and outlives the
// call.
const OrvSkinInfo& skinOf(const BakeSlotLooks::Picture* picture) {
    static const OrvSkinInfo bakedPicture;
    return picture ? picture->skin : bakedPicture;
}

/// Gives all vertices of a slot this colour. They always share one.
void paint(std::span<engine::Vertex> vertices, Color4B color) {
    // Comparing the first vertex is enough because the colour is uniform. The span must not be
    // empty.
    if (vertices.front().color == color)
        return;
    for (engine::Vertex& vertex : vertices)
        vertex.color = color;
}

}  // namespace

// An attached node draws nothing here, since its host draws it at the right depth; otherwise it
// would appear twice.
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
    const Mat4 ownTransform = flipped(transform);
    const Vec2 offset = follower_.getOffset();
    // Kept for drawMixBake(), which must know how far the pose it starts from had been moved.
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
            // The slots collected so far lie behind the attached node, so their commands have to
            // be issued first.
            batcher.flush();
            drawAttached(slot, renderer, transform, flags);
        }
        // Tested only after the attached node, which therefore stays on screen in frames where its
        // slot is skipped.
        if (!slot.slotShoudBeDrawSlot() || slot.getFrameSkip(frame))
            continue;
        Texture* const texture = fillSlot(slot, &state, offset);
        batcher.add(texture, slot.getBlendFunc(frame), state.triangles);
    }
    batcher.flush();
}

Texture* OrvBakeNode::fillSlot(const OrvSlotBakeModel& slot, BKAE_FRAME_PLAY* state, Vec2 offset) {
    const std::string& name = slot.getSlotName();
    const int frame = playhead_.getFrame();
    const BakeSlotLooks::Picture* const picture = looks_.findPicture(name, state);
    const std::span<engine::Vertex> vertices = slots_->verticesOf(*state);
    slot.getTriangles(frame, state, offset, playhead_.getFraction(), vertices, true, skinOf(picture));
    paint(vertices, faded(looks_.tint(name, state->color), getShownOpacity()));
    if (name == speechSlot)
        speechPos_ = offset;
    return textureOf(picture, slot.getTexture(frame));
}

void OrvBakeNode::drawMixBake(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    OrvMixAnimationBakeModel& mix = static_cast<OrvMixAnimationBakeModel&>(*currentAnimation_);
    const Mat4 ownTransform = flipped(transform);
    const float position = playhead_.getPosition();
    const int frames = playhead_.getFrameCount();
    const float left = frames > 0 ? 1 - position / static_cast<float>(frames) : 0;
    // The pose that the cross-fade begins with was moved already.
    const Vec2 moved = follower_.getOffset();
    // The starting pose still contributes its old offset, weighted by what is left of the fade, so
    // only the rest is added. At position 3 of 12, left is 0.75; with an old offset of 8 and a
    // current one of 10, this gives 10 - 6 = 4, and the blended 6 brings it back to 10.
    const Vec2 offset = moved - slots_->drawnOffset * left;
    for (const int key : mix.getMixBakeFrameArrAllKey()) {
        const OrvSlotBakeModel& slot = *mix.getNextAnimation()->getSlotFromKey(key);
        const std::string& name = slot.getSlotName();
        if (slots_->stateOf(slot).drawAttachedFirst)
            drawAttached(slot, renderer, transform, flags);
        if (!slot.slotShoudBeDrawSlot())
            continue;
        const BakeSlotLooks::Picture* const picture = looks_.findPicture(name, mix.getPlayState(key));
        const float opacity = getShownOpacity() * mix.getVisibility(key, position);
        const Color4B color = faded(looks_.tint(name, mix.getColor(key, position)), engine::toByte(opacity));
        const engine::Triangles& triangles = mix.getTriangles(key, position, color, offset, skinOf(picture));
        if (name == speechSlot)
            speechPos_ = moved;
        CommandBuff::getInstance()->addCommand(renderer, getGlobalZOrder(),
                                               textureOf(picture, mix.getTexture(key)), getGLProgramState(),
                                               mix.getBlendFunc(key), triangles, ownTransform, flags);
    }
}

void OrvBakeNode::drawAttached(const OrvSlotBakeModel& slot, Renderer* renderer, const Mat4& transform,
                               uint32_t flags) {
    OrvBakeNode* const attached = attachments_.find(slot.getSlotName());
    // Visibility is checked here because drawSelfFunc() also draws hidden nodes.
    if (attached && attached->isVisible())
        attached->drawSelfFunc(renderer, transform, flags);
}

uint8_t OrvBakeNode::getShownOpacity() const {
    // The host is not the parent, so its opacity is multiplied in here, up the whole chain of
    // hosts. With 128 on both nodes the result is 16384 / 255 = 64.
    return host_ ? static_cast<uint8_t>(getOpacity() * host_->getShownOpacity() / 255)
                 : getDisplayedOpacity();
}

Mat4 OrvBakeNode::flipped(const Mat4& transform) const {
    return flipX_ ? transform * Mat4::scaling(-1, 1, 1) : transform;
}

Texture* OrvBakeNode::textureOf(const BakeSlotLooks::Picture* picture, Texture* baked) const {
    // A slot's own replacement wins over the texture set for the whole node, which in turn wins
    // over the baked one.
    if (picture)
        return picture->texture.get();
    return texture_ ? texture_.get() : baked;
}
