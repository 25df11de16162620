#include "lumora/nodes/ORVBatchNode.h"

#include "engine/particle/ParticleSystemQuad.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

namespace {

/// Looks up a particle system's texture again, keeping its blend function. Returns false if the node is not a
/// particle system of type `System`.
template <typename System>
bool resetParticles(engine::Node* node, const std::set<std::string>& sheets) {
    System* const system = dynamic_cast<System*>(node);
    if (!system)
        return false;
    const engine::BlendFunc blend = system->getBlendFunc();
    system->resetTextureByKeyInfo(sheets);
    system->setBlendFunc(blend);
    return true;
}

}  // namespace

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
    if (engine::Sprite* const sprite = dynamic_cast<engine::Sprite*>(node))
        return resetSpriteKeepingBlend(sprite);
    if (engine::ProgressTimer* const timer = dynamic_cast<engine::ProgressTimer*>(node)) {
        if (!timer->getSprite() || !resetSpriteKeepingBlend(timer->getSprite()))
            return false;
        timer->resetBySpriteFrame();
        return true;
    }
    const std::set<std::string>& sheets = player_->getReaderSheetFiles();
    return resetParticles<PyrelEngineParticleSystemQuad>(node, sheets) ||
           resetParticles<engine::ParticleSystemQuad>(node, sheets);
}

bool ORVBatchNode::resetSpriteKeepingBlend(engine::Sprite* sprite) {
    const engine::BlendFunc blend = sprite->getBlendFunc();
    if (!resetSprite(sprite))
        return false;
    sprite->setBlendFunc(blend);
    return true;
}

bool ORVBatchNode::resetSprite(engine::Sprite* sprite) {
    const engine::SpriteFrame* const current = sprite->getSpriteFrame();
    if (!current || current->getName().empty())
        return false;
    engine::SpriteFrame* const frame = engine::SpriteFrameCache::getInstance()->getSpriteFrameByName(
        current->getName(), player_->getReaderSheetFiles());
    if (frame)
        sprite->setSpriteFrame(frame);
    return true;
}

}  // namespace lumora
