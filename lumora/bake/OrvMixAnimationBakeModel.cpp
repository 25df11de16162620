/*
 * Blends what a node shows into the first baked frame of the next animation. setMixInfo() must
 * succeed before the getters are used: it takes the frame rate and bounds from the next animation
 * and has addSlot() store both end states of each slot that is drawn. The getters then turn a
 * position into a progress and interpolate between these ends. During play, getTriangles() writes
 * its result into one vertex buffer per slot, which it reuses.
 */
#include "lumora/bake/OrvMixAnimationBakeModel.h"

#include <cmath>

#include "engine/math/WholeNumber.h"
#include "lumora/bake/BakeBlend.h"
#include "lumora/bake/OrvSpineBakeManage.h"

using engine::Vec2;
using engine::Vertex;

// Compares slots by key and name but not by vertex count, so setMixInfo() can still fail for a
// pair that passes here.
bool OrvMixAnimationBakeModel::animationCanbeMix(const std::string& first, const std::string& second,
                                                 const std::string& fileName) {
    OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
    const OrvAnimationBakeModel* const from = manager->getAnimateByName(fileName, first);
    const OrvAnimationBakeModel* const next = manager->getAnimateByName(fileName, second);
    if (!from || !next || from->getSlotCount() != next->getSlotCount() ||
        from->getAllgetBoneAttachs() != next->getAllgetBoneAttachs())
        return false;
    for (const int key : next->getAllSlotKey()) {
        const OrvSlotBakeModel* const slot = from->findSlotFromKey(key);
        if (!slot || slot->getSlotName() != next->getSlotFromKey(key)->getSlotName())
            return false;
    }
    return true;
}

bool OrvMixAnimationBakeModel::setMixInfo(int frame, float mixSeconds,
                                          const std::map<int, BKAE_FRAME_PLAY>& playStates,
                                          OrvAnimationBakeModel* next, const OrvAnimationBakeModel* from,
                                          Vec2 offset) {
    // Assigned before the checks, which read it, so the model holds this animation even when the
    // result is false.
    nextAnimation_ = next;
    // `frame` counts from 1. There must be one play state for each slot of the next animation,
    // including slots that it never draws.
    if (!from || !nextAnimation_ || nextAnimation_->getTotalBakeFrame() == 0 || frame < 1 ||
        frame > from->getTotalBakeFrame() || playStates.size() != size_t(nextAnimation_->getSlotCount()) ||
        from->getAllgetBoneAttachs() != nextAnimation_->getAllgetBoneAttachs())
        return false;

    setCurrentFrameRate(nextAnimation_->getCurrentFrameRate());
    // Rounded up: 0.25 seconds at 30 frames per second are 7.5, hence 8 frames. A time of 0 gives
    // 0 frames, which progressAt() treats as a finished blend.
    setTotalBakeFrame(engine::toInt(std::ceil(float(getCurrentFrameRate()) * mixSeconds)));
    setLeftBottomSubSizePos(nextAnimation_->getLeftBottomSubSizePos());
    setRightTopSubSizePos(nextAnimation_->getRightTopSubSizePos());
    mixOffset_ = offset;
    // Bone points are counted from 0 and slot frames from 1: for frame 5, this reads point 4,
    // while the slots below are asked for frame 5.
    for (const std::string& bone : nextAnimation_->getAllgetBoneAttachs())
        linkBonePoints_[bone] = {nextAnimation_->getABakeModePoint(bone, 0),
                                 from->getABakeModePoint(bone, frame - 1)};
    for (const int key : nextAnimation_->getAllSlotKey()) {
        const auto state = playStates.find(key);
        const OrvSlotBakeModel* const slot = from->findSlotFromKey(key);
        // A slot that `from` does not have counts as shown, not as hidden.
        const bool isHidden = slot && slot->getFrameSkip(frame);
        if (state == playStates.end() || !addSlot(key, state->second, isHidden))
            return false;
    }
    return true;
}

// A slot that is never drawn succeeds without an entry in mixBakeFrames_, so the getters, which
// use at(), throw for its key.
bool OrvMixAnimationBakeModel::addSlot(int key, const BKAE_FRAME_PLAY& shown, bool isHidden) {
    const OrvSlotBakeModel& slot = *nextAnimation_->getSlotFromKey(key);
    if (!slot.slotShoudBeDrawSlot())
        return true;
    MixBakeFrame& mix = mixBakeFrames_[key];
    slot.initBKAE_FRAME_PLAY(&mix.next);
    // Sizes mix.next.ownVertices for the first frame and also sets mix.next.color, which the fade
    // below needs.
    slot.getTriangles(1, &mix.next);
    const int count = mix.next.triangles.vertexCount;
    if (shown.slotName != slot.getSlotName() || shown.triangles.vertexCount != count)
        return false;

    mix.texture = slot.getTexture(1);
    mix.blendFunc = slot.getBlendFunc(1);
    // Copied, so that the blend does not depend on the shown state's buffer afterwards.
    mix.from.assign(shown.triangles.vertices, shown.triangles.vertices + count);
    mix.mixed.resize(mix.from.size());
    // The indices still point into the next animation, which nextAnimation_ retains. The pointer
    // to `mixed` stays valid because that vector is not resized again and map entries do not move.
    mix.triangles = mix.next.triangles;
    mix.triangles.vertices = mix.mixed.data();

    // A slot that fades in or out keeps the colour of the frame that shows it.
    const bool willBeHidden = slot.getFrameSkip(1);
    // If both frames hide the slot, the colours do not matter, because its visibility stays 0.
    mix.fromColor = isHidden ? mix.next.color : shown.color;
    mix.toColor = willBeHidden ? shown.color : mix.next.color;
    mix.fromVisibility = isHidden ? 0 : 1;
    mix.toVisibility = willBeHidden ? 0 : 1;
    // The node may show another picture, for which the texture coordinates must be written again.
    mix.next.uvDone = false;
    return true;
}

// Not clamped: position 2 of 8 gives 0.25, and a position outside the range extrapolates.
float OrvMixAnimationBakeModel::progressAt(float position) const {
    return getTotalBakeFrame() > 0 ? position / float(getTotalBakeFrame()) : 1;
}

int OrvMixAnimationBakeModel::getSlotCount() const {
    return nextAnimation_->getSlotCount();
}

// The offset counts fully at the start and not at all at the end. From x 10 to 30 with an offset
// of 4, a progress of 0.25 gives 10 + 5 + 3 = 18.
Vec2 OrvMixAnimationBakeModel::getABakeModePoint(const std::string& name, int frame) const {
    const auto found = linkBonePoints_.find(name);
    if (found == linkBonePoints_.end())
        return {};
    // Binds by declaration order in link_Bone_Point, so the next point must stay the first member.
    const auto& [next, from] = found->second;
    const float t = progressAt(float(frame));
    return from + (next - from) * t + mixOffset_ * (1 - t);
}

const std::vector<int>& OrvMixAnimationBakeModel::getMixBakeFrameArrAllKey() const {
    return nextAnimation_->getAllSlotKey();
}

engine::Texture* OrvMixAnimationBakeModel::getTexture(int key) const {
    return mixBakeFrames_.at(key).texture.get();
}

const engine::BlendFunc& OrvMixAnimationBakeModel::getBlendFunc(int key) const {
    return mixBakeFrames_.at(key).blendFunc;
}

engine::Color4B OrvMixAnimationBakeModel::getColor(int key, float position) const {
    const MixBakeFrame& mix = mixBakeFrames_.at(key);
    return blend(mix.fromColor, mix.toColor, progressAt(position));
}

float OrvMixAnimationBakeModel::getVisibility(int key, float position) const {
    const MixBakeFrame& mix = mixBakeFrames_.at(key);
    return mix.fromVisibility + (mix.toVisibility - mix.fromVisibility) * progressAt(position);
}

const engine::Triangles& OrvMixAnimationBakeModel::getTriangles(int key, float position,
                                                                engine::Color4B color, Vec2 offset,
                                                                const OrvSkinInfo& skin) {
    MixBakeFrame& mix = mixBakeFrames_.at(key);
    // The texture coordinates are written once and then kept. To change `skin` later, clear uvDone
    // through getPlayState() first.
    if (!mix.next.uvDone) {
        const OrvSlotBakeModel& slot = *nextAnimation_->getSlotFromKey(key);
        slot.getTriangles(1, &mix.next, {}, 0, mix.next.ownVertices, false, skin);
    }
    const float t = progressAt(position);
    // All three vertex lists have the same length, because addSlot() rejects differing counts.
    // From x 10 to 20 with a progress of 0.5 and an offset of 3, the result is 18.
    for (size_t i = 0; i < mix.mixed.size(); ++i) {
        const Vertex& from = mix.from[i];
        const Vertex& to = mix.next.ownVertices[i];
        Vertex& mixed = mix.mixed[i];
        mixed.x = offset.x + from.x + (to.x - from.x) * t;
        mixed.y = offset.y + from.y + (to.y - from.y) * t;
        mixed.z = from.z + (to.z - from.z) * t;
        mixed.color = color;
        mixed.texCoord = to.texCoord;
    }
    return mix.triangles;
}
