#include "lumora/actions/ORVFrameIndexTo.h"

#include "engine/base/RefPtr.h"
#include "engine_ext/sprite/KelmFrameActionSprite.h"

namespace lumora {

ORVFrameIndexTo* ORVFrameIndexTo::create(float duration, int start, int end) {
    return engine::createWith<ORVFrameIndexTo>(&ORVFrameIndexTo::initWithDuration, duration, start, end);
}

bool ORVFrameIndexTo::initWithDuration(float duration, int start, int end) {
    start_ = start;
    end_ = end;
    return ActionInterval::initWithDuration(duration);
}

void ORVFrameIndexTo::update(float progress) {
    if (KelmFrameActionSprite* const sprite = dynamic_cast<KelmFrameActionSprite*>(target_)) {
        const float index = static_cast<float>(start_) + static_cast<float>(end_ - start_) * progress;
        sprite->setFrameIndex(static_cast<int>(index));
    }
}

}  // namespace lumora
