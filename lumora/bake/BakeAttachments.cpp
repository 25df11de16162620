#include "lumora/bake/BakeAttachments.h"

#include <algorithm>

#include "engine/base/RefPtr.h"
#include "lumora/bake/OrvBakeNode.h"

void BakeAttachments::add(const std::string& slotName, OrvBakeNode* node, OrvBakeNode* host) {
    if (find(slotName))
        return;
    // It may come from another slot of the same host, where it would still be found.
    std::erase_if(nodes_, [node](const auto& entry) { return entry.second.get() == node; });
    node->setHost(host);
    nodes_[slotName] = node;
    ++changes_;
}

void BakeAttachments::remove(const std::string& slotName) {
    if (OrvBakeNode* const node = find(slotName))
        node->setHost(nullptr);
    changes_ += static_cast<int>(nodes_.erase(slotName));
}

void BakeAttachments::removeAll() {
    while (!nodes_.empty())
        remove(nodes_.begin()->first);
}

void BakeAttachments::update(float dt, bool byTimeline) {
    // A listener may even call this again, so compare with what was known before.
    const int knownChanges = knownChanges_;
    for (const auto& [slotName, attached] : nodes_) {
        if (const engine::RefPtr<OrvBakeNode> node = stillHere(attached))
            node->updateSelfFunc(dt, byTimeline);
        // The map may have changed under the iterator.
        if (changes_ != knownChanges)
            break;
    }
    knownChanges_ = changes_;
}

OrvBakeNode* BakeAttachments::find(const std::string& slotName) const {
    const auto found = nodes_.find(slotName);
    return found == nodes_.end() ? nullptr : stillHere(found->second);
}

bool BakeAttachments::contains(const OrvBakeNode* node) const {
    return std::any_of(nodes_.begin(), nodes_.end(), [this, node](const auto& entry) {
        const OrvBakeNode* const attached = stillHere(entry.second);
        return attached && (attached == node || attached->getAttachments().contains(node));
    });
}

OrvBakeNode* BakeAttachments::stillHere(const engine::WeakPtr<OrvBakeNode>& attached) const {
    OrvBakeNode* const node = attached.get();
    return node && node->isAttachedTo(*this) ? node : nullptr;
}
