#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "lumora/scripting/waiters/AsyncWaiter.h"
#include "lumora/scripting/waiters/WaitableStateBase.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

/// Returns the id that the text begins with. If the scene has no such sequence, logs that and returns
/// nullopt.
std::optional<int32_t> findSequence(const ORVAnimationManager& player, const std::string& text);

/// Plays a sequence of a scene's timelines for a waiter.
class TimelineRun : private ORVAnimationManagerDelegate {
public:
    /// Prepares the sequence whose id the text begins with. `scene` may be null and is not retained.
    TimelineRun(const QuorvelOrvManager* scene, const std::string& sequenceId);
    ~TimelineRun() override;

    /// Plays the sequence, then calls `onEnd` with true if it was played to its end. `onEnd` may destroy this
    /// object. It is never called if the scene closes first.
    void start(std::function<void(bool isComplete)> onEnd);
    /// Returns false once the sequence has ended, or its scene has closed.
    bool isPlaying() const { return player_ && player_->getRunningSequenceName(); }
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

/// Has a tree wait for a sequence. Fails if there is none, or if it is stopped or replaced.
class PlayTimelineWaiter : public WaitableStateBase {
public:
    PlayTimelineWaiter(orv::OrvBehaviacTree* father, const QuorvelOrvManager* scene,
                       const std::string& sequenceId);
    void run(QuorvelErrorInfo& error) override;
    void onFatherWaits() override;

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
