/*
 * Builds live engine nodes from a stored node tree, depth first: readNodeGraph() charges the
 * budget in remaining_, and createNode() makes one node and calls back for its children. The first
 * node created becomes the root of the animation manager, and of the script manager if that has
 * none, before its properties are read. A node that stands for an embedded scene is swapped for
 * that scene's root halfway through, so names, variables and children go to the replacement. The
 * loaded notification comes last, after all children are attached.
 */
#include "lumora/reader/ORVReader.h"

#include <typeinfo>

#include "engine/base/Log.h"
#include "engine_ext/texmerge/MergeRoot.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/nodes/ORVBatchNode.h"
#include "lumora/nodes/ORVFile.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

ORVReader::Limits ORVReader::getLimits() const {
    return {.nodes = 20000, .depth = 200};
}

engine::Node* ORVReader::readNodeGraph(const LumoraInfo::Node& message, engine::Node* parent) {
    // Both counters go down before the node is made, so a budget of 20000 admits exactly 20000
    // nodes and the next one throws. Depth is given back afterwards because it counts only the
    // open ancestors, while nodes stays spent.
    if (--remaining_->nodes < 0 || --remaining_->depth < 0)
        throw SceneLoadError("Scene file " + animationManager_->getORVFileName() + " has too many nodes");
    engine::Node* const node = createNode(message, parent);
    ++remaining_->depth;
    return node;
}

// Returns null if no loader is found or the loader makes nothing; the children in the message are
// then skipped too.
engine::Node* ORVReader::createNode(const LumoraInfo::Node& message, engine::Node* parent) {
    NodeLoader* const loader = findLoader(message);
    engine::Node* node = loader ? loader->loadNode(parent, this) : nullptr;
    if (!node)
        return nullptr;
    // Labels need it to choose their font, and have no parent yet.
    if (!images_.areaId.empty())
        node->setMergeID(images_.areaId);
    const std::string& scriptName = readCachedString(message.quorvelname());
    const std::string& nodeKey = readCachedString(message.nodekey());
    // Has to precede replacePlaceholder(), which recognizes an embedded root by comparing the
    // placeholder with the registered root.
    setRootNodeForOrtherManger(node);
    // The names collected in animatedProperties_ last only until the next node is read, so this
    // node's properties must be parsed before the loop over its children.
    readAnimatedProperties(node, message);
    loader->parseProperties(node, parent, this, message, scriptName, nodeKey);

    ORVFile* const placeholder = isOrdinary(*node) ? nullptr : dynamic_cast<ORVFile*>(node);
    // From here on `node` is the embedded scene's root, while `placeholder` still tells that a
    // swap took place.
    if (placeholder)
        node = replacePlaceholder(placeholder, message);
    if (cascadesOpacity())
        node->setCascadeOpacityEnabled(true);
    if (!scriptName.empty())
        assignQuorvelName(scriptName, nodeKey, node);
    assignORVMemberVariable(message.membervarassignmenttype(), memberNameOf(message),
                            readCachedString(message.classname()), node);
    assignCustomProperty(loader, node);
    node->reserveChildren(message.children().size());
    // A child comes back with its whole subtree built and is attached only then. A null child is
    // left out and its siblings are still read.
    for (const LumoraInfo::Node& childMessage : message.children()) {
        if (engine::Node* const child = readNodeGraph(childMessage, node)) {
            node->addChild(child);
            // From here on it belongs to its parent's area, and to another one if it moves to another screen.
            if (!child->isMergeRoot)
                child->mergeID.clear();
        }
    }
    // The embedded scene's own reader has announced its root.
    if (!placeholder)
        notifyNodeLoaded(node, loader);
    return node;
}

// Tries the cache, then the class name, then the base class name. The string number of the class
// name doubles as the index into loaders_.
NodeLoader* ORVReader::findLoader(const LumoraInfo::Node& message) {
    const size_t index = static_cast<size_t>(message.classname());
    if (index < loaders_.size() && loaders_[index])
        return loaders_[index].get();
    const std::string& className = readCachedString(message.classname());
    if (NodeLoader* const loader = library_->getNodeLoader(className.c_str())) {
        if (index < loaders_.size())
            loaders_[index] = loader;
        return loader;
    }
    // This result is not cached: the slot belongs to the class name alone, and another node of
    // that class may name a different base class.
    if (NodeLoader* const loader =
            library_->getNodeLoader(readCachedString(message.baseclassname()).c_str())) {
        return loader;
    }
    reportMissingLoader(message);
    return nullptr;
}

void ORVReader::reportMissingLoader(const LumoraInfo::Node& message) const {
    engine::log("文件【%s】节点名字【%s】quorvelName【%s】没有找到Node解析器【%s】",
                animationManager_->getORVFileName().c_str(), memberNameOf(message).c_str(),
                readCachedString(message.quorvelname()).c_str(),
                readCachedString(message.classname()).c_str());
}

// Returns a reference, so both branches must yield strings that outlive the call. Type 0 means
// that the node is not assigned to a variable.
const std::string& ORVReader::memberNameOf(const LumoraInfo::Node& message) const {
    return message.membervarassignmenttype() == 0 ? noString
                                                  : readCachedString(message.membervarassignmentname());
}

// Unlike a missing loader, which costs only one subtree, a missing embedded scene aborts the load
// with an exception.
engine::Node* ORVReader::replacePlaceholder(ORVFile* placeholder, const LumoraInfo::Node& message) {
    engine::Node* const root = placeholder->getORVFileNode();
    if (!root) {
        throw SceneLoadError("文件【" + animationManager_->getORVFileName() + "】节点名字【" +
                             memberNameOf(message) + "】quorvelName【" +
                             readCachedString(message.quorvelname()) + "】加载失败了");
    }
    // Only the values listed here pass from the placeholder to the root, along with its
    // animations; a new placeholder property has to be added to take effect this way.
    root->setPosition(placeholder->getPosition());
    root->setRotation(placeholder->getRotation());
    root->setScaleX(placeholder->getScaleX());
    root->setScaleY(placeholder->getScaleY());
    root->setTag(placeholder->getTag());
    root->setVisible(placeholder->isVisible());
    animationManager_->moveAnimationsFromNode(placeholder, root);

    // A file may consist of nothing but an embedded scene.
    if (animationManager_->getRootNode() == placeholder)
        takeOverRoot(placeholder, root);
    placeholder->setORVFileNode(nullptr);
    return root;
}

void ORVReader::takeOverRoot(engine::Node* placeholder, engine::Node* root) {
    // The root shows only one animation manager to others.
    if (const auto inner = animationManagers_->find(root); inner != animationManagers_->end())
        animationManager_->setInnerManager(inner->second.get());
    animationManager_->setRootNode(root);
    if (scriptManager_) {
        scriptManager_->setRootNode(root);
        // The erase succeeds only if the placeholder was registered as a scripted root. The entry
        // then moves to the new root and replaces one that the embedded scene may have left there.
        if (scriptManagers_->erase(placeholder) > 0)
            scriptManagers_->insert_or_assign(root, scriptManager_);
    }
}

// Does its work for the first node only, since later calls find the roots set. The two managers
// are tested separately, so a script manager that already has a root keeps it.
void ORVReader::setRootNodeForOrtherManger(engine::Node* node) {
    if (!animationManager_->getRootNode()) {
        node->isMergeRoot = true;
        if (batched_) {
            ORVBatchNode* const batchNode = ORVBatchNode::create();
            batchNode->setRootNode(node, animationManager_.get());
            node->setBatchNode(batchNode);
            batchNode->setBatchPlistSpriteNames(sheetTable_);
            animationManager_->setAreaId(images_.areaId);
            if (!images_.areaId.empty())
                mtp::followMerges(node);
        }
        animationManager_->setRootNode(node);
    }
    if (scriptManager_ && !scriptManager_->getRootNode()) {
        scriptManager_->setRootNode(node);
        if (scripted_) {
            scriptManagers_->emplace(node, scriptManager_);
            std::vector<RootOrvManger> managers = scriptManager_->getRootManagers();
            managers.push_back({"", scriptManager_.get()});
            scriptManager_->setRootManagers(std::move(managers));
        }
    }
}

// Compares the exact dynamic type, so a subclass does not match. createNode() calls this before
// any notification, so ordinaryType_ must point to a type from the start.
bool ORVReader::isOrdinary(const engine::Node& node) const {
    return typeid(node) == *ordinaryType_;
}

void ORVReader::notifyNodeLoaded(engine::Node* node, NodeLoader* loader) {
    NodeLoaderListener* listener = isOrdinary(*node) ? nullptr : dynamic_cast<NodeLoaderListener*>(node);
    if (!listener) {
        // Remembers one type that is no listener, which spares runs of equal nodes the dynamic
        // casts. For types A, A, B, A, where only B is a listener, the second and fourth nodes
        // skip the cast. Placeholders never get here from createNode(), so its own cast may rely
        // on this too.
        ordinaryType_ = &typeid(*node);
        listener = listener_;
    }
    if (listener)
        listener->onNodeLoaded(node, loader);
}

}  // namespace lumora
