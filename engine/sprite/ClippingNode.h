#pragma once

#include "engine/render/RenderCommand.h"
#include "engine/render/StencilState.h"
#include "engine/scene/Node.h"

namespace engine {

/// Clips its children to the area that another node, the stencil, draws, including its transparent pixels.
/// The stencil is not displayed; it is positioned in this node's space but is not a child. Without a stencil
/// the children are not clipped.
class ClippingNode : public Node {
public:
    static ClippingNode* create(Node* stencil = nullptr);

    ClippingNode();

    void setStencil(Node* stencil);
    /// Sets whether the children are shown outside the stencil instead of inside it.
    void setInverted(bool inverted) { state_.setInverted(inverted); }
    bool isInverted() const { return state_.isInverted(); }

    void onEnter() override;
    void onExit() override;
    void cleanup() override;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) override;

protected:
    ~ClippingNode() override;

private:
    void addStep(Renderer* renderer, CustomCommand* step);
    void openGroup(Renderer* renderer, GroupCommand* group);

    RefPtr<Node> stencil_;
    StencilState state_;
    GroupCommand stencilGroup_;
    GroupCommand childrenGroup_;
    CustomCommand beforeStencil_;
    CustomCommand afterStencil_;
    CustomCommand afterChildren_;
};

}  // namespace engine
