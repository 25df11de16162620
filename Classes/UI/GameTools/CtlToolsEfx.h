#pragma once

#include "Classes/game/PieceTables.h"
#include "Classes/game/Singleton.h"
#include "engine/math/Geometry.h"

// TODO: not written yet.
class CtlToolsEfx : public Singleton<CtlToolsEfx> {
public:
    // The points are in the coordinates of the board's layers.
    void onBoostGestureBegin(const engine::Vec2&) {}
    void onBoostGestureMove(const engine::Vec2&) {}
    void onBoostGestureLeave(const engine::Vec2&) {}
    void cancelToolUsing() {}
    void setGameOutToolData(const s_boost_cfg&) {}
};
