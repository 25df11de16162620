/*
 * Combines skeleton data with the state of one instance. The pose stores attachments as name
 * indices, which getAttachment() resolves through the skin, and bone changes reach
 * computeVertices() only through updateMatrices().
 */
#include "skeleton/Skeleton.h"

#include "engine/base/Log.h"

namespace skeleton {

Skeleton::Skeleton(SkeletonData* data) : data_(data) {
    setToSetupPose();
}

void Skeleton::setToSetupPose() {
    if (data_) {
        pose_ = data_->setupPose;
        updateMatrices();
    }
}

void Skeleton::setSlotsToSetupPose() {
    if (data_) {
        // The matrices depend on the bones alone, so they need no update here.
        pose_.slots = data_->setupPose.slots;
        pose_.drawOrder = data_->setupPose.drawOrder;
    }
}

bool Skeleton::setSkin(std::string_view name) {
    const uint16_t skin = !data_ ? none : name.empty() ? 0 : data_->findSkin(name);
    if (skin == none) {
        if (data_)
            engine::log("Skeleton: no skin \"%.*s\"", static_cast<int>(name.size()), name.data());
        return false;
    }
    skin_ = skin;
    return true;
}

void Skeleton::updateMatrices() {
    if (data_)
        computeMatrices(data_->bones, pose_, &matrices_);
}

const Attachment* Skeleton::getAttachment(uint16_t slot) const {
    const uint16_t name = pose_.slots[slot].attachment;
    if (name == none)
        return nullptr;
    // A name that the current skin lacks is looked up in the first skin. SkeletonBuilder adds an
    // empty one if the description has none.
    for (const Skin* skin : {&data_->skins[skin_], &data_->skins.front()}) {
        if (skin->byName[name] != none)
            return &skin->attachments[skin->byName[name]];
    }
    return nullptr;
}

void Skeleton::computeVertices(const Attachment& attachment, std::vector<engine::Vec2>* vertices) const {
    vertices->assign(attachment.texCoords.size(), {});
    // A vertex bound to several bones has several points, whose weights bindVertices() has made to
    // add up to 1.
    for (const BoundPoint& point : attachment.points)
        (*vertices)[point.vertex] += matrices_[point.bone].apply(point.position) * point.weight;
}

}  // namespace skeleton
