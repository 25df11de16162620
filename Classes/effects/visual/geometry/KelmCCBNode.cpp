/*
 * Plays named timelines through a retained player, which can come from a scene reader's map of
 * nodes to players, and schedules the callback by the timeline's duration.
 */
#include "Classes/effects/visual/geometry/KelmCCBNode.h"

#include "Classes/game/DelayedStep.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVAnimationManager.h"

// The header only forward-declares the player's class, so these are defined here, where the type
// that the RefPtr member releases is complete.
KelmCCBNode::KelmCCBNode() = default;
KelmCCBNode::~KelmCCBNode() = default;

void KelmCCBNode::setAnimationManager(lumora::ORVAnimationManager* player) {
    player_ = player;
}

void KelmCCBNode::setChildAnimationManager(const lumora::ORVReader* reader, KelmCCBNode* node) {
    const auto players = reader->getAnimationManagers();
    if (players && players->contains(node))
        node->setAnimationManager(players->at(node).get());
}

void KelmCCBNode::playAnimation(const std::string& name) {
    playAnimationWithNameAndCallback(name, nullptr);
}

void KelmCCBNode::playAnimationWithNameAndCallback(const std::string& name,
                                                   const std::function<void()>& callback) {
    // Starting a timeline ends the current one, and whoever is notified of that may release this node.
    const engine::RefPtr<KelmCCBNode> alive(this);
    // The same notification may also replace player_, so a second reference keeps this player
    // alive for the duration query below.
    const engine::RefPtr<lumora::ORVAnimationManager> player = player_;
    if (!player)
        return;
    player->runAnimationsForSequenceNamed(name.c_str());
    if (callback)
        runAfter(this, player->getSequenceDuration(name.c_str()), name, callback);
}
