/*
 * Blends linearly between two numbers and hands the result, with its key, to the target through
 * ActionTweenDelegate.
 */
#include "engine/actions/ActionTween.h"

#include "engine/scene/Node.h"

namespace engine {

ActionTween* ActionTween::create(float duration, const std::string& key, float from, float to) {
    return engine::create<ActionTween>(duration, key, from, to);
}

bool ActionTween::init(float duration, const std::string& key, float from, float to) {
    key_ = key;
    from_ = from;
    to_ = to;
    return initWithDuration(duration);
}

void ActionTween::update(float progress) {
    // From 10 to 20, progress 0.25 gives 10 * 0.75 + 20 * 0.25 = 12.5.
    if (auto* delegate = dynamic_cast<ActionTweenDelegate*>(target_))
        delegate->updateTweenAction(from_ * (1 - progress) + to_ * progress, key_);
}

}  // namespace engine
