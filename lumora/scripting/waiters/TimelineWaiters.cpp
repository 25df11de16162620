/*
 * Plays a sequence of a scene and passes its end on to a waiter. TimelineRun listens to the
 * animation manager, holds the waiter's callback and empties it before calling it, so that one
 * start gives at most one report. One waiter turns that into the state of its tree, the other into
 * a run of the callback tree.
 */
#include "lumora/scripting/waiters/TimelineWaiters.h"

#include "engine/base/Log.h"
#include "engine/base/LogOnce.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/ScriptNumbers.h"

namespace lumora {

std::optional<int32_t> findSequence(const ORVAnimationManager& player, const std::string& text) {
    const std::optional<int32_t> id = readScriptInteger(text);
    if (id && player.getSequence(*id))
        return id;
    engine::logOnce("The scene \"%s\" has no timeline \"%s\" for its script", player.getORVFileName().c_str(),
                    text.c_str());
    return std::nullopt;
}

TimelineRun::TimelineRun(const QuorvelOrvManager* scene, const std::string& sequenceId)
    : player_(scene ? scene->getORVAnimationManager() : nullptr), sequenceId_(sequenceId) {}

TimelineRun::~TimelineRun() {
    abandon();
}

void TimelineRun::start(std::function<void(bool)> onEnd) {
    onEnd_ = std::move(onEnd);
    const std::optional<int32_t> id = player_ ? findSequence(*player_.get(), sequenceId_) : std::nullopt;
    // A missing scene, an unknown sequence or a refused start is reported from within start(), so
    // the waiter may already have ended when it returns.
    if (!id || !player_->runAnimationsWithListen(*id, this))
        end(false);
}

bool TimelineRun::abandon() {
    if (player_)
        player_->removeListener(this);
    // The result tells whether a report was still due, which lets the waiters log only when they
    // give up an unfinished run.
    return std::exchange(onEnd_, nullptr) != nullptr;
}

void TimelineRun::completedAnimationSequenceNamed(const char* /*name*/, int /*sequenceId*/, int /*tag*/) {
    end(true);
}

void TimelineRun::stopAnimationSequenceNamed(const char* /*name*/, int /*sequenceId*/, int /*tag*/) {
    end(false);
}

void TimelineRun::end(bool isComplete) {
    // The callback moves to a local because it may destroy this object, and with it the member.
    const std::function<void(bool)> onEnd = std::exchange(onEnd_, nullptr);
    if (onEnd)
        onEnd(isComplete);
}

PlayTimelineWaiter::PlayTimelineWaiter(orv::OrvBehaviacTree* father, const QuorvelOrvManager* scene,
                                       const std::string& sequenceId)
    : WaitableStateBase(father), run_(scene, sequenceId) {}

void PlayTimelineWaiter::run(QuorvelErrorInfo& /*error*/) {
    // Capturing the bare pointer works because run_ is a member: its destructor drops the callback
    // along with the waiter.
    run_.start([this](bool isComplete) {
        if (isComplete)
            onSuccessEnd();
        else
            onFailureEnd();
    });
}

void PlayTimelineWaiter::onFatherWaits() {
    // When the scene closes, the callback is dropped without a call, so this check is what ends
    // the waiting. It changes nothing if the waiter has already ended.
    if (!run_.isPlaying())
        onFailureEnd();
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
