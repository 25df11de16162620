#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "lumora/nodes/ORVBatchNodeManager.h"

namespace engine {
class Node;
class Sprite;
}  // namespace engine

namespace lumora {

class ORVAnimationManager;

/// Refreshes the sprite frames of a batched scene after a texture merge, by looking them up again by name.
/// The scene's root node owns it.
class ORVBatchNode : public engine::RefCounted, public ORVBatchNodeListener {
public:
    /// A map from sprite sheet to the names of the frames that the scene uses. A standalone image maps to a
    /// list of just its own name.
    using SheetTable = std::unordered_map<std::string, std::vector<std::string>>;

    static ORVBatchNode* create();
    virtual bool init() { return true; }

    /// Sets the scene's root and starts listening for merges of the manager's scene file. Retains the manager
    /// but not the root. Calls after the first are ignored.
    void setRootNode(engine::Node* root, ORVAnimationManager* player);
    void setBatchPlistSpriteNames(const SheetTable& table) { sheetTable_ = table; }
    const SheetTable& getBatchPlistSpriteNames() const { return sheetTable_; }

    void onListener() override { mergeFinish(); }
    /// Refreshes the frames of all nodes and timelines of the scene.
    void mergeFinish();
    /// Refreshes the frames of the node and its descendants, skipping embedded scenes that have their own
    /// batch node.
    void batchEnd(engine::Node* node);
    /// Refreshes the frame of one node. Returns false if it is not a particle system and has no named frame.
    bool resetNode(engine::Node* node);
    bool resetSprite(engine::Sprite* sprite);

protected:
    ~ORVBatchNode() override;

private:
    engine::Node* root_ = nullptr;
    engine::RefPtr<ORVAnimationManager> player_;
    SheetTable sheetTable_;
    std::string sceneFile_;
};

}  // namespace lumora
