/*
 * Clips by queuing an ordered sequence of render commands: a step before the stencil, the
 * stencil's own drawing, a step after it, the children, and a closing step. The three steps are
 * callbacks into one shared StencilState, so their order matters. The stencil is not in the child
 * list, so this class forwards enter, exit and cleanup to it.
 */
#include "engine/sprite/ClippingNode.h"

#include "engine/render/Renderer.h"

namespace engine {

ClippingNode* ClippingNode::create(Node* stencil) {
    ClippingNode* node = engine::create<ClippingNode>();
    if (node)
        node->setStencil(stencil);
    return node;
}

ClippingNode::ClippingNode() {
    beforeStencil_.func = [this] { state_.onBeforeVisit(); };
    afterStencil_.func = [this] { state_.onAfterDrawStencil(); };
    afterChildren_.func = [this] { state_.onAfterVisit(); };
}

ClippingNode::~ClippingNode() = default;

void ClippingNode::setStencil(Node* stencil) {
    if (stencil_ == stencil)
        return;
    // The old stencil must exit while stencil_ still refers to it. The new one enters now only if
    // this node is running; otherwise onEnter() does that later.
    if (stencil_ && stencil_->isRunning())
        stencil_->onExit();
    stencil_ = stencil;
    if (stencil && isRunning())
        stencil->onEnter();
}

void ClippingNode::onEnter() {
    Node::onEnter();
    if (stencil_)
        stencil_->onEnter();
}

void ClippingNode::onExit() {
    // Mirrors onEnter(): the stencil enters after this node and leaves before it.
    if (stencil_)
        stencil_->onExit();
    Node::onExit();
}

void ClippingNode::cleanup() {
    if (stencil_)
        stencil_->cleanup();
    Node::cleanup();
}

void ClippingNode::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    if (!stencil_) {
        Node::visit(renderer, parentTransform, flags);
        return;
    }
    if (!visible_)
        return;
    const Mat4 transform = parentTransform * getNodeToParentTransform();

    // The stencil and the children each get a group, so that a global z order cannot move them
    // out of sequence.
    addStep(renderer, &beforeStencil_);
    openGroup(renderer, &stencilGroup_);
    stencil_->visit(renderer, transform, flags);
    renderer->popGroup();
    addStep(renderer, &afterStencil_);
    openGroup(renderer, &childrenGroup_);
    visitChildren(renderer, transform, flags, true);
    visitChildren(renderer, transform, flags, false);
    renderer->popGroup();
    addStep(renderer, &afterChildren_);
}

void ClippingNode::addStep(Renderer* renderer, CustomCommand* step) {
    // The steps and both groups use the same global z order, so none of them sorts ahead of
    // another.
    step->init(getGlobalZOrder());
    renderer->addCommand(step);
}

void ClippingNode::openGroup(Renderer* renderer, GroupCommand* group) {
    // The group itself goes into the current queue before it is pushed; commands added after that
    // land inside it until popGroup().
    group->init(getGlobalZOrder());
    renderer->addCommand(group);
    renderer->pushGroup(group);
}

}  // namespace engine
