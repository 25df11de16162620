#pragma once

#include "engine/render/RenderCommand.h"
#include "engine/render/StencilState.h"
#include "engine/scene/Node.h"

namespace engine {

/// Shows its children only where another node, the stencil, draws something, be it transparent. The stencil
/// itself is not seen; it stands in this node's space without being a child. Without one the children show
/// whole.
class ClippingNode : public Node {
public:
    static ClippingNode* create(Node* stencil = nullptr);

    ClippingNode();

    void setStencil(Node* stencil);
    /// Shows the children outside the stencil instead.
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
