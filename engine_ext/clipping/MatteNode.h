#pragma once

#include <string>
#include <string_view>

#include "engine/math/Color.h"
#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

class MatteRenderNode;

/// Shows one picture, the background, through the shape of another, the mask. Each is what stands below a
/// MatteRenderNode; these two are the node's only children, the background the first.
class MatteNode : public engine::Node {
public:
    /// What of the mask lets the background through. Other values show nothing.
    enum class AlgorithmType : int32_t { Alpha, InvertedAlpha, Luminance, InvertedLuminance };

    /// With both children.
    static MatteNode* create();
    /// For scene files, which bring the children. Draws nothing before both are there.
    static MatteNode* createFromLumora();

    bool init() override;
    /// Gives it the size that it has at first, 100 x 100.
    void initContentSize();
    /// Adds an empty picture for each that is missing.
    void initMatteNodes();
    /// Sizes both pictures too.
    void setContentSize(const engine::Size& size) override;

    void setAlgorithmType(AlgorithmType type) { algorithmType_ = type; }
    AlgorithmType getAlgorithmType() const { return algorithmType_; }
    /// How the result goes onto the screen: by its alpha at first.
    void setBlendFunc(engine::BlendFunc blend) { blend_ = blend; }
    engine::BlendFunc getBlendFunc() const { return blend_; }

    /// Takes two MatteRenderNodes and refuses all else; the child gets this node's size either way.
    using Node::addChild;
    void addChild(engine::Node* child) override;
    void addChild(engine::Node* child, int localZOrder, int tag) override;
    void addChild(engine::Node* child, int localZOrder, std::string_view name) override;

    /// Put content into a picture; nothing while that is missing.
    void addBackgroundNode(engine::Node* node);
    void addMaskNode(engine::Node* node);
    /// Makes a child the "Background" or the "Mask"; other names change nothing.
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

    // Either may have left the children since.
    engine::RefPtr<MatteRenderNode> background_;
    engine::RefPtr<MatteRenderNode> mask_;
    engine::BlendFunc blend_ = engine::BlendFunc::nonPremultiplied;
    AlgorithmType algorithmType_ = AlgorithmType::Alpha;
    engine::Quad quad_;
    engine::QuadCommand command_;
};
