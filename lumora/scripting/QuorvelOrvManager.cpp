/*
 * Runs a scene's behaviour trees and connects them with its nodes, buttons and embedded scenes.
 * While a scene is read, nodes and embedded managers are registered, and
 * parseTreeMapAndStartUpdate() comes last because it needs the root node and the embedded roots. A
 * click, message or function call is looked up in the trigger table, and the tree found there runs
 * once immediately. Its agent then waits in startedTrees_, moves to runningTrees_ in update(), and
 * is executed there until its name turns up in endedTrees_. Scripts may close the scene at almost
 * any step, so many methods hold extra references or work on copies.
 */
#include "lumora/scripting/QuorvelOrvManager.h"

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/base/Log.h"
#include "engine/events/EventDispatcher.h"
#include "engine/events/EventListener.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/Scheduler.h"
#include "engine_ext/facades/OrvAd.h"
#include "engine_ext/facades/OrvAudio.h"
#include "lumora/scripting/BTManger.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {
namespace {

constexpr float updateInterval = 0.016f;
// Identifies the timer together with the manager's address, so managers can share this text.
constexpr const char* updateKey = "__rsm_quorvelSceneManger__sys";
// All managers listen to this one event name, which is how a single dispatch reaches every
// listening scene.
constexpr const char* messageEvent = "__rsm_quorvelOrvManager__event__sys";
constexpr const char* treeFolder = "Quorvel_BT/";
/// The parameter in which a tree that a message starts finds the message's value.
constexpr const char* messageParameter = "消息参数";

using orv::OrvBehaviacTree;

}  // namespace

QuorvelOrvManager::QuorvelOrvManager() {
    BTManger::getInstance();
}

QuorvelOrvManager::~QuorvelOrvManager() = default;

// ---- Setup

void QuorvelOrvManager::setORVAnimationManager(ORVAnimationManager* player) {
    player_ = player;
}

ORVAnimationManager* QuorvelOrvManager::getORVAnimationManager() const {
    return player_.get();
}

void QuorvelOrvManager::setRootNode(engine::Node* node) {
    // The cleanup closure of the old root may hold the last reference to this manager. Without
    // this one, removeCleanup() could destroy the manager before the new root is stored.
    const engine::RefPtr<QuorvelOrvManager> self(this);
    if (rootNode_)
        rootNode_->removeCleanup(this);
    rootNode_ = node;
    // The closure owns a reference, which ties the manager's life to the root node. Passing null
    // leaves the manager without that owner.
    if (node)
        node->addCleanup(this, [self] { self->releaseTrees(); });
}

void QuorvelOrvManager::onAssignORVQuorvelOrvManagerQuorvelName(engine::RefCounted* target,
                                                                const std::string& scriptName,
                                                                const std::string& nodeKey,
                                                                engine::Node* node) {
    onResolveORVControlQuorvel(target, scriptName, nodeKey, node);
    nodesByKey_[nodeKey] = node;
}

void QuorvelOrvManager::onResolveORVControlQuorvel(engine::RefCounted* /*target*/,
                                                   const std::string& /*scriptName*/,
                                                   const std::string& nodeKey, engine::Node* node) {
    if (engine::Control* const control = dynamic_cast<engine::Control*>(node)) {
        // Removing the earlier target first keeps a control that is registered twice from running
        // its scripts twice per click. The last key given is the one that counts.
        control->removeTarget(this, engine::ControlEvent::touchUpInside);
        control->addTarget(
            this, [this, nodeKey](engine::RefCounted*, int) { onButtonClick(nodeKey); },
            engine::ControlEvent::touchUpInside);
    }
}

bool QuorvelOrvManager::onAssignORVQuorvelOrvManagerQuorvelPath(engine::RefCounted* /*target*/,
                                                                const std::string& path,
                                                                QuorvelOrvManager* manager) {
    subSceneManagers_.insert(path, manager);
    // Dropping the manager before it is appended keeps it in the list once, and released managers
    // go at the same time. Three table cells with the path "cell" thus leave one entry in
    // subSceneManagers_, the last, but three here.
    std::erase_if(embeddedScenes_, [&](const auto& known) { return !known || known == manager; });
    embeddedScenes_.emplace_back(manager);
    return true;
}

void QuorvelOrvManager::parseTreeMapAndStartUpdate() {
    // An embedded root becomes an ordinary node whose key is the path, replacing a node already
    // registered under that key.
    for (const auto& [path, manager] : subSceneManagers_)
        nodesByKey_[path] = manager->getRootNode();
    if (!rootNode_)
        return;
    // The root node owns the listener, and may outlive this manager once it has another one.
    const engine::WeakPtr<QuorvelOrvManager> self(this);
    engine::EventListener* const listener =
        engine::EventListenerCustom::create(messageEvent, [self](engine::EventCustom* event) {
            // The map lives on the stack of messageSend(), so it may be used only during the
            // dispatch.
            const auto* const message = event->getUserData<engine::ValueMap>();
            if (self && message)
                self->runBehaviacWhitMsg(*message);
        });
    engine::Director::getInstance()->getEventDispatcher()->addEventListenerWithSceneGraphPriority(
        listener, rootNode_.get());
}

void QuorvelOrvManager::setNotifyDevelopmentDelegate4AllChildren(NotifyDevelopmentDelegate* delegate) {
    notifyDelegate_ = delegate;
    // Goes through embeddedScenes_ because subSceneManagers_ would miss all but the last of the
    // scenes that share a path.
    for (const engine::WeakPtr<QuorvelOrvManager>& embedded : embeddedScenes_) {
        if (embedded)
            embedded->setNotifyDevelopmentDelegate4AllChildren(delegate);
    }
}

// ---- Trees

OrvBehaviacTree* QuorvelOrvManager::createBehaviacTree(const std::string& file, const BoolMap& bools,
                                                       const TextMap& texts) {
    // An embedding scene may call a scene that is closed.
    if (!rootNode_)
        return nullptr;
    // The number keeps agents of the same file apart in the maps: the first two starts of "door"
    // are named "door::1" and "door::2". A start that fails uses up its number too.
    const std::string name = file + "::" + std::to_string(getTreeIndex());
    if (!OrvBehaviacTree::countStart()) {
        engine::log("Scripts call each other without end: %s does not run", name.c_str());
        return nullptr;
    }
    // For "walk", the path stays "walk" if walk.xml is a file, and otherwise becomes
    // "Quorvel_BT/walk".
    const bool isAsset = engine::FileUtils::getInstance()->isRegularFile(file + ".xml");
    const std::string path = isAsset ? file : treeFolder + file;
    const engine::RefPtr<OrvBehaviacTree> tree = engine::adopt(new OrvBehaviacTree(this, name));
    if (!tree->btload(path) || !tree->btsetcurrent(path))
        return nullptr;
    tree->setFunParameters(bools, texts);
    addBehaviacTree(tree.get(), name);
    // The raw pointer stays valid after the local reference ends because startedTrees_ now retains
    // the agent.
    return tree.get();
}

void QuorvelOrvManager::addBehaviacTree(OrvBehaviacTree* tree, const std::string& treeName) {
    startedTrees_.insert(treeName, tree);
    // The timer is the manager's own: the root node loses its timers when it is removed from its parent.
    if (!engine::mainScheduler().isScheduled(updateKey, this))
        engine::mainScheduler().schedule([this](float) { update(); }, this, updateInterval, false, updateKey);
}

void QuorvelOrvManager::releaseTrees() {
    runningTrees_.clear();
    startedTrees_.clear();
}

std::string QuorvelOrvManager::runBehaviacTree(const std::string& file, const BoolMap& bools,
                                               const TextMap& texts) {
    // The first run may close the scene and clear the maps. This reference keeps the agent alive
    // for getName(), and no member of the manager is used after the run.
    const engine::RefPtr<OrvBehaviacTree> tree = createBehaviacTree(file, bools, texts);
    if (!tree)
        return {};
    tree->runBehaviacTree();
    return tree->getName();
}

// The result points into triggers_, so it is valid only until the triggers are replaced.
const std::string* QuorvelOrvManager::findTrigger(const std::string& type, const std::string& name) const {
    const auto triggers = triggers_.find(type);
    if (triggers == triggers_.end())
        return nullptr;
    const auto found = triggers->second.find(name);
    return found == triggers->second.end() ? nullptr : &found->second;
}

void QuorvelOrvManager::runBehaviacWhitButtonClick(const std::string& buttonKey) {
    if (const std::string* const file = findTrigger("btn", buttonKey))
        runBehaviacTree(*file);
}

void QuorvelOrvManager::runBehaviacWhitMsg(const engine::ValueMap& message) {
    const auto key = message.find("messageKey");
    const auto value = message.find("messageValue");
    if (key == message.end() || value == message.end())
        return;
    if (const std::string* const file = findTrigger("msg", key->second.asString()))
        runBehaviacTree(*file, {}, {{messageParameter, value->second.asString()}});
}

std::string QuorvelOrvManager::runBehaviacWhitFunName(const std::string& function, const BoolMap& bools,
                                                      const TextMap& texts) {
    const std::string* const file = findTrigger("func", function);
    return file ? runBehaviacTree(*file, bools, texts) : std::string();
}

void QuorvelOrvManager::removeBehaviacTree(const std::string& treeName) {
    if (const engine::RefPtr<OrvBehaviacTree> tree = runningTrees_.at(treeName)) {
        // The entry goes before stop(), so a nested call for the same name finds nothing. A tree
        // that is still in startedTrees_ is not found here.
        runningTrees_.erase(treeName);
        tree->stop();
    }
}

void QuorvelOrvManager::updateTreeWithName(const std::string& treeName) {
    if (const engine::RefPtr<OrvBehaviacTree> tree = runningTrees_.at(treeName))
        tree->updateBySubTree();
}

void QuorvelOrvManager::stopAllBehaviacTree() {
    // Whoever is notified that a timeline stops may close the scene, which releases this manager.
    const engine::RefPtr<QuorvelOrvManager> self(this);
    // Each map is emptied before its trees are stopped, so stop() can change the members without
    // disturbing the loop. A tree started while the running ones are stopped lands in
    // startedTrees_ and is stopped in the second pass.
    for (engine::RefMap<OrvBehaviacTree>* const trees : {&runningTrees_, &startedTrees_}) {
        const engine::RefMap<OrvBehaviacTree> stopped = std::exchange(*trees, {});
        for (const auto& [name, tree] : stopped)
            tree->stop();
    }
    stopTimeLine();
    // The copy keeps the loop valid if a stopped timeline changes the list. Only the timelines of
    // embedded scenes are stopped here, not their trees.
    const std::vector<engine::WeakPtr<QuorvelOrvManager>> embeddedScenes = embeddedScenes_;
    for (const engine::WeakPtr<QuorvelOrvManager>& embedded : embeddedScenes) {
        if (const engine::RefPtr<QuorvelOrvManager> scene = embedded.get())
            scene->stopTimeLine();
    }
}

void QuorvelOrvManager::update() {
    // A step may stop trees, or close the scene and release this manager. The other trees then do nothing
    // more.
    const engine::RefPtr<QuorvelOrvManager> self(this);
    std::vector<engine::RefPtr<OrvBehaviacTree>> trees;
    for (const auto& [name, tree] : runningTrees_)
        trees.push_back(tree);
    for (const engine::RefPtr<OrvBehaviacTree>& tree : trees) {
        // Tested again for each tree, since the one before may have closed the scene or taken it
        // off the stage. While paused, the steps below still run.
        if (rootNode_ && rootNode_->isAwake())
            tree->update();
    }

    // Merging after the loop delays new trees: one started between updates 1 and 2 becomes a
    // running tree in update 2 and is executed again in update 3.
    for (const auto& [name, tree] : startedTrees_)
        runningTrees_.insert(name, tree.get());
    startedTrees_.clear();
    // This must follow the merge. A tree that ended in its very first run would otherwise not be
    // found by removeBehaviacTree(), and its agent would stay in runningTrees_ after its name was
    // used up.
    for (const std::string& name : std::exchange(endedTrees_, {}))
        removeBehaviacTree(name);
    // Stopping a tree above may have started another, so both maps must be empty.
    // addBehaviacTree() schedules the timer again when needed.
    if (runningTrees_.empty() && startedTrees_.empty())
        engine::mainScheduler().unschedule(updateKey, this);
}

// ---- Clicks and messages

void QuorvelOrvManager::onButtonClick(const std::string& buttonKey) {
    runBehaviacWhitButtonClick(buttonKey);
    // A tree may close a scene, which releases its manager.
    const std::vector<RootOrvManger> rootManagers = rootManagers_;
    // A click on "ok" in a scene embedded as "dialog" looks up "ok" here and then "dialog::ok" in
    // the embedding scene.
    for (const auto& [path, manager] : rootManagers) {
        if (manager)
            manager->onClickSubOrvButton(path, buttonKey);
    }
}

void QuorvelOrvManager::messageSend(const std::string& key, const std::string& value) {
    engine::ValueMap message{{"messageKey", engine::Value(key)}, {"messageValue", engine::Value(value)}};
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(messageEvent, &message);
}

// ---- Nodes

engine::Node* QuorvelOrvManager::findNode(const std::string& key) const {
    const auto found = nodesByKey_.find(key);
    // A key that was never registered and a node since destroyed both give null, so callers cannot
    // tell them apart.
    return found == nodesByKey_.end() ? nullptr : found->second.get();
}

void QuorvelOrvManager::reportMissingNode(const std::string& key, QuorvelErrorInfo& error) const {
    // getNodeByKey() also reports this when the node exists but has the wrong type.
    error = {QuorvelErrorInfo::target, "没找到【" + quorvelId_ + "】中的【" + key + "】节点"};
}

QuorvelOrvManager* QuorvelOrvManager::getQuorvelOrvManagerByPath(const std::string& path,
                                                                 QuorvelErrorInfo& error) const {
    QuorvelOrvManager* const manager = subSceneManagers_.at(path);
    // On success `error` keeps its earlier content, so callers must test the pointer and not
    // `error`.
    if (!manager)
        error = {QuorvelErrorInfo::target, "找不到这个路径[" + path + "]对应的orv文件"};
    return manager;
}

// ---- Services

void QuorvelOrvManager::playWiseSound(const std::string& bank, const std::string& event) const {
    orvprotocol::OrvAudio::getInstance()->playAudio(bank, event);
}

bool QuorvelOrvManager::rewardVideoIsLoad(const std::string& placement) const {
    return orvprotocol::OrvAd::getInstance()->hasVideo(placement);
}

}  // namespace lumora
