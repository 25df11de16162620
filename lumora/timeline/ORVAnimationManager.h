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
class CallFunc;
class FiniteTimeAction;
class SpriteFrame;
}  // namespace engine

namespace lumora {

enum class AnimationCompleteType {
    /// The sequence ran to its end and its chained sequence starts next.
    PlayNext = 0,
    /// It ran to its end and nothing is chained.
    Completed = 1,
    /// It was stopped before its end.
    Stopped = 2,
};

/// Called with the scene's root node. May be empty.
using AnimationCompletion = std::function<void(engine::Node*, AnimationCompleteType)>;

/// Plays the timelines of one scene file. The reader fills it while it builds the node tree and leaves it as
/// the user object of the scene's root. Nodes, the owner and the one-shot listener are not retained; nodes
/// that are gone are left out of whatever plays.
class ORVAnimationManager : public engine::RefCounted {
public:
    /// Property name to keyframe track.
    using Tracks = std::map<std::string, engine::RefPtr<ORVSequenceProperty>>;
    /// Sequence id to tracks.
    using NodeTracks = std::map<int, Tracks>;
    using CompletedSelector = void (engine::RefCounted::*)();

    ORVAnimationManager();
    /// Forgets the completed callback.
    virtual bool init();

    /// The player that a node carries as its user object, or null.
    static ORVAnimationManager* fromNode(engine::Node* node);

    // ---- Wiring, while a file is read

    void setRootNode(engine::Node* node) { rootNode_ = node; }
    /// Null before a root is set and once it is destroyed.
    engine::Node* getRootNode() const { return rootNode_.get(); }
    void setOwner(engine::RefCounted* owner) { owner_ = owner; }
    /// Null without an owner and once it is destroyed.
    engine::RefCounted* getOwner() const { return owner_.get(); }
    void setORVFileName(const std::string& name) { orvFileName_ = name; }
    const std::string& getORVFileName() const { return orvFileName_; }
    void setORVRootPath(const std::string& path) { rootPath_ = path; }

    /// The reader appends to the list.
    engine::RefVector<ORVSequence>& getSequences() { return sequences_; }
    void setSequences(const engine::RefVector<ORVSequence>& sequences) { sequences_ = sequences; }
    void setAutoPlaySequenceId(int id) { autoPlaySequenceId_ = id; }
    int getAutoPlaySequenceId() const { return autoPlaySequenceId_; }

    void addNode(engine::Node* node, const NodeTracks& tracks);
    /// None for a node that is not animated, or gone.
    const NodeTracks& getTracks(engine::Node* node) const;
    /// The nodes with tracks that still exist, held while the list is used.
    engine::RefVector<engine::Node> getAnimatedNodes() const;
    /// The value that an animatable property has in the file, outside any timeline; empty when none was
    /// recorded.
    void setBaseValue(const engine::Value& value, engine::Node* node, const std::string& name);
    const engine::Value& getBaseValue(engine::Node* node, const std::string& name);
    /// The object that goes with a base value; retained. Null when there is none.
    void setObject(engine::RefCounted* object, engine::Node* node, const std::string& name);
    engine::RefCounted* getObject(engine::Node* node, const std::string& name) const;
    /// Where a sprite-frame base value came from, to look it up again after a merge.
    void addSpriteFrameForNode(engine::Node* node, const std::string& property, const std::string& frameName,
                               const std::string& sheetFile);
    /// Everything recorded for `from` now belongs to `to`.
    void moveAnimationsFromNode(engine::Node* from, engine::Node* to);

    void setRootContainerSize(const engine::Size& size) { rootContainerSize_ = size; }
    const engine::Size& getRootContainerSize() const { return rootContainerSize_; }
    /// The node's content size, or the root container's for null.
    engine::Size getContainerSize(engine::Node* node) const;

    // ---- For a script-controlled document; only recorded, and no use is made of it in playing.

    void addDocumentCallbackNode(engine::Node* node) { documentCallbackNodes_.pushBack(node); }
    void addDocumentCallbackName(const std::string& name) { documentCallbackNames_.emplace_back(name); }
    void addDocumentCallbackControlEvents(int events) { documentCallbackControlEvents_.emplace_back(events); }
    void addDocumentOutletNode(engine::Node* node) { documentOutletNodes_.pushBack(node); }
    void addDocumentOutletName(const std::string& name) { documentOutletNames_.emplace_back(name); }
    const engine::ValueVector& getDocumentCallbackNames() const { return documentCallbackNames_; }
    const engine::RefVector<engine::Node>& getDocumentCallbackNodes() const { return documentCallbackNodes_; }
    const engine::ValueVector& getDocumentCallbackControlEvents() const {
        return documentCallbackControlEvents_;
    }
    const engine::ValueVector& getDocumentOutletNames() const { return documentOutletNames_; }
    const engine::RefVector<engine::Node>& getDocumentOutletNodes() const { return documentOutletNodes_; }
    void setDocumentControllerName(const std::string& name) { documentControllerName_ = name; }
    const std::string& getDocumentControllerName() const { return documentControllerName_; }
    /// The caller appends to the list.
    engine::ValueVector& getKeyframeCallbacks() { return keyframeCallbacks_; }
    /// The action is retained and replaces an earlier one of that name.
    void setCallFunc(engine::CallFunc* action, const std::string& name);
    /// The target is retained and replaces an earlier one. It is not called: ends are told to the completion,
    /// the delegate and the listener.
    void setAnimationCompletedCallback(engine::RefCounted* target, CompletedSelector selector);

    // ---- Sprite frames and merged textures

    /// The texture-merge area of the scene; its frames are looked up anew when the merge finishes.
    void setAreaId(const std::string& areaId);
    void setReaderPlist(const std::set<std::string>& sheets, const std::set<std::string>& sheets2);
    /// The second set, in which the scene's nodes look their frames up.
    const std::set<std::string>& getReaderSheetFiles() const { return readerSheetFiles_; }
    void addDisplayFrameKeykframe(ORVKeyframe* keyframe) { displayFrameKeyframes_.pushBack(keyframe); }
    /// With `useDefault` a missing frame gives the default empty picture. Null when that is missing too.
    engine::SpriteFrame* getSpriteFrameByName(const std::string& frameName, const std::string& sheetFile,
                                              bool useDefault);
    void resetSpriteFrameOfAllChildrenAnimtion();

    // ---- Playing. Unknown names and ids start nothing. Whoever hears that a sequence ends may do anything;
    // but while one gives way to another, its listeners cannot start or stop a third.

    void setDelegate(ORVAnimationManagerDelegate* delegate);
    ORVAnimationManagerDelegate* getDelegate() const { return delegate_; }

    /// `tween` delays the first frame and the tracks. The completion hears every sequence of a chain, the
    /// listener only the first end.
    void runAnimationsForSequenceIdTweenDuration(int id, float tween,
                                                 AnimationCompletion completion = nullptr,
                                                 ORVAnimationManagerDelegate* listener = nullptr);
    void runAnimationsForSequenceNamed(const char* name);
    void runAnimationsForSequenceNamedTweenDuration(const char* name, float tween,
                                                    AnimationCompletion completion);
    void runAnimations(const char* name, float tween = 0);
    void runAnimations(int id, float tween);
    void runAnimationsWithTag(int id, int tag);
    void runAnimationsWithListen(int id, ORVAnimationManagerDelegate* listener);
    /// Shows the first frame of a sequence without playing it.
    void refreshStatusOnFirstFream(int id, float tween);
    void stopAllNodeAction();
    /// A listener calls this before it dies.
    void removeListener();

    /// The speed of tracks that start from now on; updateSpeed() also changes the running ones.
    virtual void setAnimationSpeed(float speed) { animationSpeed_ = speed; }
    virtual float getAnimationSpeed() const { return animationSpeed_; }
    void updateSpeed(float speed);

    /// -1 for an unknown name, and for null.
    int getSequenceId(const char* name) const;
    ORVSequence* getSequence(int id) const;
    float getSequenceDuration(const char* name) const;
    /// Null while nothing plays.
    const char* getRunningSequenceName() const;
    const std::string& getLastCompletedSequenceName() const { return lastCompletedSequenceName_; }

    // ---- Actions from keyframes; all owned by the release pool, null where there is nothing to do.

    engine::FiniteTimeAction* getAction(ORVKeyframe* from, ORVKeyframe* to, const std::string& property,
                                        engine::Node* node);
    engine::FiniteTimeAction* getEaseAction(engine::FiniteTimeAction* action, EasingType type,
                                            const ORVKeyframe::EasingOptions& options);
    engine::FiniteTimeAction* actionForCallbackChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForSoundChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForWiseChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForShakeChannel(ORVSequenceProperty* channel);
    engine::FiniteTimeAction* actionForShake2Channel(ORVSequenceProperty* channel);
    /// Returns the node's tracks in that sequence as one spawn, to be run apart from the player, or null when
    /// it has none. Tracks of fewer than two keyframes are skipped, so the spawn may do nothing.
    engine::FiniteTimeAction* getNodeAniByName(const char* sequenceName, engine::Node* node,
                                               engine::Vec2 offset);

protected:
    ~ORVAnimationManager() override;

private:
    ORVSequence* findSequence(const char* name) const;
    void replaceRun(ORVSequence* next, AnimationCompletion completion);
    void stopRootNodeAction(ORVSequence* previous, const AnimationCompletion& completion);
    void resetAllChildrenAnimtion(int id, float tween, bool run);
    void setFirstFrame(engine::Node* node, ORVSequenceProperty* track, float tween);
    void setAnimatedProperty(const std::string& name, engine::Node* node, const engine::Value& value,
                             engine::RefCounted* object, float tween);
    void runAction(engine::Node* node, ORVSequenceProperty* track, float tween);
    void sequenceCompleted(const AnimationCompletion& completion);
    void reportEnd(const ORVSequence& sequence, const AnimationCompletion& completion,
                   AnimationCompleteType type);

    struct AnimatedNode {
        engine::WeakPtr<engine::Node> node;
        NodeTracks tracks;
    };

    // What the file says.
    std::string orvFileName_;
    std::string rootPath_;
    engine::RefVector<ORVSequence> sequences_;
    std::unordered_map<engine::Node*, AnimatedNode> nodeSequences_;
    std::unordered_map<engine::Node*, std::map<std::string, engine::Value>> baseValues_;
    std::unordered_map<engine::Node*, std::map<std::string, engine::RefPtr<engine::RefCounted>>> objects_;
    int autoPlaySequenceId_ = 0;
    engine::Size rootContainerSize_;

    // The scene that it plays on.
    engine::WeakPtr<engine::Node> rootNode_;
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

    // The run.
    engine::RefPtr<ORVSequence> runningSequence_;
    AnimationCompletion completionCallback_;
    float animationSpeed_ = 1;
    // While a run gives way to another one.
    bool isSwitching_ = false;
    std::string lastCompletedSequenceName_;
    int previousTag_ = 0;
    int currentTag_ = 0;

    // Who hears of it. The delegate is retained while it is a counted object.
    ORVAnimationManagerDelegate* delegate_ = nullptr;
    engine::RefPtr<engine::RefCounted> delegateHolder_;
    ORVAnimationManagerDelegate* listener_ = nullptr;
    // The listeners of runs whose end is being told, until it is their turn.
    std::vector<ORVAnimationManagerDelegate*> endingListeners_;

    engine::ValueVector documentCallbackNames_;
    engine::ValueVector documentCallbackControlEvents_;
    engine::ValueVector documentOutletNames_;
    engine::RefVector<engine::Node> documentCallbackNodes_;
    engine::RefVector<engine::Node> documentOutletNodes_;
    std::string documentControllerName_;
    engine::ValueVector keyframeCallbacks_;
    std::map<std::string, engine::RefPtr<engine::CallFunc>> keyframeCallFuncs_;
    engine::RefPtr<engine::RefCounted> completedCallbackTarget_;
    CompletedSelector completedCallbackSelector_ = nullptr;
};

}  // namespace lumora
