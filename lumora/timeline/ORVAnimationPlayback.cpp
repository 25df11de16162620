/*
 * Plays timeline sequences by turning the keyframes of each track into engine actions and
 * reporting how each run ends. Starting a sequence first ends the previous run, then puts the
 * nodes on their first frame, starts their tracks, and finally runs the root's channels and a
 * timer that completes the sequence. What was started is remembered in nodeActions_ and
 * rootActions_, so that the next run can stop it. Stopping and completing both report through
 * reportEnd, whose callbacks may call back into the player. The members isSwitching_,
 * playsChained_ and endingListeners_ keep the state consistent when they do.
 */
#include <algorithm>
#include <utility>

#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionManager.h"
#include "engine/app/Director.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/timeline/ORVNodePropertyHelper.h"

namespace lumora {
namespace {

using engine::FiniteTimeAction;
using engine::Node;
using engine::RefCounted;
using engine::RefPtr;
using engine::RefVector;

/// The tag of the actions that a sequence runs on the scene's root: its channels and its completion.
constexpr int rootActionTag = 0x63636269;

/// Returns true if a segment must apply its start value explicitly. These properties are not interpolated:
/// their action takes effect only at the end of a segment, so the start value would not be applied otherwise.
bool appliesStartValue(const std::string& property, bool isFirstSegment) {
    // For the properties other than videoConfig, the end of each segment already applies the value
    // that the next one starts with, so only the first segment needs it.
    return property == "videoConfig" ||
           (isFirstSegment && (property == "animation" || property == "frame" || property == "string" ||
                               property == "bakeAnimation"));
}

bool isRunning(const engine::WeakPtr<engine::Action>& action) {
    return action && action->getTarget();
}

/// Sets the speed of the tracks running on the node and its descendants.
void changeTrackSpeed(const Node& node, int trackTag, float speed) {
    // Tracks are found by tag in the node tree and not through nodeActions_, so any Speed action
    // with this tag in the subtree changes, whichever player started it.
    const engine::ActionManager* const actions = engine::Director::getInstance()->getActionManager();
    for (engine::Action* const action : actions->getActionsByTag(trackTag, &node)) {
        if (engine::Speed* const track = dynamic_cast<engine::Speed*>(action))
            track->setSpeed(speed);
    }
    for (const Node* const child : node.getChildren())
        changeTrackSpeed(*child, trackTag, speed);
}

}  // namespace

// ---- Starting

void ORVAnimationManager::runAnimationsForSequenceIdTweenDuration(int id, float tween,
                                                                  AnimationCompletion completion,
                                                                  ORVAnimationManagerDelegate* listener) {
    ORVSequence* const sequence = getSequence(id);
    const RefPtr<Node> root(getRootNode());
    // An ignored request leaves the current run untouched and never calls its completion. While
    // isSwitching_ is set, this also keeps stop callbacks from starting a run inside another one's
    // setup.
    if (!sequence || !root || isSwitching_)
        return;
    // The callbacks below may release the last outside reference to this player.
    const RefPtr<ORVAnimationManager> holder(this);
    isSwitching_ = true;
    // Must come before the nodes are reset, because it stops everything in nodeActions_ and would
    // otherwise stop the new tracks as well.
    replaceRun(sequence, completion);
    resetAllChildrenAnimtion(id, tween, true);
    isSwitching_ = false;
    // Set only now, because replaceRun hands the old listener_ its stop report. Set earlier, the
    // new listener would hear about a run that it never followed.
    listener_ = listener;

    const auto runChannel = [&](ORVSequenceProperty* channel, auto makeAction) {
        if (FiniteTimeAction* const action = channel ? (this->*makeAction)(channel) : nullptr) {
            action->setTag(rootActionTag);
            runAndRemember(root.get(), action, rootActions_);
        }
    };
    runChannel(sequence->getCallbackChannel(), &ORVAnimationManager::actionForCallbackChannel);
    runChannel(sequence->getSoundChannel(), &ORVAnimationManager::actionForSoundChannel);
    runChannel(sequence->getWiseChannel(), &ORVAnimationManager::actionForWiseChannel);
    runChannel(sequence->getShakeChannel(), &ORVAnimationManager::actionForShakeChannel);
    runChannel(sequence->getShake2Channel(), &ORVAnimationManager::actionForShake2Channel);
    // Tracks start later by the tween, so the timer waits for it too: a 2 s sequence with a 0.5 s
    // tween completes after 2.5 s.
    runAndRemember(root.get(),
                   makeCompletionTimer(engine::Sequence::create(
                       {engine::DelayTime::create(sequence->getDuration() + tween),
                        engine::CallFunc::create([this, completion] { sequenceCompleted(completion); })})),
                   rootActions_);
}

engine::Action* ORVAnimationManager::makeCompletionTimer(engine::ActionInterval* timer) {
    timer->setTag(rootActionTag);
    return timer;
}

void ORVAnimationManager::runAndRemember(Node* node, engine::Action* action, StartedActions& started) {
    node->runAction(action);
    started.push_back(action);
}

void ORVAnimationManager::runOnNode(Node* node, engine::Action* action) {
    runAndRemember(node, action, nodeActions_);
}

// Takes the whole list before removing anything, so a nested call finds it empty and newly started
// actions cannot disturb the loop.
void ORVAnimationManager::stopActions(StartedActions& started) {
    // Stopping one releases what its callbacks hold, which may come back here.
    for (const auto& action : std::exchange(started, {}))
        engine::Director::getInstance()->getActionManager()->removeAction(action.get());
}

void ORVAnimationManager::runAnimationsForSequenceNamed(const char* name) {
    runAnimations(name);
}

void ORVAnimationManager::runAnimationsForSequenceNamedTweenDuration(const char* name, float tween,
                                                                     AnimationCompletion completion) {
    runAnimationsForSequenceIdTweenDuration(getSequenceId(name), tween, std::move(completion));
}

void ORVAnimationManager::runAnimations(const char* name, float tween) {
    runAnimations(getSequenceId(name), tween);
}

void ORVAnimationManager::runAnimations(int id, float tween) {
    runAnimationsForSequenceIdTweenDuration(id, tween);
}

void ORVAnimationManager::runAnimationsWithTag(int id, int tag) {
    // Repeats checks of the run itself, so that a request that is going to be ignored does not
    // shift the tags.
    if (!getSequence(id) || isSwitching_)
        return;
    // A stop is reported with previousTag_ and a completion with currentTag_. If tag 1 is playing
    // and tag 2 starts, the old run is reported as stopped with 1, and the new one later completes
    // with 2.
    previousTag_ = currentTag_;
    currentTag_ = tag;
    runAnimations(id, 0);
}

bool ORVAnimationManager::runAnimationsWithListen(int id, ORVAnimationManagerDelegate* listener) {
    runAnimationsForSequenceIdTweenDuration(id, 0, nullptr, listener);
    // An ignored request leaves listener_ as it was, so the comparison tells whether this listener
    // is the current one.
    return listener_ == listener;
}

void ORVAnimationManager::resetAllChildrenAnimtion(int id, float tween, bool run) {
    for (Node* const node : getAnimatedNodes()) {
        const NodeTracks& ofNode = getTracks(node);
        const auto found = ofNode.find(id);
        // A copy, empty if the sequence does not animate this node, so the loops do not depend on
        // the map while values are applied. Applying some of them triggers events on the node.
        const Tracks tracks = found == ofNode.end() ? Tracks() : found->second;
        for (const auto& [name, track] : tracks) {
            // The first value goes first because many of the interpolating actions receive only an
            // end value and start from the node's current state.
            setFirstFrame(node, track.get(), tween);
            if (run)
                runAction(node, track.get(), tween);
        }
        // Restore the base values of the properties that this sequence does not animate.
        for (const auto& [name, value] : baseValues_[node]) {
            if (!tracks.contains(name))
                setAnimatedProperty(name, node, value, getObject(node, name), tween);
        }
    }
}

void ORVAnimationManager::setFirstFrame(Node* node, ORVSequenceProperty* track, float tween) {
    const std::string& name = track->getName();
    // A track without keyframes shows the base value, as if the sequence did not animate the
    // property.
    if (track->getKeyframes().empty()) {
        setAnimatedProperty(name, node, getBaseValue(node, name), getObject(node, name), tween);
    } else {
        const ORVKeyframe& first = *track->getKeyframes().front();
        setAnimatedProperty(name, node, first.getValue(), first.getObject(), tween);
    }
}

void ORVAnimationManager::setAnimatedProperty(const std::string& name, Node* node, const engine::Value& value,
                                              RefCounted* object, float tween) {
    // A tween does not blend: the node keeps its current value for that many seconds and then
    // jumps to the new one.
    if (tween <= 0) {
        ORVNodePropertyHelper::setAnimatedProperty(this, name, node, value, object);
        return;
    }
    // The callback runs after this method has returned, so it owns all it needs: `[=]` copies the
    // name and the value although they are reference parameters, and the player and the object are
    // held by reference count.
    const auto apply = [=, player = RefPtr(this), object = RefPtr(object)](Node* target) {
        ORVNodePropertyHelper::setAnimatedProperty(player.get(), name, target, value, object.get());
    };
    runOnNode(node,
              engine::Sequence::create({engine::DelayTime::create(tween), engine::CallFuncN::create(apply)}));
}

void ORVAnimationManager::runAction(Node* node, ORVSequenceProperty* track, float tween) {
    const RefVector<ORVKeyframe>& keyframes = track->getKeyframes();
    const std::string& name = track->getName();
    // A single baked animation keyframe has already been applied by setFirstFrame and needs no
    // action.
    if (keyframes.empty() || (keyframes.size() == 1 && name == "bakeAnimation"))
        return;
    RefVector<FiniteTimeAction> steps;
    const auto add = [&](FiniteTimeAction* step) {
        if (step)
            steps.pushBack(step);
    };
    // With a first keyframe at 0.5 s and a tween of 0.2 s, the track waits 0.7 s.
    const float start = keyframes.front()->getTime() + tween;
    if (start > 0)
        add(engine::DelayTime::create(start));
    // Using the keyframe as both ends gives a segment of zero duration, which applies the value as
    // soon as the delay is over.
    if (keyframes.size() == 1)
        add(getAction(keyframes.front(), keyframes.front(), name, node));
    // Keyframes at 0.5, 1 and 2 s give two segments of 0.5 and 1 s after the initial delay.
    // Writing the condition as `i + 1 < size` avoids subtracting from an unsigned size.
    for (size_t i = 0; i + 1 < keyframes.size(); ++i) {
        ORVKeyframe* const from = keyframes.at(i);
        if (appliesStartValue(name, i == 0))
            add(getAction(from, from, name, node));
        // The easing belongs to the keyframe that starts the segment. The last keyframe's easing
        // is therefore not used.
        add(getEaseAction(getAction(from, keyframes.at(i + 1), name, node), from->getEasingType(),
                          from->getEasingOpt()));
    }
    if (steps.empty())
        return;
    // The Speed wrapper lets updateSpeed change the rate of a track that is already running.
    engine::Speed* const action = engine::Speed::create(engine::Sequence::create(steps), animationSpeed_);
    action->setTag(trackTag);
    runOnNode(node, action);
}

// ---- Ending

void ORVAnimationManager::replaceRun(ORVSequence* next, AnimationCompletion completion) {
    // Tells a sequenceCompleted that is still reporting that a callback has started or stopped a
    // run, so it must not start the chained one.
    playsChained_ = false;
    const RefPtr<ORVSequence> previous = std::exchange(runningSequence_, next);
    // After the swap the parameter holds the previous run's completion, which is the one to call
    // with Stopped.
    completionCallback_.swap(completion);
    stopRootNodeAction(previous.get(), completion);
    stopActions(nodeActions_);
}

void ORVAnimationManager::stopRootNodeAction(ORVSequence* previous, const AnimationCompletion& completion) {
    // Null if nothing was playing or the run has already completed, so an end is not reported
    // twice.
    if (previous)
        reportEnd(*previous, completion, AnimationCompleteType::Stopped);
    stopActions(rootActions_);
}

void ORVAnimationManager::sequenceCompleted(const AnimationCompletion& completion) {
    const RefPtr<ORVAnimationManager> holder(this);
    // Cleared before the callbacks, so that a run started by one of them does not report this
    // sequence as stopped.
    const RefPtr<ORVSequence> sequence = std::exchange(runningSequence_, nullptr);
    completionCallback_ = nullptr;
    lastCompletedSequenceName_ = sequence->getName();
    const int next = sequence->getChainedSequenceId();
    if (!getSequence(next)) {
        reportEnd(*sequence, completion, AnimationCompleteType::Completed);
        return;
    }
    // Any replaceRun during the report resets this flag, so a callback that starts its own
    // sequence or stops the player takes precedence over the chain.
    playsChained_ = true;
    reportEnd(*sequence, completion, AnimationCompleteType::PlayNext);
    // The completion is passed on. For a sequence A chained to B, it is called with PlayNext after
    // A and with Completed after B.
    if (playsChained_)
        runAnimationsForSequenceIdTweenDuration(next, 0, completion);
}

void ORVAnimationManager::reportEnd(const ORVSequence& sequence, const AnimationCompletion& completion,
                                    AnimationCompleteType type) {
    // Any callback below may start another run with its own tag and listener, so save the current ones first.
    const int tag = type == AnimationCompleteType::Stopped ? previousTag_ : currentTag_;
    // Kept in a member and not in a local variable, so that removeListener can clear it while the
    // callbacks run. Nested reports push and pop their own entry above this one.
    endingListeners_.push_back(std::exchange(listener_, nullptr));
    const auto tell = [&](ORVAnimationManagerDelegate* delegate) {
        if (!delegate)
            return;
        // Keeps a reference-counted delegate alive through both calls, even if the first one
        // releases it.
        const RefPtr<RefCounted> holder(dynamic_cast<RefCounted*>(delegate));
        const char* const name = sequence.getName().c_str();
        const int id = sequence.getSequenceId();
        if (type == AnimationCompleteType::Stopped) {
            delegate->stopAnimationSequenceNamed(name, id, tag);
            return;
        }
        // With PlayNext the delegate gets two calls: this one and then the ordinary completion
        // below.
        if (type == AnimationCompleteType::PlayNext)
            delegate->completedAnimationAndPlayNextSequenceNamed(name, id, tag);
        delegate->completedAnimationSequenceNamed(name, id, tag);
    };

    const RefPtr<Node> root(getRootNode());
    if (completion)
        completion(root.get(), type);
    // A root that is itself a delegate replaces delegate_; they are not both told.
    ORVAnimationManagerDelegate* const ofRoot = dynamic_cast<ORVAnimationManagerDelegate*>(root.get());
    tell(ofRoot ? ofRoot : delegate_);
    // Read only now, because the callbacks above may have removed the listener.
    ORVAnimationManagerDelegate* const listener = endingListeners_.back();
    endingListeners_.pop_back();
    tell(listener);
}

void ORVAnimationManager::removeListener(const ORVAnimationManagerDelegate* listener) {
    if (listener_ == listener)
        listener_ = nullptr;
    // Entries are cleared and not erased, because each reportEnd in progress pops its own entry.
    for (ORVAnimationManagerDelegate*& ending : endingListeners_) {
        if (ending == listener)
            ending = nullptr;
    }
}

void ORVAnimationManager::refreshStatusOnFirstFream(int id, float tween) {
    if (isSwitching_)
        return;
    const RefPtr<ORVAnimationManager> holder(this);
    isSwitching_ = true;
    // Ends the current run as stopped. The nodes are then put on the first frame without starting
    // any track.
    replaceRun(nullptr, nullptr);
    resetAllChildrenAnimtion(id, tween, false);
    isSwitching_ = false;
}

void ORVAnimationManager::stopAllNodeAction() {
    if (isSwitching_)
        return;
    const RefPtr<ORVAnimationManager> holder(this);
    // Stops are reported with previousTag_, and here the run being stopped is the current one.
    previousTag_ = currentTag_;
    isSwitching_ = true;
    replaceRun(nullptr, nullptr);
    isSwitching_ = false;
}

const char* ORVAnimationManager::getRunningSequenceName() const {
    // The root has an action that ends the sequence, and loses it when it is removed from its parent.
    const bool isPlaying =
        runningSequence_ && std::any_of(rootActions_.begin(), rootActions_.end(), isRunning);
    return isPlaying ? runningSequence_->getName().c_str() : nullptr;
}

// ---- Speed

void ORVAnimationManager::updateSpeed(float speed) {
    // Stored for tracks that start later; the running ones are changed below. The completion timer
    // has no Speed wrapper, so it keeps its pace.
    animationSpeed_ = speed;
    if (const Node* const root = getRootNode())
        changeTrackSpeed(*root, trackTag, speed);
}

}  // namespace lumora
