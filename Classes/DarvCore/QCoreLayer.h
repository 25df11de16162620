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

/// Where a layer is shown. No scene has a name yet.
enum class CoreEM_SCENE {};

/// The base of all screens, dialogs and effects that are made from scene files: finds their named nodes,
/// plays their timelines, hears the back key and fits what was designed for 640 x 1136 to the screen.
class QCoreLayer : public engine::Layer,
                   public lumora::ORVSelectorResolver,
                   public lumora::ORVMemberVariableAssigner,
                   public lumora::NodeLoaderListener {
public:
    /// The players of all scene files of one read, by the root node of each.
    using AnimationManagers = std::map<engine::Node*, engine::RefPtr<lumora::ORVAnimationManager>>;
    using ExitCallback = std::function<void(const std::string& sceneFile, QCoreLayer* layer)>;
    using CompletionCallback = std::function<void(const std::string& timeline)>;

    QCoreLayer();

    /// The layer that a scene file holds, its auto-play timeline running; owned by the release pool. The
    /// file's own nodes may be of the types "QCoreLayer" and "QCoreBtn". Null when the file cannot be read or
    /// its root is no QCoreLayer.
    static QCoreLayer* Layer(const std::string& fileName);

    /// The scene file that the layer reports when it leaves.
    void setCcbiName(const std::string& name) { _ccbiName = name; }

    // ---- The nodes that the scene file names. The first node of a name counts. Null when there is none,
    // when it was destroyed, and when it is of another class.

    engine::Node* getByName(const std::string& name) const;
    engine::Sprite* getSprite(const std::string& name) const;
    engine::Label* getLabel(const std::string& name) const;
    engine::ParticleEmitter* getParticle(const std::string& name) const;
    QCoreLayer* getCoreLayer(const std::string& name) const;
    bool hasChileByName(const std::string& name) const { return getByName(name) != nullptr; }
    /// For nodes that the file must have: when this gives null, an assertion fails at the caller's line.
    template <typename T>
    T* getMember(const char* name, const char* file = __builtin_FILE(),
                 const char* function = __builtin_FUNCTION(), int line = __builtin_LINE()) const {
        T* const node = dynamic_cast<T*>(getByName(name));
        if (!node)
            engine::reportFailedAssertion(name, file, function, line);
        return node;
    }

    // ---- Timelines. Unknown names, and layers that are not the root of a scene file, play nothing.

    /// In seconds; 0 for an unknown name.
    virtual float iAnimTime(const std::string& name);
    virtual void iPlayAnim(const std::string& name);
    /// Calls back once after the timeline's duration, even if it was stopped before. `key` is that of the
    /// layer's timer.
    virtual void iPlayAnim(const std::string& name, const std::function<void(float)>& callback,
                           const std::string& key);
    /// Removes the layer from its parent when the timeline completes. Replaces the completion callback.
    virtual void iPlayAnimOnce(const std::string& name);
    /// Hears of each timeline that runs to its end; those that are stopped before do not count. Replaces the
    /// previous callback.
    virtual void registerCompletedAniCallBack(CompletionCallback callback);
    /// What the timeline does to the named node, moved by `position`, as an action to run; owned by the
    /// release pool. Null when there is nothing.
    engine::FiniteTimeAction* getNodeAniByName(const std::string& timeline, const std::string& member,
                                               const engine::Vec2& position);
    /// For timelines that start from now on. Speeds that are not above 0 are ignored.
    void setAnimSpeed(float speed);
    /// For those that play, too.
    void updateAnimSpeed(float speed);

    // ---- Leaving and moving

    /// Called each time that the layer leaves the scene. Replaces the previous callback.
    void setCbOnExit(ExitCallback callback) { _cbOnExit = std::move(callback); }
    /// Moves the layer under `parent`, with z order 0 and no tag. It keeps its local position, its animations
    /// go on, and the exit callback is not called.
    void changeToOtherParent(engine::Node* parent);

    // ---- For subclasses

    virtual void LayerWillHidden() {}
    virtual void LayerWillShow(CoreEM_SCENE) {}
    /// The back key, once setKeyboardEnabled(true) was called. No layer below hears it.
    virtual void onKeyBack() {}

    /// Takes the layer's player from the result of a read, and so do the named layers below it.
    virtual void setAnimManager(const std::shared_ptr<AnimationManagers>& managers);

    lumora::MenuItemSelector onResolveORVCCMenuItemSelector(engine::RefCounted* target,
                                                            const char* name) override;
    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    /// Keeps the node under its name. Subclasses call this first, then take what they want to keep.
    bool onAssignORVMemberVariable(engine::RefCounted* target, const char* name, engine::Node* node) override;
    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

    void onExit() override;
    void onKeyReleased(int keyCode, engine::Event* event) override;

    // ---- Fitting to the screen. Where the screen is wider than the design, the scale makes the design's
    // width fill it; where it is higher, the design's height. The content size becomes the screen's in that
    // direction. What an operation does not mention stays as it is.

    /// Scales evenly in both cases.
    static void SmartScaleHeight(engine::Layer* layer, const engine::Size& design);
    static void SmartScaleHeightNode(engine::Node* node, const engine::Size& design);
    /// Scales evenly, and only on a wide screen.
    static void SmartScaleWidth(engine::Node* node, const engine::Size& design);
    /// Scales only x, and only on a wide screen.
    static void SmartScaleHeightNodeOnly(engine::Node* node, const engine::Size& design);
    static void SmartScaleHeightMap(engine::Layer* layer, const engine::Size& design);
    /// Scales x on a wide screen, y on a high one.
    static void SmartScaleHeightNodeAds(engine::Node* node, const engine::Size& design);
    /// The same; returns the factor.
    static float SmartScaleHeightNodeDropRoad(engine::Node* node, const engine::Size& design);
    /// Only returns the factor of a wide screen, else 1; `applied` tells which, as 1 or 0.
    static float SmartScaleHeightMapRatio(engine::Layer* layer, const engine::Size& design, int* applied);

    /// The layers that exist, of all subclasses.
    static int _count;

protected:
    using NodeTypes = std::initializer_list<std::pair<const char*, engine::RefPtr<lumora::NodeLoader>>>;

    ~QCoreLayer() override;

    /// For the Layer() of subclasses: the root of a scene file that may hold these node types besides the
    /// built-in ones, with its players handed over. Null as for Layer().
    static QCoreLayer* read(const std::string& fileName, const NodeTypes& types);

    engine::RefPtr<lumora::ORVAnimationManager> _animManager;
    /// A back key was handled. Dialogs that close on it ignore further ones.
    bool _keyBackDone = false;

private:
    std::map<std::string, engine::WeakPtr<engine::Node>> _memberMap;
    engine::RefPtr<QCoreLayerDelegate> _animDelegate;
    ExitCallback _cbOnExit;
    std::string _ccbiName;
};

/// Hands the completed timelines of a layer to its callback.
class QCoreLayerDelegate : public engine::RefCounted, public lumora::ORVAnimationManagerDelegate {
public:
    void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) override;
    virtual void registerCompletedAniCallBack(QCoreLayer::CompletionCallback callback) {
        _cbOnCompleted = std::move(callback);
    }

private:
    QCoreLayer::CompletionCallback _cbOnCompleted;
};

/// The node type "QCoreLayer".
class QCoreLayerLoader : public SceneClassLoader<QCoreLayer> {};
