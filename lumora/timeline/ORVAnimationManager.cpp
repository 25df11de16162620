/*
 * Stores what the manager plays: the sequences, and each node's tracks, base values and objects in
 * maps keyed by the node's address. The track records also hold a weak reference to their node, so
 * those of destroyed nodes are passed over. Lookups answer an unknown node, name or id with null,
 * an empty map or a fallback value.
 */
#include "lumora/timeline/ORVAnimationManager.h"

#include <algorithm>

#include "engine/texture/SpriteFrame.h"

namespace lumora {
namespace {

/// Moves the records of `from` to `to`, replacing any that `to` already has.
template <typename Records>
void moveRecords(Records& records, engine::Node* from, engine::Node* to) {
    // If `from` has no records, extract() returns an empty handle and those of `to` stay as they
    // are.
    if (auto moved = records.extract(from))
        records.insert_or_assign(to, std::move(moved.mapped()));
}

}  // namespace

ORVAnimationManager::~ORVAnimationManager() {
    // The tracks run to their end, since their nodes may live on in another scene.
    stopActions(rootActions_);
    // listener_ is a plain pointer, so a listener destroyed earlier must have gone through
    // removeListener() by now.
    if (listener_)
        listener_->animManagerReleased();
}

ORVAnimationManager* ORVAnimationManager::fromNode(engine::Node* node) {
    // A user object of another type also gives null.
    return node ? dynamic_cast<ORVAnimationManager*>(node->getUserObject()) : nullptr;
}

void ORVAnimationManager::addNode(engine::Node* node, const NodeTracks& tracks) {
    // Replaces all tracks recorded for this address, including those of a destroyed node that had
    // the same one.
    nodeSequences_[node] = {node, tracks};
}

const ORVAnimationManager::NodeTracks& ORVAnimationManager::getTracks(engine::Node* node) const {
    static const NodeTracks none;
    const auto found = nodeSequences_.find(node);
    // The weak reference also keeps a new node from inheriting the tracks of a destroyed one that
    // had the same address.
    return found != nodeSequences_.end() && found->second.node.get() ? found->second.tracks : none;
}

engine::RefVector<engine::Node> ORVAnimationManager::getAnimatedNodes() const {
    engine::RefVector<engine::Node> nodes;
    // The map is unordered, so the order of the returned nodes is unspecified.
    for (const auto& [address, animated] : nodeSequences_) {
        if (engine::Node* const node = animated.node.get())
            nodes.pushBack(node);
    }
    return nodes;
}

void ORVAnimationManager::setBaseValue(const engine::Value& value, engine::Node* node,
                                       const std::string& name) {
    baseValues_[node][name] = value;
}

const engine::Value& ORVAnimationManager::getBaseValue(engine::Node* node, const std::string& name) {
    // The reference stays valid while further values are recorded, since neither map moves its
    // elements.
    return baseValues_[node][name];
}

void ORVAnimationManager::setObject(engine::RefCounted* object, engine::Node* node, const std::string& name) {
    objects_[node][name] = object;
}

engine::RefCounted* ORVAnimationManager::getObject(engine::Node* node, const std::string& name) const {
    const auto ofNode = objects_.find(node);
    if (ofNode == objects_.end())
        return nullptr;
    const auto found = ofNode->second.find(name);
    return found == ofNode->second.end() ? nullptr : found->second.get();
}

void ORVAnimationManager::addSpriteFrameForNode(engine::Node* node, const std::string& property,
                                                const std::string& frameName, const std::string& sheetFile) {
    spriteFrameSources_[node][property] = {frameName, sheetFile};
}

void ORVAnimationManager::moveAnimationsFromNode(engine::Node* from, engine::Node* to) {
    moveRecords(baseValues_, from, to);
    moveRecords(objects_, from, to);
    moveRecords(spriteFrameSources_, from, to);
    // Tracks go through addNode() and not moveRecords(), because the record holds a weak reference
    // to its node. If that still pointed to `from`, the tracks would be lost to `to` once `from`
    // is destroyed.
    if (auto moved = nodeSequences_.extract(from))
        addNode(to, moved.mapped().tracks);
}

engine::Size ORVAnimationManager::getContainerSize(engine::Node* node) const {
    return node ? node->getContentSize() : rootContainerSize_;
}

void ORVAnimationManager::setDelegate(ORVAnimationManagerDelegate* delegate) {
    delegate_ = delegate;
    // Null for a delegate that is not a RefCounted, which the caller must then keep alive.
    // Assigning also releases the previous delegate.
    delegateHolder_ = dynamic_cast<engine::RefCounted*>(delegate);
}

ORVSequence* ORVAnimationManager::findSequence(const char* name) const {
    // Comparing a std::string with a null pointer is undefined, so null is handled first. If names
    // repeat, the first sequence wins.
    if (!name)
        return nullptr;
    const auto found = std::find_if(sequences_.begin(), sequences_.end(),
                                    [&](const ORVSequence* sequence) { return sequence->getName() == name; });
    return found == sequences_.end() ? nullptr : *found;
}

int ORVAnimationManager::getSequenceId(const char* name) const {
    const ORVSequence* const sequence = findSequence(name);
    return sequence ? sequence->getSequenceId() : -1;
}

ORVSequence* ORVAnimationManager::getSequence(int id) const {
    const auto found = std::find_if(sequences_.begin(), sequences_.end(), [&](const ORVSequence* sequence) {
        return sequence->getSequenceId() == id;
    });
    return found == sequences_.end() ? nullptr : *found;
}

float ORVAnimationManager::getSequenceDuration(const char* name) const {
    const ORVSequence* const sequence = findSequence(name);
    // A result of 0 can also mean a sequence of no length; getSequenceId() tells the two apart.
    return sequence ? sequence->getDuration() : 0;
}

}  // namespace lumora
