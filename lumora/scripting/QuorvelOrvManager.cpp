#include "lumora/scripting/QuorvelOrvManager.h"

#include "engine/base/Log.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

QuorvelOrvManager::~QuorvelOrvManager() = default;

void QuorvelOrvManager::setORVAnimationManager(ORVAnimationManager* player) {
    player_ = player;
}

ORVAnimationManager* QuorvelOrvManager::getORVAnimationManager() const {
    return player_.get();
}

void QuorvelOrvManager::onAssignORVQuorvelOrvManagerQuorvelName(engine::RefCounted* /*target*/,
                                                                const std::string& /*scriptName*/,
                                                                const std::string& nodeKey,
                                                                engine::Node* node) {
    nodesByKey_[nodeKey] = node;
}

bool QuorvelOrvManager::onAssignORVQuorvelOrvManagerQuorvelPath(engine::RefCounted* /*target*/,
                                                                const std::string& path,
                                                                QuorvelOrvManager* manager) {
    subSceneManagers_.insert(path, manager);
    return true;
}

engine::Node* QuorvelOrvManager::getNodeByKey(const std::string& key) const {
    const auto found = nodesByKey_.find(key);
    return found == nodesByKey_.end() ? nullptr : found->second.get();
}

QuorvelOrvManager* QuorvelOrvManager::getQuorvelOrvManagerByPath(const std::string& path) const {
    return subSceneManagers_.at(path);
}

void QuorvelOrvManager::parseTreeMapAndStartUpdate() {
    static const bool told = (engine::log("Scene scripts are not there yet: none of them runs"), true);
    static_cast<void>(told);
}

}  // namespace lumora
