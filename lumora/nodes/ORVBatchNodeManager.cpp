/*
 * Passes the news of a finished merge to the listeners registered under a scene file's name. It
 * holds plain pointers, so a listener has to remove itself before it is destroyed, as ORVBatchNode
 * does in its destructor.
 */
#include "lumora/nodes/ORVBatchNodeManager.h"

namespace lumora {

ORVBatchNodeManager* ORVBatchNodeManager::getInstance() {
    static auto* const manager = new ORVBatchNodeManager();
    return manager;
}

void ORVBatchNodeManager::addListener(const std::string& sceneFile, ORVBatchNodeListener* listener) {
    listeners_[sceneFile].insert(listener);
}

void ORVBatchNodeManager::removeListener(const std::string& sceneFile, ORVBatchNodeListener* listener) {
    listeners_[sceneFile].erase(listener);
}

void ORVBatchNodeManager::removeListener(ORVBatchNodeListener* listener) {
    for (auto& [sceneFile, listeners] : listeners_)
        listeners.erase(listener);
}

void ORVBatchNodeManager::dispatchEvent(const std::string& sceneFile) {
    const auto found = listeners_.find(sceneFile);
    if (found == listeners_.end())
        return;
    // Iterate over a copy, because a listener may add or remove listeners.
    const std::unordered_set<ORVBatchNodeListener*> told = found->second;
    for (ORVBatchNodeListener* listener : told) {
        // An earlier listener in this loop may have removed or destroyed this one, and the copy
        // would still hold its pointer.
        if (listeners_[sceneFile].contains(listener))
            listener->onListener();
    }
}

}  // namespace lumora
