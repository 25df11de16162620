#pragma once

#include "engine/scene/Node.h"

namespace engine {
class RenderTexture;
class Texture;
}  // namespace engine

/// The background or the mask of a MatteNode. Its children are drawn into a texture, not onto the screen.
class MatteRenderNode : public engine::Node {
public:
    static MatteRenderNode* create();

    bool init() override;

    /// Draws the children into a texture of the content size and returns it. The texture has one pixel per
    /// point, starts with the bottom row, and is owned by this node. Returns null if the size is empty or too
    /// large for the driver.
    engine::Texture* renderTexture();

    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags) override;

protected:
    ~MatteRenderNode() override;

private:
    engine::RefPtr<engine::RenderTexture> target_;
    // The content size that target_ was created for.
    engine::Size targetSize_;
};
