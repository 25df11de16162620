#include "lumora/bake/OrvMixAnimationBakeModel.h"

#include <cmath>

#include "engine/math/WholeNumber.h"
#include "lumora/bake/OrvSpineBakeManage.h"

using engine::Vec2;
using engine::Vertex;

namespace {

uint8_t blend(uint8_t from, uint8_t to, float t) {
    return engine::toByte(from + float(to - from) * t);
}

engine::Color4B blend(engine::Color4B from, engine::Color4B to, float t) {
    return {blend(from.r, to.r, t), blend(from.g, to.g, t), blend(from.b, to.b, t), blend(from.a, to.a, t)};
}

void hide(std::vector<Vertex>* vertices) {
    for (Vertex& vertex : *vertices)
        vertex.color = {0, 0, 0, 0};
}

}  // namespace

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
                                          const std::string& nextName, const std::string& fromName,
                                          const std::string& fileName, Vec2 offset) {
    OrvSpineBakeManage* const manager = OrvSpineBakeManage::getInstance();
    const engine::RefPtr<OrvAnimationBakeModel> from = manager->getAnimateByName(fileName, fromName);
    nextAnimation_ = manager->getAnimateByName(fileName, nextName);
    if (!from || !nextAnimation_ || nextAnimation_->getTotalBakeFrame() == 0 || frame < 1 ||
        frame > from->getTotalBakeFrame() || playStates.size() != size_t(nextAnimation_->getSlotCount()) ||
        from->getAllgetBoneAttachs() != nextAnimation_->getAllgetBoneAttachs())
        return false;

    setCurrentFrameRate(nextAnimation_->getCurrentFrameRate());
    setTotalBakeFrame(engine::toInt(std::ceil(float(getCurrentFrameRate()) * mixSeconds)));
    setLeftBottomSubSizePos(nextAnimation_->getLeftBottomSubSizePos());
    setRightTopSubSizePos(nextAnimation_->getRightTopSubSizePos());
    mixOffset_ = offset;
    for (const std::string& bone : nextAnimation_->getAllgetBoneAttachs())
        linkBonePoints_[bone] = {nextAnimation_->getABakeModePoint(bone, 0),
                                 from->getABakeModePoint(bone, frame - 1)};
    for (const int key : nextAnimation_->getAllSlotKey()) {
        const auto state = playStates.find(key);
        const OrvSlotBakeModel* const slot = from->findSlotFromKey(key);
        const bool isHidden = slot && slot->getFrameSkip(frame);
        if (state == playStates.end() || !addSlot(key, state->second, isHidden))
            return false;
    }
    return true;
}

bool OrvMixAnimationBakeModel::addSlot(int key, const BKAE_FRAME_PLAY& shown, bool isHidden) {
    const OrvSlotBakeModel& slot = *nextAnimation_->getSlotFromKey(key);
    if (!slot.slotShoudBeDrawSlot())
        return true;
    BKAE_FRAME_PLAY first;
    slot.initBKAE_FRAME_PLAY(&first);
    slot.getTriangles(1, &first);
    const int count = first.triangles.vertexCount;
    if (shown.slotName != slot.getSlotName() || shown.triangles.vertexCount != count)
        return false;

    MixBakeFrame& mix = mixBakeFrames_[key];
    mix.texture = slot.getTexture(1);
    mix.blendFunc = slot.getBlendFunc(1);
    mix.from.assign(shown.triangles.vertices, shown.triangles.vertices + count);
    if (isHidden)
        hide(&mix.from);
    mix.to = std::move(first.ownVertices);
    if (slot.getFrameSkip(1))
        hide(&mix.to);
    mix.mixed = mix.to;
    mix.triangles = first.triangles;
    mix.triangles.vertices = mix.mixed.data();
    return true;
}

float OrvMixAnimationBakeModel::progressAt(float position) const {
    return getTotalBakeFrame() > 0 ? position / float(getTotalBakeFrame()) : 1;
}

int OrvMixAnimationBakeModel::getSlotCount() const {
    return nextAnimation_->getSlotCount();
}

Vec2 OrvMixAnimationBakeModel::getABakeModePoint(const std::string& name, int frame) const {
    const auto found = linkBonePoints_.find(name);
    if (found == linkBonePoints_.end())
        return {};
    const auto& [next, from] = found->second;
    const float t = progressAt(float(frame));
    return from + (next - from) * t + mixOffset_ * (1 - t);
}

std::vector<int> OrvMixAnimationBakeModel::getMixBakeFrameArrAllKey() const {
    std::vector<int> keys;
    for (const auto& [key, mix] : mixBakeFrames_)
        keys.push_back(key);
    return keys;
}

engine::Texture* OrvMixAnimationBakeModel::getTexture(int key) const {
    return mixBakeFrames_.at(key).texture.get();
}

const engine::BlendFunc& OrvMixAnimationBakeModel::getBlendFunc(int key) const {
    return mixBakeFrames_.at(key).blendFunc;
}

const engine::Triangles& OrvMixAnimationBakeModel::getTriangles(int key, float position, Vec2 offset) {
    MixBakeFrame& mix = mixBakeFrames_.at(key);
    const float t = progressAt(position);
    for (size_t i = 0; i < mix.mixed.size(); ++i) {
        const Vertex& from = mix.from[i];
        const Vertex& to = mix.to[i];
        Vertex& mixed = mix.mixed[i];
        mixed.x = offset.x + from.x + (to.x - from.x) * t;
        mixed.y = offset.y + from.y + (to.y - from.y) * t;
        mixed.z = from.z + (to.z - from.z) * t;
        mixed.color = blend(from.color, to.color, t);
    }
    return mix.triangles;
}
