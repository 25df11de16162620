#pragma once

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/effects/visual/shaders/EffectNode.h"

namespace engine {
class RenderTexture;
}

/// A layer that shows its children through a chain of shader effects: each effect works on the result of the
/// one before. Without effects it is a plain layer.
class LayerEffect : public QCoreLayer {
public:
    static LayerEffect* create();
    bool init() override;

    /// Retains `effect` until it exits or is removed, and updates it in every second frame while it is
    /// enabled. Does nothing if `effect` is null.
    virtual void addChildEffect(EffectNode* effect);
    virtual void removeEffect(EffectNode* effect);
    /// Adds a child that effects leave alone. While there are effects, it is drawn below the other children.
    /// It is recognised by its tag, which must not be changed.
    virtual void addChildWithoutEffect(engine::Node* child);

    /// Sets the opaque background of the picture that the effects work on. By default it is transparent.
    void setColor(engine::Color3B color) override;
    /// Also sets the area, from the lower left corner of the screen, that is shown while there are effects.
    void setContentSize(const engine::Size& size) override;

    void update(float dt) override;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags) override;

protected:
    LayerEffect();
    ~LayerEffect() override;

    /// Queues the picture so far, drawn through `effect`.
    virtual void onChilrenEffectDraw(EffectNode* effect);
    virtual void setDefaultProgram();

private:
    void applyEffects(engine::Renderer* renderer);

    engine::RefVector<EffectNode> effects_;
    /// The children and then each effect are drawn into `result_`. `source_` holds a copy of it for the next
    /// effect to read. Either is null if the layer's size does not allow a texture.
    engine::RefPtr<engine::RenderTexture> result_;
    engine::RefPtr<engine::RenderTexture> source_;
    engine::Color4F clearColor_{0, 0, 0, 0};
    uint32_t frames_ = 0;
};
