#pragma once

#include <string_view>
#include <vector>

#include "engine/base/RefPtr.h"
#include "skeleton/BoneMatrix.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

/// An instance of a skeleton: its current pose, skin and bone matrices. Without data it has no bones or
/// slots, and the operations that change it do nothing.
class Skeleton {
public:
    Skeleton() = default;
    explicit Skeleton(SkeletonData* data);

    SkeletonData* getData() const { return data_.get(); }

    /// Returns the pose for modification. Call updateMatrices() afterwards for bone changes to take effect.
    Pose& getPose() { return pose_; }
    const Pose& getPose() const { return pose_; }
    /// Resets the bones and slots to the setup pose and updates the bone matrices.
    void setToSetupPose();
    /// Resets only the slot colours, attachments and draw order to the setup pose.
    void setSlotsToSetupPose();

    /// Switches the skin immediately. An empty name selects the first skin. Returns false and changes nothing
    /// if there is no such skin.
    bool setSkin(std::string_view name);

    /// Recomputes the bone matrices from the pose.
    void updateMatrices();
    /// Returns the matrix from the bone's space to the skeleton's, as of the last updateMatrices(). `bone`
    /// must be a valid index.
    const BoneMatrix& getBoneMatrix(uint16_t bone) const { return matrices_[bone]; }

    /// Returns the attachment that the slot shows, or null if there is none. `slot` must be a valid index.
    const Attachment* getAttachment(uint16_t slot) const;
    /// Computes the positions of the attachment's vertices in the skeleton's space.
    void computeVertices(const Attachment& attachment, std::vector<engine::Vec2>* vertices) const;

private:
    engine::RefPtr<SkeletonData> data_;
    Pose pose_;
    std::vector<BoneMatrix> matrices_;
    uint16_t skin_ = 0;
};

}  // namespace skeleton
