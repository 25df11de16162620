#pragma once

#include <string>

#include "skeleton/BoneMatrix.h"
#include "skeleton/SkeletonData.h"

namespace skeleton {

class AttachmentLoader;

/// Validates a SkeletonDescription and converts it to runtime SkeletonData. A builder can be used only once.
class SkeletonBuilder {
public:
    SkeletonBuilder(const SkeletonDescription& description, AttachmentLoader& loader, float scale)
        : description_(description), loader_(loader), scale_(scale) {}

    /// Fills in `data`. Returns false if the description is invalid; getError() then returns the reason.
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
    /// Returns whether the keyframes are in chronological order, and extends the animation's duration
    /// to include them.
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
