/*
 * Looks up inherited merge ids through parent links.
 */
#include "engine/scene/OrvBatchProtocol.h"

#include "engine/scene/Node.h"

namespace engine {

const std::string& OrvBatchProtocol::getMergeID(const Node* node) {
    while (node->mergeID.empty() && node->getParent())
        node = node->getParent();
    // The reference lives only as long as the node that owns the string.
    return node->mergeID;
}

}  // namespace engine
