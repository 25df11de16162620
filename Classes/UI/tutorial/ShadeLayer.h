#pragma once

#include <initializer_list>

#include "engine/scene/Layer.h"
#include "engine/sprite/RenderTexture.h"

/// Darkens the screen except for some rectangles.
class ShadeLayer : public engine::Layer {
public:
    /// Creates a layer that is clear until setHighlightRect() is called.
    static ShadeLayer* create() { return engine::create<ShadeLayer>(); }
    bool init() override;

    /// Shades everything but these rectangles, which are measured from the lower left corner of the screen.
    void setHighlightRect(std::initializer_list<engine::Rect> rects);

private:
    engine::RefPtr<engine::RenderTexture> mask_;
};
