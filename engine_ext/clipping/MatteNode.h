#pragma once

#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

class MatteRenderNode;

/// Draws one image, the background, masked by another, the mask. Each image is rendered from the
/// children of a MatteRenderNode. Those two nodes are this node's only children, and the first one
/// added is the background.
class MatteNode : public engine::Node {
public:
    /// Selects the property of the mask that lets the background show through. Any other value draws nothing.
    enum class AlgorithmType : int32_t { Alpha, InvertedAlpha, Luminance, InvertedLuminance };

    /// Creates a node that already has its background and mask children.
    static MatteNode* create();
    /// Creates a node without children, for scene files, which add their own. It draws nothing
    /// until it has both.
    static MatteNode* createFromLumora();

    bool init() override;
    /// Sets the default content size, 100 x 100.
    void initContentSize();
    /// Adds an empty MatteRenderNode for each of the two children that is missing.
    void initMatteNodes();
    /// Resizes this node and both children.
    void setContentSize(const engine::Size& size) override;

    void setAlgorithmType(AlgorithmType type) { algorithmType_ = type; }
    AlgorithmType getAlgorithmType() const { return algorithmType_; }
    /// Sets how the result is blended onto the screen. The default is ordinary alpha blending.
    void setBlendFunc(engine::BlendFunc blend) { blend_ = blend; }
    engine::BlendFunc getBlendFunc() const { return blend_; }

    /// Accepts up to two MatteRenderNodes and ignores any other child. The child is resized to this node's
    /// size even if it is not added.
    using Node::addChild;
    void addChild(engine::Node* child) override;
    void addChild(engine::Node* child, int localZOrder, int tag) override;
    void addChild(engine::Node* child, int localZOrder, std::string_view name) override;

    /// These add `node` to the background or to the mask. They do nothing if that child is missing.
    void addBackgroundNode(engine::Node* node);
    void addMaskNode(engine::Node* node);
    /// Uses `renderNode` as the background if `name` is "Background", or as the mask if it is "Mask". Does
    /// nothing for other names.
    void updateSubNode(MatteRenderNode* renderNode, std::string_view name);

    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;

protected:
    ~MatteNode() override;

private:
    void fit(engine::Node* child) const;
    bool accepts(const engine::Node* child) const;
    void giveRole(engine::Node* child);
    bool isShown(const engine::RefPtr<MatteRenderNode>& picture) const;
    void setupVertices();

    // Either node may have been removed from the children since it was stored here.
    engine::RefPtr<MatteRenderNode> background_;
    engine::RefPtr<MatteRenderNode> mask_;
    engine::BlendFunc blend_ = engine::BlendFunc::nonPremultiplied;
    AlgorithmType algorithmType_ = AlgorithmType::Alpha;
    engine::Quad quad_;
    engine::QuadCommand command_;
};
