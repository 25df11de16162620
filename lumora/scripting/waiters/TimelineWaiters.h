#pragma once

#include <functional>
#include <string>

#include "lumora/scripting/waiters/AsyncWaiter.h"
#include "lumora/scripting/waiters/WaitableStateBase.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

/// Plays a sequence of a scene's timelines for a waiter.
class TimelineRun : private ORVAnimationManagerDelegate {
public:
    /// Prepares the sequence whose id the text begins with. `scene` may be null and is not retained.
    TimelineRun(const QuorvelOrvManager* scene, const std::string& sequenceId);
    ~TimelineRun() override;

    /// Plays the sequence, then calls `onEnd` with true if it was played to its end. `onEnd` may destroy this
    /// object. A scene that has no such sequence plays nothing and never calls `onEnd`.
    void start(std::function<void(bool isComplete)> onEnd);
    /// Lets the sequence play on without calling `onEnd`. Returns false if there is none to call.
    bool abandon();

private:
    void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) override;
    void stopAnimationSequenceNamed(const char* name, int sequenceId, int tag) override;
    void animManagerReleased() override { onEnd_ = nullptr; }
    void end(bool isComplete);

    engine::WeakPtr<ORVAnimationManager> player_;
    std::string sequenceId_;
    std::function<void(bool)> onEnd_;
};

/// Has a tree wait for a sequence. Fails if the sequence is stopped or replaced.
class PlayTimelineWaiter : public WaitableStateBase {
public:
    PlayTimelineWaiter(orv::OrvBehaviacTree* father, const QuorvelOrvManager* scene,
                       const std::string& sequenceId);
    void run(QuorvelErrorInfo& error) override;

protected:
    void cancel() override;

private:
    TimelineRun run_;
};

/// Runs a tree after a sequence, unless that is stopped or replaced.
class PlayTimeLineAsyncWaiter : public AsyncWaiter {
public:
    PlayTimeLineAsyncWaiter(QuorvelOrvManager* manager, const std::string& callbackTree,
                            const QuorvelOrvManager* scene, const std::string& sequenceId);
    void cancel() override;

protected:
    void run(QuorvelErrorInfo& error) override;

private:
    TimelineRun run_;
};

}  // namespace lumora
