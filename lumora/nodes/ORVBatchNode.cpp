/*
 * Looks up a scene's sprite frames again after its images have moved to merged textures.
 * setRootNode() must come first: it registers the listener and supplies the root and the player
 * that the refresh uses. mergeFinish() then handles the node tree before the frames held by the
 * timelines.
 */
#include "lumora/nodes/ORVBatchNode.h"

#include "engine/scene/Node.h"
#include "engine_ext/texmerge/FrameRefresh.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

ORVBatchNode* ORVBatchNode::create() {
    return engine::create<ORVBatchNode>();
}

ORVBatchNode::~ORVBatchNode() {
    ORVBatchNodeManager::getInstance()->removeListener(sceneFile_, this);
}

void ORVBatchNode::setRootNode(engine::Node* root, ORVAnimationManager* player) {
    if (root_)
        return;
    root_ = root;
    player_ = player;
    // Kept as a copy, so that the destructor unregisters under the same key.
    sceneFile_ = player->getORVFileName();
    ORVBatchNodeManager::getInstance()->addListener(sceneFile_, this);
}

void ORVBatchNode::mergeFinish() {
    batchEnd(root_);
    player_->resetSpriteFrameOfAllChildrenAnimtion();
}

void ORVBatchNode::batchEnd(engine::Node* node) {
    resetNode(node);
    for (engine::Node* child : node->getChildren()) {
        if (!child->getBatchNode())
            batchEnd(child);
    }
}

bool ORVBatchNode::resetNode(engine::Node* node) {
    return mtp::refreshNode(node, {player_->getReaderSheetFiles()}, mtp::refreshNamedFrame);
}

bool ORVBatchNode::resetSprite(engine::Sprite* sprite) {
    return mtp::refreshNamedFrame(sprite, {player_->getReaderSheetFiles()});
}

}  // namespace lumora
