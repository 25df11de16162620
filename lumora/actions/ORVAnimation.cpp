#include "lumora/actions/ORVAnimation.h"

#include "engine/base/RefPtr.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

ORVAnimation* ORVAnimation::create(int sequenceId) {
    return engine::createWith<ORVAnimation>(&ORVAnimation::initWithAnimationId, sequenceId);
}

bool ORVAnimation::initWithAnimationId(int sequenceId) {
    sequenceId_ = sequenceId;
    return true;
}

void ORVAnimation::update(float) {
    ORVAnimationManager* const player = ORVAnimationManager::fromNode(target_);
    if (!player)
        return;
    if (sequenceId_ == -1 || sequenceId_ == -2)
        sequenceId_ = player->getAutoPlaySequenceId();
    if (sequenceId_ == -1) {
        player->refreshStatusOnFirstFream(-1, 0);
    } else {
        player->runAnimationsForSequenceIdTweenDuration(sequenceId_, 0);
    }
}

}  // namespace lumora
