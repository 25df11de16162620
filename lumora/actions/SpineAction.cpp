#include "lumora/actions/SpineAction.h"

#include "engine/base/RefPtr.h"
#include "lumora/nodes/EditorSkeletonAnimation.h"

namespace lumora {

SpineAction* SpineAction::create(float duration, const SkeletonFrame& frame) {
    return engine::createWith<SpineAction>(&SpineAction::initWithDuration, duration, frame);
}

bool SpineAction::initWithDuration(float duration, const SkeletonFrame& frame) {
    frame_ = frame;
    return ActionInterval::initWithDuration(duration);
}

void SpineAction::startWithTarget(engine::Node* target) {
    if (EditorSkeletonAnimation* const node = dynamic_cast<EditorSkeletonAnimation*>(target)) {
        node->setFrame(frame_);
        node->setAutoPlay(true);
    }
    ActionInterval::startWithTarget(target);
}

void SpineAction::stop() {
    if (EditorSkeletonAnimation* const node = dynamic_cast<EditorSkeletonAnimation*>(target_)) {
        node->clearTracks();
        node->setToSetupPose();
        node->update(0);
    }
    ActionInterval::stop();
}

}  // namespace lumora
