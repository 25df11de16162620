#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "Classes/DarvCore/SceneClassLoader.h"
#include "engine/base/Log.h"
#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/Layer.h"
#include "lumora/reader/Binding.h"

namespace engine {
class FiniteTimeAction;
class Label;
class ParticleEmitter;
class Sprite;
}  // namespace engine

namespace lumora {
class ORVAnimationManager;
}

class QCoreLayerDelegate;

/// The base class of all screens, dialogs and effects that are loaded from scene files. It looks up their
/// named nodes, plays their timelines, handles the back key and fits a 640 x 1136 design to the screen.
class QCoreLayer : public engine::Layer,
                   public lumora::ORVSelectorResolver,
                   public lumora::ORVMemberVariableAssigner,
                   public lumora::NodeLoaderListener {
public:
    /// The timeline players of a loaded scene file and of the files it embeds, keyed by each
    /// file's root node.
    using AnimationManagers = std::map<engine::Node*, engine::RefPtr<lumora::ORVAnimationManager>>;
    using ExitCallback = std::function<void(const std::string& sceneFile, QCoreLayer* layer)>;
    using CompletionCallback = std::function<void(const std::string& timeline)>;

    QCoreLayer();

    /// Loads a scene file and returns its root layer, owned by the release pool, with its auto-play timeline
    /// running. Besides the built-in node types, the file may use "QCoreLayer" and "QCoreBtn". Returns null
    /// if the file cannot be read or its root is not a QCoreLayer.
    static QCoreLayer* Layer(const std::string& fileName);

    /// Sets the scene file name that is passed to the exit callback.
    void setCcbiName(const std::string& name) { _ccbiName = name; }

    // ---- Nodes named in the scene file. If several share a name, the first one is used. The getters return
    // null if there is no such node, if it has been destroyed, or if it is of another class.

    engine::Node* getByName(const std::string& name) const;
    engine::Sprite* getSprite(const std::string& name) const;
    engine::Label* getLabel(const std::string& name) const;
    engine::ParticleEmitter* getParticle(const std::string& name) const;
    QCoreLayer* getCoreLayer(const std::string& name) const;
    bool hasChileByName(const std::string& name) const { return getByName(name) != nullptr; }
    /// Returns a node that the file is required to have. If it is missing or of another class, logs a failed
    /// assertion at the caller's line and returns null.
    template <typename T>
    [[nodiscard]] T* getMember(const char* name, const char* file = __builtin_FILE(),
                               const char* function = __builtin_FUNCTION(),
                               int line = __builtin_LINE()) const {
        T* const node = dynamic_cast<T*>(getByName(name));
        if (!node)
            engine::reportFailedAssertion(name, file, function, line);
        return node;
    }
    /// Makes sure that the file has these nodes. Each one that is missing or of another class is logged as
    /// getMember() does.
    template <typename T>
    void requireMembers(std::initializer_list<const char*> names, const char* file = __builtin_FILE(),
                        const char* function = __builtin_FUNCTION(), int line = __builtin_LINE()) const {
        for (const char* const name : names)
            static_cast<void>(getMember<T>(name, file, function, line));
    }
    /// These change a required node. A missing one is logged as getMember() does.
    void setMemberVisible(const char* name, bool visible) const;
    /// If the label has words with the placeholder "#!1", `text` takes its place. Otherwise it is all that is
    /// shown.
    void setMemberText(const char* name, const std::string& text) const;
    /// Returns the position of a required node in the world, or the origin if it is missing.
    engine::Vec2 getWorldPosition(const char* name) const;

    // ---- Timelines. Nothing plays if the name is unknown or the layer is not the root of a scene file.

    /// Returns the timeline's duration in seconds, or 0 if the name is unknown.
    virtual float iAnimTime(const std::string& name);
    /// Plays the timeline. An unknown name is logged and changes nothing.
    virtual void iPlayAnim(const std::string& name);
    /// Plays the timeline and calls `callback` once after its duration, even if it was stopped early. `key`
    /// names the layer's timer for this; if that timer is still pending, it restarts and keeps its old
    /// callback. Does nothing if the layer is not the root of a scene file.
    virtual void iPlayAnim(const std::string& name, const std::function<void(float)>& callback,
                           const std::string& key);
    /// Plays the timeline and removes the layer from its parent when it completes. Replaces
    /// the completion callback.
    virtual void iPlayAnimOnce(const std::string& name);
    /// Sets the callback that is notified whenever a timeline plays to its end, replacing the previous one.
    /// It is not called for a timeline that is stopped early.
    virtual void registerCompletedAniCallBack(CompletionCallback callback);
    /// Returns the timeline's animation of the node `member`, offset by `position`, as an action owned by the
    /// release pool. Returns null if the node or its animation does not exist.
    engine::FiniteTimeAction* getNodeAniByName(const std::string& timeline, const std::string& member,
                                               const engine::Vec2& position);
    /// Sets the speed of timelines that start from now on. Ignores a speed of 0 or less.
    void setAnimSpeed(float speed);
    /// Works like setAnimSpeed(), but also affects the timelines that are playing.
    void updateAnimSpeed(float speed);

    // ---- Leaving and moving

    /// Sets the callback that runs each time the layer leaves the scene, replacing the previous one.
    void setCbOnExit(ExitCallback callback) { _cbOnExit = std::move(callback); }
    /// Moves the layer to `parent`, with z order 0 and no tag. It keeps its local position, its animations
    /// continue, and the exit callback is not called.
    void changeToOtherParent(engine::Node* parent);

    // ---- For subclasses

    /// Handles the back key, if setKeyboardEnabled(true) was called. Layers below do not receive the key.
    virtual void onKeyBack() {}

    /// Takes this layer's timeline player from `managers`, then does the same for its named child layers.
    virtual void setAnimManager(const std::shared_ptr<AnimationManagers>& managers);

    lumora::MenuItemSelector onResolveORVCCMenuItemSelector(engine::RefCounted* target,
                                                            const char* name) override;
    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    /// Records the node under its name, without retaining it. An override should call this first and then
    /// store the nodes it needs.
    bool onAssignORVMemberVariable(engine::RefCounted* target, const char* name, engine::Node* node) override;
    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

    void onExit() override;
    void onKeyReleased(int keyCode, engine::Event* event) override;

    // ---- Fitting to the screen. If the screen is wider than the design, the scale factor makes the design's
    // width fill it; if it is taller, the design's height. The node's content size is set to the screen's
    // size along that axis. On a screen shape that a function does not mention, the node is left unchanged.

    /// Scales uniformly, on both wide and tall screens.
    static void SmartScaleHeight(engine::Layer* layer, const engine::Size& design);
    static void SmartScaleHeightNode(engine::Node* node, const engine::Size& design);
    /// Scales uniformly, but only on a wide screen.
    static void SmartScaleWidth(engine::Node* node, const engine::Size& design);
    /// Scales only x, and only on a wide screen.
    static void SmartScaleHeightNodeOnly(engine::Node* node, const engine::Size& design);
    static void SmartScaleHeightMap(engine::Layer* layer, const engine::Size& design);
    /// Scales x on a wide screen and y on a tall one.
    static void SmartScaleHeightNodeAds(engine::Node* node, const engine::Size& design);
    /// Works like SmartScaleHeightNodeAds() and returns the factor, or 1 if nothing was scaled.
    static float SmartScaleHeightNodeDropRoad(engine::Node* node, const engine::Size& design);
    /// Returns the factor for a wide screen and sets `*applied` to 1. On any other screen, returns 1 and sets
    /// `*applied` to 0. Does not change the layer.
    static float SmartScaleHeightMapRatio(engine::Layer* layer, const engine::Size& design, int* applied);

    /// The number of live layers, including those of subclasses.
    static int _count;

protected:
    using NodeTypes = std::initializer_list<std::pair<const char*, engine::RefPtr<lumora::NodeLoader>>>;

    ~QCoreLayer() override;

    /// Implements Layer() for subclasses. Loads a scene file that may use `types` besides the built-in node
    /// types, gives the layers their timeline players and returns the root. Returns null as Layer() does.
    static QCoreLayer* read(const std::string& fileName, const NodeTypes& types);

    engine::RefPtr<lumora::ORVAnimationManager> _animManager;

private:
    std::map<std::string, engine::WeakPtr<engine::Node>> _memberMap;
    engine::RefPtr<QCoreLayerDelegate> _animDelegate;
    ExitCallback _cbOnExit;
    std::string _ccbiName;
};

/// Forwards a layer's timeline completions to its completion callback.
class QCoreLayerDelegate : public engine::RefCounted, public lumora::ORVAnimationManagerDelegate {
public:
    void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) override;
    virtual void registerCompletedAniCallBack(QCoreLayer::CompletionCallback callback) {
        _cbOnCompleted = std::move(callback);
    }

private:
    QCoreLayer::CompletionCallback _cbOnCompleted;
};

/// The loader for the node type "QCoreLayer".
class QCoreLayerLoader : public SceneClassLoader<QCoreLayer> {};
