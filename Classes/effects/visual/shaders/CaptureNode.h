#pragma once

#include "Classes/effects/visual/shaders/EffectNode.h"
#include "engine/base/RefVector.h"
#include "engine/scene/Node.h"

namespace engine {
class Grabber;
class Texture;
}  // namespace engine

/// A node that shows its children through shader effects. While an effect is enabled, the children are drawn
/// into a texture, and that texture is drawn over the screen once through each enabled effect. At all other
/// times it is a plain node.
class CaptureNode : public engine::Node {
public:
    /// Creates a node that has no texture yet, and so shows no effects until initWithSize() is called.
    static CaptureNode* create();

    /// Creates a texture with one pixel for each pixel of the screen. Returns false if that is not possible.
    bool initWithSize();
    /// Retains `texture` and captures the screen into the whole of it. Returns false if the driver cannot
    /// draw into the texture.
    bool initWithSize(engine::Texture* texture);

    /// Adds this node to the parent of `target`, at z order 0, and makes `target` its child. The target keeps
    /// its position, z order, tag, timers and actions.
    void setTarget(engine::Node* target);

    /// Retains `effect` and updates it in every frame while it is enabled. Once no effect is enabled any
    /// more, all of them are released. Does nothing if `effect` is null.
    virtual void addChildEffect(EffectNode* effect);
    virtual void removeEffect(EffectNode* effect);

    void update(float dt) override;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags) override;

    /// Makes one unit the size of a pixel of the window, with the origin in its lower left corner, and resets
    /// the model-view matrix. The projection counts when the render queue is drawn, so it also applies to
    /// what this frame has queued before.
    static void set2DProjection();

protected:
    CaptureNode();
    ~CaptureNode() override;

    /// Queues the captured picture, drawn through `effect`.
    virtual void onChilrenEffectDraw(EffectNode* effect);
    /// Queues the captured picture as it is, for a frame whose effects were removed while it was captured.
    virtual void drawCapture();

private:
    bool hasEnabledEffect() const;
    void capture(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags);
    void drawPicture(engine::GLProgramState* programState);

    engine::RefVector<EffectNode> effects_;
    /// Null as long as the node has no texture.
    engine::RefPtr<engine::Grabber> grabber_;
};
