#pragma once

#include "engine/render/RenderCommand.h"
#include "engine/scene/Layer.h"

namespace engine {

/// A layer filled with its colour.
class LayerColor : public Layer {
public:
    /// Creates a black, fully transparent layer the size of the window.
    static LayerColor* create();
    static LayerColor* create(Color4B color);
    static LayerColor* create(Color4B color, float width, float height);

    LayerColor();
    bool init() override;

    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    BlendFunc getBlendFunc() const { return blend_; }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~LayerColor() override;

    /// Returns the colour, before blending, at a corner of the layer. Corners range from (0, 0) to (1, 1).
    virtual Color4F colorAt(Vec2 corner) const;

private:
    Vertex makeCorner(float x, float y) const;

    BlendFunc blend_;
    Quad quad_;
    QuadCommand command_;
};

}  // namespace engine
