#pragma once

#include "Classes/board/WinCandy.h"
#include "engine/scene/Node.h"

class GameCandy;
class TileObj;

/// A collect flight: it carries a picture of what has been collected to the goal's cell, and counts it down
/// there. It decides nothing about the game, but a win waits until all flights have landed.
class ColEfx : public engine::Node {
public:
    /// Returns the number of flights in the air.
    static int getEfxCount();
    /// Forgets the flights in the air, so that one that never lands cannot hold up a win.
    static void resetEfxCount();

    /// Sets what is left of the goal, this flight's item not counted.
    void setCurConditionNum(int remaining) { curConditionNum_ = remaining; }
    /// Marks a flight that no goal needs: the goal is met already, or the level does not have it.
    void setForceFly(bool forced) { forced_ = forced; }

    /// Starts the flight. It keeps no pointer to the piece or object, and removes itself when it lands.
    virtual void startFlyAnim(GameCandy* candy);
    void startFlyAnim(TileObj* object, WIN_CANDY kind, bool animate);

private:
    int curConditionNum_ = 0;
    bool forced_ = false;
};
