#pragma once

#include "Classes/effects/collect/ColEfx.h"

/// The flight of a bee: it loops out of its hive, and then makes for the goal.
class ColEfxToast : public ColEfx {
private:
    void fly(const GameCandy& candy) override;
    bool isInMiddle() const;
    engine::FiniteTimeAction* createPath(const engine::Vec2& target) const;
};
