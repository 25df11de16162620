#pragma once

#include "engine/scene/Layer.h"

/// A layer that always covers the safe area, the part of the screen that is free of notches and rounded
/// corners, regardless of the position and size that are set on it. It reads the safe area once, in init().
class OrvSafeAreaLayer : public engine::Layer {
public:
    static OrvSafeAreaLayer* create();
    bool init() override;

    // These ignore their arguments and apply the safe area instead.

    void setContentSize(const engine::Size& size) override;
    using Layer::setPosition;
    void setPosition(float x, float y) override;

protected:
    void applySafeArea(const engine::Rect& area);

private:
    engine::Rect area_;
};
