#include "lumora/actions/SpineActionInstant.h"

#include "engine/base/RefPtr.h"
#include "skeleton/SkeletonNode.h"

namespace lumora {

SpineActionInstant* SpineActionInstant::create(const SkeletonFrame& frame) {
    return engine::createWith<SpineActionInstant>(&SpineActionInstant::initWithSkeletonFrame, frame);
}

bool SpineActionInstant::initWithSkeletonFrame(const SkeletonFrame& frame) {
    frame_ = frame;
    return true;
}

void SpineActionInstant::update(float) {
    skeleton::SkeletonNode* const node = dynamic_cast<skeleton::SkeletonNode*>(target_);
    if (!node)
        return;
    if (frame_.isEmpty()) {
        node->setEmptyAnimations(0);
        node->update(0);
        return;
    }
    node->clearTracks();
    node->setToSetupPose();
    node->setAnimation(0, frame_.animation, frame_.loop);
    node->scheduleUpdate();
}

}  // namespace lumora
