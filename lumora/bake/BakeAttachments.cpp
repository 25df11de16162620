#include "lumora/bake/BakeAttachments.h"

#include <algorithm>
#include <utility>

#include "engine/base/RefPtr.h"
#include "lumora/bake/OrvBakeNode.h"

void BakeAttachments::add(const std::string& slotName, OrvBakeNode* node, OrvBakeNode* host) {
    if (find(slotName))
        return;
    node->setHost(host);
    nodes_[slotName] = node;
    changed_ = true;
}

void BakeAttachments::remove(const std::string& slotName) {
    if (OrvBakeNode* const node = find(slotName))
        node->setHost(nullptr);
    changed_ |= nodes_.erase(slotName) > 0;
}

void BakeAttachments::removeAll() {
    while (!nodes_.empty())
        remove(nodes_.begin()->first);
}

void BakeAttachments::update(float dt, bool byTimeline) {
    for (const auto& [slotName, attached] : nodes_) {
        if (const engine::RefPtr<OrvBakeNode> node = attached.get())
            node->updateSelfFunc(dt, byTimeline);
        // The map may have changed under the iterator.
        if (std::exchange(changed_, false))
            return;
    }
}

OrvBakeNode* BakeAttachments::find(const std::string& slotName) const {
    const auto found = nodes_.find(slotName);
    return found == nodes_.end() ? nullptr : found->second.get();
}

bool BakeAttachments::contains(const OrvBakeNode* node) const {
    return std::any_of(nodes_.begin(), nodes_.end(), [node](const auto& entry) {
        const OrvBakeNode* const attached = entry.second.get();
        return attached && (attached == node || attached->getAttachments().contains(node));
    });
}
