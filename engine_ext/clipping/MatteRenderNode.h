#pragma once

#include "engine/scene/Node.h"

namespace engine {
class RenderTexture;
class Texture;
}  // namespace engine

/// Holds one of the two pictures of a MatteNode. Its children are not seen themselves.
class MatteRenderNode : public engine::Node {
public:
    static MatteRenderNode* create();

    bool init() override;

    /// Draws the children into a texture of the content size, a pixel a point, its first row the lowest. Null
    /// without an area, or when it is too large for the driver. The texture belongs to this node.
    engine::Texture* renderTexture();

    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags) override;

protected:
    ~MatteRenderNode() override;

private:
    engine::RefPtr<engine::RenderTexture> target_;
    // What the target was made for.
    engine::Size targetSize_;
};
