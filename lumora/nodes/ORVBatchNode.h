#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "lumora/nodes/ORVBatchNodeManager.h"

namespace engine {
class Node;
class ProgressTimer;
class Sprite;
}  // namespace engine

namespace lumora {

class ORVAnimationManager;

/// Points the nodes of one batched scene at the frames that their names stand for now. It belongs to the
/// scene's root node.
class ORVBatchNode : public engine::RefCounted, public ORVBatchNodeListener {
public:
    /// Sheet to the names of the frames that the scene uses of it; a single picture stands for itself.
    using SheetTable = std::unordered_map<std::string, std::vector<std::string>>;

    static ORVBatchNode* create();
    virtual bool init() { return true; }

    /// Registers for the scene file of the player. Only the first call counts. The root is not retained.
    void setRootNode(engine::Node* root, ORVAnimationManager* player);
    void setBatchPlistSpriteNames(const SheetTable& table) { sheetTable_ = table; }
    const SheetTable& getBatchPlistSpriteNames() const { return sheetTable_; }

    void onListener() override { mergeFinish(); }
    /// Renews the frames of all nodes and timelines of the scene.
    void mergeFinish();
    /// Renews the frames of the node and all below it, but for embedded scenes that do so themselves.
    void batchEnd(engine::Node* node);
    /// Renews the frame of one node; false for a node without a named frame.
    bool resetNode(engine::Node* node);
    bool resetSprite(engine::Sprite* sprite);

protected:
    ~ORVBatchNode() override;

private:
    bool resetSpriteKeepingBlend(engine::Sprite* sprite);

    engine::Node* root_ = nullptr;
    engine::RefPtr<ORVAnimationManager> player_;
    SheetTable sheetTable_;
    std::string sceneFile_;
};

}  // namespace lumora
