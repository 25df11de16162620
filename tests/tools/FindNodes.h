#pragma once

#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "lumora/timeline/ORVAnimationManager.h"

// These look into a scene as a player does, without knowing how its nodes are arranged.

/// Returns all nodes of a class in and below `node`.
template <typename T>
std::vector<T*> findNodes(engine::Node* node) {
    std::vector<T*> found;
    if (auto* const match = dynamic_cast<T*>(node))
        found.push_back(match);
    for (engine::Node* const child : node->getChildren()) {
        const std::vector<T*> below = findNodes<T>(child);
        found.insert(found.end(), below.begin(), below.end());
    }
    return found;
}

/// Returns the node of a class in or below `node`, or null unless there is exactly one.
template <typename T>
T* findNode(engine::Node* node) {
    const std::vector<T*> found = findNodes<T>(node);
    return found.size() == 1 ? found.front() : nullptr;
}

/// Returns the name of the timeline that the layer is playing, or else of the one it played last.
inline std::string timelineOf(engine::Node* layer) {
    const auto* const timelines = lumora::ORVAnimationManager::fromNode(layer);
    const char* const running = timelines->getRunningSequenceName();
    return running && *running ? running : timelines->getLastCompletedSequenceName();
}
