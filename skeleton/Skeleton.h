#pragma once

#include <string_view>
#include <vector>

#include "engine/base/RefPtr.h"
#include "skeleton/BoneMatrix.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

/// One living skeleton: its pose, its skin and where that puts its bones. Without data it is empty, and every
/// operation is harmless.
class Skeleton {
public:
    Skeleton() = default;
    explicit Skeleton(SkeletonData* data);

    SkeletonData* getData() const { return data_.get(); }

    /// Free to change; updateMatrices() makes it count.
    Pose& getPose() { return pose_; }
    const Pose& getPose() const { return pose_; }
    /// Moves the bones, too.
    void setToSetupPose();
    /// Only colours, attachments and draw order.
    void setSlotsToSetupPose();

    /// Takes effect at once. "" chooses the first skin. False, and nothing changes, when there is none of
    /// that name.
    bool setSkin(std::string_view name);

    /// Moves the bones to where the pose puts them.
    void updateMatrices();
    /// From the bone's space to the skeleton's, as of the last updateMatrices().
    const BoneMatrix& getBoneMatrix(uint16_t bone) const { return matrices_[bone]; }

    /// What a slot shows, or null.
    const Attachment* getAttachment(uint16_t slot) const;
    /// Writes where the attachment's vertices lie in the skeleton's space.
    void computeVertices(const Attachment& attachment, std::vector<engine::Vec2>* vertices) const;

private:
    engine::RefPtr<SkeletonData> data_;
    Pose pose_;
    std::vector<BoneMatrix> matrices_;
    uint16_t skin_ = 0;
};

}  // namespace skeleton
