#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/base/RefVector.h"
#include "engine/base/Value.h"
#include "engine/base/WeakPtr.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Node.h"
#include "lumora/reader/Binding.h"
#include "lumora/timeline/ORVSequence.h"

namespace engine {
class Action;
class ActionInterval;
class FiniteTimeAction;
class SpriteFrame;
}  // namespace engine

namespace lumora {

enum class AnimationCompleteType {
    /// The sequence ran to its end and its chained sequence plays next, unless a callback prevents that.
    PlayNext = 0,
    /// The sequence ran to its end and has no chained sequence.
    Completed = 1,
    /// The sequence was stopped before its end.
    Stopped = 2,
};

/// A callback for the end of a sequence. It receives the scene's root node. May be empty.
using AnimationCompletion = std::function<void(engine::Node*, AnimationCompleteType)>;

/// Plays the timelines (sequences) of one scene file. The reader populates it while building the node tree,
/// then stores it as the user object of the scene's root. It does not retain the nodes, the owner or the
/// one-shot listener. Nodes that have been destroyed are skipped during playback.
class ORVAnimationManager : public engine::RefCounted {
public:
    /// A map from property name to keyframe track.
    using Tracks = std::map<std::string, engine::RefPtr<ORVSequenceProperty>>;
    /// A map from sequence id to a node's tracks in that sequence.
    using NodeTracks = std::map<int, Tracks>;

    /// Returns the manager stored as the node's user object, or null if there is none or `node` is null.
    static ORVAnimationManager* fromNode(engine::Node* node);

    // ---- Setup, called while a file is being read

    void setRootNode(engine::Node* node) { rootNode_ = node; }
    /// Returns the root node, or null if none is set or it has been destroyed.
    engine::Node* getRootNode() const { return rootNode_.get(); }
    /// Retains the manager of a scene that is the whole content of this one, so that its timelines go on.
    void setInnerManager(ORVAnimationManager* manager) { innerManager_ = manager; }
    void setOwner(engine::RefCounted* owner) { owner_ = owner; }
    /// Returns the owner, or null if none is set or it has been destroyed.
    engine::RefCounted* getOwner() const { return owner_.get(); }
    void setORVFileName(const std::string& name) { orvFileName_ = name; }
    const std::string& getORVFileName() const { return orvFileName_; }
    void setORVRootPath(const std::string& path) { rootPath_ = path; }

    /// Returns the list of sequences, which the reader appends to.
    engine::RefVector<ORVSequence>& getSequences() { return sequences_; }
    void setAutoPlaySequenceId(int id) { autoPlaySequenceId_ = id; }
    int getAutoPlaySequenceId() const { return autoPlaySequenceId_; }

    void addNode(engine::Node* node, const NodeTracks& tracks);
    /// Returns the node's tracks, or an empty map if the node is not animated or has been destroyed.
    const NodeTracks& getTracks(engine::Node* node) const;
    /// Returns the animated nodes that still exist. The returned list retains them.
    engine::RefVector<engine::Node> getAnimatedNodes() const;
    /// Records a base value: the value that an animated property has in the file, outside any timeline.
    void setBaseValue(const engine::Value& value, engine::Node* node, const std::string& name);
    /// Returns the property's base value. If none was recorded, records an empty one, so that sequences which
    /// do not animate the property reset it: a position to the origin, for instance.
    const engine::Value& getBaseValue(engine::Node* node, const std::string& name);
    /// Retains the object that belongs to a base value, such as a sprite frame.
    void setObject(engine::RefCounted* object, engine::Node* node, const std::string& name);
    /// Returns the object passed to setObject(), or null if there is none.
    engine::RefCounted* getObject(engine::Node* node, const std::string& name) const;
    /// Records the source of a sprite-frame base value, so that it can be looked up again after a merge.
    void addSpriteFrameForNode(engine::Node* node, const std::string& property, const std::string& frameName,
                               const std::string& sheetFile);
    /// Transfers all tracks, base values and objects recorded for `from` to `to`.
    void moveAnimationsFromNode(engine::Node* from, engine::Node* to);

    void setRootContainerSize(const engine::Size& size) { rootContainerSize_ = size; }
    /// Returns the node's content size, or the root container size if `node` is null.
    engine::Size getContainerSize(engine::Node* node) const;

    // ---- Sprite frames and merged textures

    /// Sets the scene's texture-merge area. The sprite frames are looked up again when its merge finishes.
    void setAreaId(const std::string& areaId);
    /// Sets the sprite sheets to look frames up in: `sheets` for timelines, `sheets2` for the scene's nodes.
    void setReaderPlist(const std::set<std::string>& sheets, const std::set<std::string>& sheets2);
    /// Returns the sprite sheets that the scene's nodes look their frames up in (`sheets2` above).
    const std::set<std::string>& getReaderSheetFiles() const { return readerSheetFiles_; }
    void addDisplayFrameKeykframe(ORVKeyframe* keyframe) { displayFrameKeyframes_.pushBack(keyframe); }
    /// Returns the named sprite frame, loading its sprite sheet or image if needed. If the frame is missing
    /// and `useDefault` is set, falls back to the default empty image. Returns null if nothing is found.
    engine::SpriteFrame* getSpriteFrameByName(const std::string& frameName, const std::string& sheetFile,
                                              bool useDefault);
    /// Looks up the sprite frames of the registered keyframes and base values again, after a texture merge.
    void resetSpriteFrameOfAllChildrenAnimtion();

    // ---- Playback. An unknown name or id starts nothing. Completion callbacks, delegates and listeners may
    // call any method, with one exception: while a sequence is being stopped or replaced, their calls to
    // start or stop another one are ignored. If they do so when a sequence has ended, the one chained to it
    // does not play, and nobody is notified of that.

    /// Sets the delegate that is notified when sequences end, and retains it if it is a RefCounted. A root
    /// node that implements the delegate interface is notified instead.
    void setDelegate(ORVAnimationManagerDelegate* delegate);
    ORVAnimationManagerDelegate* getDelegate() const { return delegate_; }

    /// Plays a sequence, stopping the current one. `tween` delays the first frame and the tracks by that many
    /// seconds. `completion` is called for every sequence of a chain; `listener` is notified only when the
    /// first one ends.
    void runAnimationsForSequenceIdTweenDuration(int id, float tween,
                                                 AnimationCompletion completion = nullptr,
                                                 ORVAnimationManagerDelegate* listener = nullptr);
    void runAnimationsForSequenceNamed(const char* name);
    void runAnimationsForSequenceNamedTweenDuration(const char* name, float tween,
                                                    AnimationCompletion completion);
    void runAnimations(const char* name, float tween = 0);
    void runAnimations(int id, float tween);
    void runAnimationsWithTag(int id, int tag);
    /// Returns false, and never notifies the listener, if the sequence does not start.
    bool runAnimationsWithListen(int id, ORVAnimationManagerDelegate* listener);
    /// Stops the current sequence and shows the first frame of sequence `id` without playing it.
    void refreshStatusOnFirstFream(int id, float tween);
    /// Stops the current sequence and all that it has started on its nodes.
    void stopAllNodeAction();
    /// Unregisters the listener, if it is registered. It must be unregistered before it is destroyed.
    void removeListener(const ORVAnimationManagerDelegate* listener);

    /// Sets the speed of tracks started from now on. Use updateSpeed() to change running tracks as well.
    virtual void setAnimationSpeed(float speed) { animationSpeed_ = speed; }
    virtual float getAnimationSpeed() const { return animationSpeed_; }
    void updateSpeed(float speed);

    /// Returns the id of the named sequence, or -1 if `name` is unknown or null.
    int getSequenceId(const char* name) const;
    /// Returns the sequence, or null if the id is unknown.
    ORVSequence* getSequence(int id) const;
    /// Returns the duration in seconds, or 0 if the name is unknown.
    float getSequenceDuration(const char* name) const;
    /// Returns the name of the current sequence, or null if none is playing.
    const char* getRunningSequenceName() const;
    const std::string& getLastCompletedSequenceName() const { return lastCompletedSequenceName_; }

    // ---- Actions built from keyframes. Each function returns an action owned by the release pool, or null
    // if there is nothing to do.

    virtual engine::FiniteTimeAction* getAction(ORVKeyframe* from, ORVKeyframe* to,
                                                const std::string& property, engine::Node* node);
    engine::FiniteTimeAction* getEaseAction(engine::FiniteTimeAction* action, EasingType type,
                                            const ORVKeyframe::EasingOptions& options);
    engine::FiniteTimeAction* actionForCallbackChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForSoundChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForWiseChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForShakeChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForShake2Channel(ORVSequenceProperty* channel);
    /// Returns the node's tracks in that sequence as one Spawn that runs independently of the manager, or
    /// null if it has none. Tracks with fewer than two keyframes are skipped, so the Spawn may do nothing.
    virtual engine::FiniteTimeAction* getNodeAniByName(const char* sequenceName, engine::Node* node,
                                                       engine::Vec2 offset);

protected:
    /// The tag of track actions, so that their speed can be changed while they run.
    static constexpr int trackTag = 101;

    ~ORVAnimationManager() override;

    /// Applies the value, `tween` seconds from now if that is above 0.
    virtual void setAnimatedProperty(const std::string& name, engine::Node* node, const engine::Value& value,
                                     engine::RefCounted* object, float tween);
    /// Returns the action that plays a sound keyframe: a list of a file name and three numbers.
    virtual engine::FiniteTimeAction* makeSoundAction(const engine::Value& sound);
    /// Returns the action that reports the end of the sequence, made from one that does so at normal speed.
    virtual engine::Action* makeCompletionTimer(engine::ActionInterval* timer);
    /// Runs the action until it ends, or the sequence is stopped or followed by another.
    void runOnNode(engine::Node* node, engine::Action* action);
    /// Returns what getNodeAniByName() specifies, except that it is null if no track can be played.
    engine::FiniteTimeAction* combineTracks(const char* sequenceName, engine::Node* node,
                                            engine::Vec2 offset);

private:
    /// The action manager owns them. A strong reference would also keep what their callbacks hold.
    using StartedActions = std::vector<engine::WeakPtr<engine::Action>>;

    static void runAndRemember(engine::Node* node, engine::Action* action, StartedActions& started);
    static void stopActions(StartedActions& started);

    ORVSequence* findSequence(const char* name) const;
    void replaceRun(ORVSequence* next, AnimationCompletion completion);
    void stopRootNodeAction(ORVSequence* previous, const AnimationCompletion& completion);
    void resetAllChildrenAnimtion(int id, float tween, bool run);
    void setFirstFrame(engine::Node* node, ORVSequenceProperty* track, float tween);
    void runAction(engine::Node* node, ORVSequenceProperty* track, float tween);
    void sequenceCompleted(const AnimationCompletion& completion);
    void reportEnd(const ORVSequence& sequence, const AnimationCompletion& completion,
                   AnimationCompleteType type);

    struct AnimatedNode {
        engine::WeakPtr<engine::Node> node;
        NodeTracks tracks;
    };

    // Data read from the file.
    std::string orvFileName_;
    std::string rootPath_;
    engine::RefVector<ORVSequence> sequences_;
    std::unordered_map<engine::Node*, AnimatedNode> nodeSequences_;
    std::unordered_map<engine::Node*, std::map<std::string, engine::Value>> baseValues_;
    std::unordered_map<engine::Node*, std::map<std::string, engine::RefPtr<engine::RefCounted>>> objects_;
    int autoPlaySequenceId_ = 0;
    engine::Size rootContainerSize_;

    // The scene being animated.
    engine::WeakPtr<engine::Node> rootNode_;
    engine::RefPtr<ORVAnimationManager> innerManager_;
    engine::WeakPtr<engine::RefCounted> owner_;

    // Sprite frames and where they come from.
    struct FrameSource {
        std::string frameName;
        std::string sheetFile;
    };
    std::string areaId_;
    engine::RefVector<ORVKeyframe> displayFrameKeyframes_;
    std::set<std::string> sheetFiles_;
    std::set<std::string> readerSheetFiles_;
    std::unordered_map<engine::Node*, std::map<std::string, FrameSource>> spriteFrameSources_;

    // Playback state.
    engine::RefPtr<ORVSequence> runningSequence_;
    AnimationCompletion completionCallback_;
    // What the latest sequence has started: its channels and its completion timer on the root, and its tracks
    // on the animated nodes. Other actions of these nodes belong to scripts, to other players or to the game.
    StartedActions rootActions_;
    StartedActions nodeActions_;
    float animationSpeed_ = 1;
    // True while a sequence is being stopped or replaced.
    bool isSwitching_ = false;
    // True while the end of a sequence with a chained one is reported, until a callback starts or stops one.
    bool playsChained_ = false;
    std::string lastCompletedSequenceName_;
    int previousTag_ = 0;
    int currentTag_ = 0;

    // The objects notified when a sequence ends. The delegate is retained if it is a RefCounted.
    ORVAnimationManagerDelegate* delegate_ = nullptr;
    engine::RefPtr<engine::RefCounted> delegateHolder_;
    ORVAnimationManagerDelegate* listener_ = nullptr;
    // Listeners waiting to be notified by reportEnd(). They are kept here so removeListener() can clear them.
    std::vector<ORVAnimationManagerDelegate*> endingListeners_;
};

}  // namespace lumora
