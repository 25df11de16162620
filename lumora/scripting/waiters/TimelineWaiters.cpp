#include "lumora/scripting/waiters/TimelineWaiters.h"

#include <optional>

#include "engine/base/Log.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/ScriptNumbers.h"

namespace lumora {

TimelineRun::TimelineRun(const QuorvelOrvManager* scene, const std::string& sequenceId)
    : player_(scene ? scene->getORVAnimationManager() : nullptr), sequenceId_(sequenceId) {}

TimelineRun::~TimelineRun() {
    abandon();
}

void TimelineRun::start(std::function<void(bool)> onEnd) {
    const std::optional<int32_t> id = readScriptInteger(sequenceId_);
    if (player_ && id && !player_->getSequence(*id))
        return;
    onEnd_ = std::move(onEnd);
    if (!player_ || !id || !player_->runAnimationsWithListen(*id, this))
        end(false);
}

bool TimelineRun::abandon() {
    if (player_)
        player_->removeListener(this);
    return std::exchange(onEnd_, nullptr) != nullptr;
}

void TimelineRun::completedAnimationSequenceNamed(const char* /*name*/, int /*sequenceId*/, int /*tag*/) {
    end(true);
}

void TimelineRun::stopAnimationSequenceNamed(const char* /*name*/, int /*sequenceId*/, int /*tag*/) {
    end(false);
}

void TimelineRun::end(bool isComplete) {
    const std::function<void(bool)> onEnd = std::exchange(onEnd_, nullptr);
    if (onEnd)
        onEnd(isComplete);
}

PlayTimelineWaiter::PlayTimelineWaiter(orv::OrvBehaviacTree* father, const QuorvelOrvManager* scene,
                                       const std::string& sequenceId)
    : WaitableStateBase(father), run_(scene, sequenceId) {}

void PlayTimelineWaiter::run(QuorvelErrorInfo& /*error*/) {
    run_.start([this](bool isComplete) {
        if (isComplete)
            onSuccessEnd();
        else
            onFailureEnd();
    });
}

void PlayTimelineWaiter::cancel() {
    if (run_.abandon())
        engine::log("[behav] PlayTimelineWaiter::~PlayTimelineWaiter()");
}

PlayTimeLineAsyncWaiter::PlayTimeLineAsyncWaiter(QuorvelOrvManager* manager, const std::string& callbackTree,
                                                 const QuorvelOrvManager* scene,
                                                 const std::string& sequenceId)
    : AsyncWaiter(manager, callbackTree), run_(scene, sequenceId) {}

void PlayTimeLineAsyncWaiter::run(QuorvelErrorInfo& /*error*/) {
    run_.start([this](bool isComplete) {
        if (isComplete)
            onComplete();
        else
            onEnd();
    });
}

void PlayTimeLineAsyncWaiter::cancel() {
    if (run_.abandon())
        engine::log("[behav] PlayTimeLineAsyncWaiter::~PlayTimeLineAsyncWaiter()");
}

}  // namespace lumora
