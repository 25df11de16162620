#pragma once

#include <string>

#include "skeleton/BoneMatrix.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

class AttachmentLoader;

/// Checks a description and turns it into the form that skeletons play. One builder makes one skeleton.
class SkeletonBuilder {
public:
    SkeletonBuilder(const SkeletonDescription& description, AttachmentLoader& loader, float scale)
        : description_(description), loader_(loader), scale_(scale) {}

    /// False when the description contradicts itself; see getError().
    bool build(SkeletonData* data);
    const std::string& getError() const { return error_; }

private:
    bool require(bool condition, const char* error);
    bool checkSizes();
    bool buildBones();
    bool buildSlots();
    bool buildSkins();
    bool buildSkin(const SkinDescription& description);
    bool buildAttachment(const AttachmentDescription& description, Attachment* attachment);
    bool bindVertices(const AttachmentDescription& description, uint16_t slotBone, Attachment* attachment);
    bool buildAnimation(const AnimationDescription& description);
    bool buildTimeline(const ValueTimelineDescription& description, Animation* animation);
    void addKey(const ValueTimelineDescription& timeline, float time, const float* values,
                Animation* animation) const;
    bool checkAttachments(const AttachmentTimeline& timeline);
    bool checkDrawOrder(const DrawOrderKey& key);
    /// Whether the keys go forwards in time; makes `animation` long enough for them.
    template <typename Key>
    bool takeTimes(const std::vector<Key>& keys, Animation* animation);
    bool showsOn(uint16_t attachmentName, uint16_t slot) const;

    const SkeletonDescription& description_;
    AttachmentLoader& loader_;
    const float scale_;
    SkeletonData* data_ = nullptr;
    std::vector<BoneMatrix> setupMatrices_;
    std::string error_;
};

}  // namespace skeleton
