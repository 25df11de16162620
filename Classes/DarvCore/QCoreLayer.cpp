/*
 * Loads a tree of layers from a scene file and gives access to its nodes and timelines by name.
 * While the file is read, onAssignORVMemberVariable fills _memberMap; afterwards read() hands the
 * timeline players to the root, and setAnimManager passes them down through the named child
 * layers. Completions go from the player through a separate delegate object to a replaceable
 * callback. Since such callbacks may destroy the layer, functions that start timelines hold a
 * reference while they run. The static fitting functions use none of this state.
 */
#include "Classes/DarvCore/QCoreLayer.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "engine/actions/ActionInterval.h"
#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/events/Event.h"
#include "engine/label/Label.h"
#include "engine/particle/ParticleEmitter.h"
#include "engine/sprite/Sprite.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVAnimationManager.h"

using engine::Node;
using engine::RefPtr;
using engine::Size;

int QCoreLayer::_count = 0;

QCoreLayer::QCoreLayer() : _animDelegate(engine::adopt(new QCoreLayerDelegate())) {
    ++_count;
}

QCoreLayer::~QCoreLayer() {
    // The delegate may outlive this layer, so clear its callback, which may have captured the layer.
    _animDelegate->registerCompletedAniCallBack(nullptr);
    // A player can outlive the layer, because iPlayAnim holds its own reference to it while
    // callbacks run. Detaching the delegate keeps it from reporting to a layer that is gone.
    if (_animManager)
        _animManager->setDelegate(nullptr);
    --_count;
}

QCoreLayer* QCoreLayer::Layer(const std::string& fileName) {
    QJAVA::reportLog(fileName);
    QCoreLayer* const layer = read(fileName, {{"QCoreLayer", engine::adopt(new QCoreLayerLoader())},
                                              {"QCoreBtn", engine::adopt(new QCoreBtnLoader())}});
    // Only the root gets the file name. An embedded layer passes an empty name to its exit
    // callback unless setCcbiName() is called on it.
    if (layer)
        layer->setCcbiName(fileName);
    return layer;
}

QCoreLayer* QCoreLayer::read(const std::string& fileName, const NodeTypes& types) {
    lumora::NodeLoaderLibrary* const library = lumora::NodeLoaderLibrary::newDefaultNodeLoaderLibrary();
    for (const auto& [name, loader] : types)
        library->registerNodeLoader(name, loader.get());
    // The reader lives only until this function returns. The players survive it because
    // setAnimManager stores references to them in the layers.
    const RefPtr<lumora::ORVReader> reader =
        engine::adopt(new lumora::ORVReader(library, nullptr, nullptr, nullptr));
    QCoreLayer* const root = dynamic_cast<QCoreLayer*>(reader->readNodeGraphFromFile(fileName.c_str()));
    // This has to wait until the whole file is read, because setAnimManager finds the child layers
    // through _memberMap, which is filled during reading.
    if (root)
        root->setAnimManager(reader->getAnimationManagers());
    return root;
}

// ---- Named nodes

bool QCoreLayer::onAssignORVMemberVariable(engine::RefCounted* target, const char* name, Node* node) {
    // Refusing the layer itself as a member also keeps setAnimManager from recursing into the same
    // layer without end.
    if (target != this || node == this || !node || !*name)
        return false;
    // try_emplace keeps the first node of a name. A later duplicate is dropped, but still reported
    // as assigned.
    _memberMap.try_emplace(name, node);
    return true;
}

Node* QCoreLayer::getByName(const std::string& name) const {
    const auto found = _memberMap.find(name);
    return found == _memberMap.end() ? nullptr : found->second.get();
}

engine::Sprite* QCoreLayer::getSprite(const std::string& name) const {
    return dynamic_cast<engine::Sprite*>(getByName(name));
}

engine::Label* QCoreLayer::getLabel(const std::string& name) const {
    return dynamic_cast<engine::Label*>(getByName(name));
}

engine::ParticleEmitter* QCoreLayer::getParticle(const std::string& name) const {
    return dynamic_cast<engine::ParticleEmitter*>(getByName(name));
}

QCoreLayer* QCoreLayer::getCoreLayer(const std::string& name) const {
    return dynamic_cast<QCoreLayer*>(getByName(name));
}

void QCoreLayer::setMemberVisible(const char* name, bool visible) const {
    if (Node* const node = getMember<Node>(name))
        node->setVisible(visible);
}

void QCoreLayer::setMemberText(const char* name, const std::string& text) const {
    auto* const label = getMember<engine::Label>(name);
    if (!label)
        return;
    // Look at the words stored for the label's key and not at the text on display, where an
    // earlier call may already have replaced the placeholder. With the words "Level #!1", the
    // texts "7" and then "8" give "Level 7" and "Level 8".
    const std::string words = label->getLocalizationString(label->getLocalizationKey());
    if (words.find("#!1") == std::string::npos)
        label->setString(text);
    else
        label->updatePlaceHolderContent(text, "", "", "");
}

engine::Vec2 QCoreLayer::getWorldPosition(const char* name) const {
    const Node* const node = getMember<Node>(name);
    // A node's position is given in its parent's coordinates, so the parent has to convert it. A
    // node without a parent yields the origin.
    return node && node->getParent() ? node->getParent()->convertToWorldSpace(node->getPosition())
                                     : engine::Vec2();
}

lumora::MenuItemSelector QCoreLayer::onResolveORVCCMenuItemSelector(engine::RefCounted*, const char*) {
    return nullptr;
}

// The base class binds no control callbacks. A subclass with controls overrides this, as QCoreBtn
// does.
lumora::ControlSelector QCoreLayer::onResolveORVCCControlSelector(engine::RefCounted*, const char*) {
    return nullptr;
}

void QCoreLayer::onNodeLoaded(Node*, lumora::NodeLoader*) {}

// ---- Timelines

void QCoreLayer::setAnimManager(const std::shared_ptr<AnimationManagers>& managers) {
    const auto own = managers->find(this);
    // The map holds only the root nodes of files, so a layer that was created inside a file gets
    // no player, and its timeline functions do nothing.
    _animManager = own == managers->end() ? nullptr : own->second;
    if (_animManager)
        _animManager->setDelegate(_animDelegate.get());
    // Only named child layers are reached. An embedded scene file whose root has no name in this
    // layer gets no player from here.
    for (const auto& [name, node] : _memberMap) {
        if (QCoreLayer* const layer = dynamic_cast<QCoreLayer*>(node.get()))
            layer->setAnimManager(managers);
    }
}

float QCoreLayer::iAnimTime(const std::string& name) {
    return _animManager ? _animManager->getSequenceDuration(name.c_str()) : 0;
}

void QCoreLayer::iPlayAnim(const std::string& name) {
    // Starting a timeline ends the current one, and a callback notified of that may destroy this layer.
    const RefPtr<lumora::ORVAnimationManager> player = _animManager;
    if (!player)
        return;
    if (player->getSequenceId(name.c_str()) < 0)
        engine::log("Scene file %s has no timeline \"%s\"", player->getORVFileName().c_str(), name.c_str());
    player->runAnimationsForSequenceNamed(name.c_str());
}

void QCoreLayer::iPlayAnim(const std::string& name, const std::function<void(float)>& callback,
                           const std::string& key) {
    // iPlayAnim may run a callback that releases the last other reference to this layer, and the
    // lines after it still use its members.
    const RefPtr<QCoreLayer> alive(this);
    if (_animManager) {
        iPlayAnim(name);
        // A timer is used instead of the completion callback, so a callback set with
        // registerCompletedAniCallBack stays in place. For a timeline of 1.5 s, the timer fires
        // after 1.5 s.
        scheduleOnce(callback, iAnimTime(name), key);
    }
}

void QCoreLayer::iPlayAnimOnce(const std::string& name) {
    const RefPtr<QCoreLayer> alive(this);
    iPlayAnim(name);
    // Registered after the start, so that anything reported while the new timeline starts still
    // goes to the previous callback and cannot remove the layer. The name check ignores the
    // completion of other timelines.
    registerCompletedAniCallBack([this, name](const std::string& completed) {
        if (completed == name)
            removeFromParent();
    });
}

void QCoreLayer::registerCompletedAniCallBack(CompletionCallback callback) {
    _animDelegate->registerCompletedAniCallBack(std::move(callback));
}

engine::FiniteTimeAction* QCoreLayer::getNodeAniByName(const std::string& timeline, const std::string& member,
                                                       const engine::Vec2& position) {
    Node* const node = getByName(member);
    return _animManager && node ? _animManager->getNodeAniByName(timeline.c_str(), node, position) : nullptr;
}

void QCoreLayer::setAnimSpeed(float speed) {
    if (_animManager && speed > 0)
        _animManager->setAnimationSpeed(speed);
}

void QCoreLayer::updateAnimSpeed(float speed) {
    if (_animManager && speed > 0)
        _animManager->updateSpeed(speed);
}

void QCoreLayerDelegate::completedAnimationSequenceNamed(const char* name, int /*sequenceId*/, int /*tag*/) {
    // Call a copy, because the callback may replace itself or destroy the layer.
    if (const QCoreLayer::CompletionCallback callback = _cbOnCompleted)
        callback(name);
}

// ---- Leaving, moving and keys

void QCoreLayer::onExit() {
    // The callback may call setCbOnExit() and so replace the function that is running, hence the
    // copy.
    if (const ExitCallback callback = _cbOnExit)
        callback(_ccbiName, this);
    engine::Layer::onExit();
}

void QCoreLayer::changeToOtherParent(Node* parent) {
    // Removal drops the old parent's reference, which may be the last one, so the layer must be
    // kept alive until the new parent has it.
    const RefPtr<QCoreLayer> alive(this);
    // With the callback taken out, the onExit() caused by the removal finds nothing to call. It is
    // put back before the layer joins its new parent.
    ExitCallback callback = std::exchange(_cbOnExit, nullptr);
    // Passing false skips the cleanup that would stop the layer's actions and timers.
    removeFromParentAndCleanup(false);
    _cbOnExit = std::move(callback);
    parent->addChild(this, 0, invalidTag);
}

void QCoreLayer::onKeyReleased(int keyCode, engine::Event* event) {
    if (keyCode != engine::KeyCode::back)
        return;
    // The event is stopped even if the subclass does not override onKeyBack(), so a layer that
    // listens to keys blocks the back key for those below.
    event->stopPropagation();
    onKeyBack();
}

// ---- Fitting to the screen

namespace {

/// The scale factors that fit a design 1136 points high to the screen. At most one of them is non-zero.
struct Fit {
    // Only the design's width enters the comparison, against a fixed height of 1136;
    // `design.height` matters just for toHeight. For a design of 640 x 1136 the ratio is 1.775. A
    // 768 x 1024 screen has 1.33, so toWidth is 768 / 640 = 1.2. A 750 x 1500 screen has 2, so
    // toHeight is 1500 / 1136, about 1.32.
    explicit Fit(const Size& design) : screen(engine::Director::getInstance()->getVisibleSize()) {
        const double designRatio = 1136 / static_cast<double>(design.width);
        const float screenRatio = screen.height / screen.width;
        if (designRatio > screenRatio) {
            toWidth = screen.width / design.width;
        } else if (designRatio < screenRatio) {
            toHeight = screen.height / design.height;
        }
    }

    /// Sets the node's content size to the screen's size along the fitted axis.
    void resize(Node* node) const {
        const Size size = node->getContentSize();
        // A factor of 0 marks the axis that keeps its size. On the 768 x 1024 screen, a node of
        // 640 x 1136 becomes 768 x 1136.
        node->setContentSize({toWidth ? screen.width : size.width, toHeight ? screen.height : size.height});
    }

    Size screen;
    /// The factor if the screen is wider than the design, otherwise 0.
    float toWidth = 0;
    /// The factor if the screen is taller than the design, otherwise 0.
    float toHeight = 0;
};

}  // namespace

void QCoreLayer::SmartScaleHeight(engine::Layer* layer, const Size& design) {
    SmartScaleHeightNode(layer, design);
}

void QCoreLayer::SmartScaleHeightNode(Node* node, const Size& design) {
    const Fit fit(design);
    if (fit.toWidth || fit.toHeight) {
        // One factor for both axes keeps the proportions, but the other axis outgrows the screen:
        // at 1.2 a height of 1136 becomes about 1363 on a screen of 1024.
        node->setScale(fit.toWidth ? fit.toWidth : fit.toHeight);
        fit.resize(node);
    }
}

void QCoreLayer::SmartScaleWidth(Node* node, const Size& design) {
    const Fit fit(design);
    if (fit.toWidth) {
        node->setScale(fit.toWidth);
        fit.resize(node);
    }
}

void QCoreLayer::SmartScaleHeightNodeOnly(Node* node, const Size& design) {
    const Fit fit(design);
    if (fit.toWidth) {
        // The y scale is set to 1, which replaces any y scale that the node had before.
        node->setScale(fit.toWidth, 1);
        fit.resize(node);
    }
}

void QCoreLayer::SmartScaleHeightMap(engine::Layer* layer, const Size& design) {
    SmartScaleHeightNodeOnly(layer, design);
}

void QCoreLayer::SmartScaleHeightNodeAds(Node* node, const Size& design) {
    SmartScaleHeightNodeDropRoad(node, design);
}

float QCoreLayer::SmartScaleHeightNodeDropRoad(Node* node, const Size& design) {
    const Fit fit(design);
    if (!fit.toWidth && !fit.toHeight)
        return 1;
    // The axis that is not fitted is set to 1, so at most one axis is stretched and the
    // proportions change.
    node->setScale(fit.toWidth ? fit.toWidth : 1, fit.toHeight ? fit.toHeight : 1);
    fit.resize(node);
    return fit.toWidth ? fit.toWidth : fit.toHeight;
}

float QCoreLayer::SmartScaleHeightMapRatio(engine::Layer* /*layer*/, const Size& design, int* applied) {
    // `applied` is written on every path, so it must not be null. A tall screen counts as not
    // applied, although toHeight is set there.
    const Fit fit(design);
    *applied = fit.toWidth ? 1 : 0;
    return fit.toWidth ? fit.toWidth : 1;
}
