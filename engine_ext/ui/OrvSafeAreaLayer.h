#pragma once

#include "engine/scene/Layer.h"

/// A layer that covers exactly the part of the screen without notches and rounded corners, whatever place and
/// size it is given. It reads the safe area once.
class OrvSafeAreaLayer : public engine::Layer {
public:
    static OrvSafeAreaLayer* create();
    bool init() override;

    // These put the layer back to the safe area.

    void setContentSize(const engine::Size& size) override;
    using Layer::setPosition;
    void setPosition(float x, float y) override;

protected:
    void applySafeArea(const engine::Rect& area);

private:
    engine::Rect area_;
};
