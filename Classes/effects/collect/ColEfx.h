#pragma once

#include "Classes/board/BoardGeometry.h"
#include "Classes/board/WinCandy.h"
#include "engine/scene/Node.h"

namespace engine {
class FiniteTimeAction;
}  // namespace engine

class GameCandy;
class TileObj;

/// A collect flight: it carries a picture of what has been collected to the goal's cell, and counts it down
/// there. It decides nothing about the game, but a win waits until all flights have landed.
///
/// This class flies the goal's own picture; subclasses override fly(). The flight itself is invisible. What
/// is seen is a carrier on one of the effect layers, whose actions end with createLanding(). Positions are
/// those of the effect layers, and times are in seconds.
class ColEfx : public engine::Node {
public:
    ColEfx() { ++_efxCount; }

    /// Returns the number of flights in the air.
    static int getEfxCount() { return _efxCount; }
    /// Forgets the flights in the air, so that one that never lands cannot hold up a win.
    static void resetEfxCount() { _efxCount = 0; }

    /// Marks a flight that no goal needs: the goal is met already, or the level does not have it.
    void setForceFly(bool forced) { forced_ = forced; }

    /// Starts the flight. It keeps no pointer to the piece or object, and removes itself when it lands. It
    /// may take the piece's skeleton away for good.
    void startFlyAnim(GameCandy* candy);
    void startFlyAnim(TileObj* object, WIN_CANDY kind, bool animate);
    /// Flies the goal's picture from any point of the effect layers. `cell` is the cell that it belongs to.
    void startFlyAnim(const Cell& cell, const engine::Vec2& start, WIN_CANDY kind, bool animate);

protected:
    /// How the time of a path grows with the distance.
    struct Pace {
        float seconds;
        /// Added for each row below the board's first.
        float secondsPerRow;
        /// The distance across the screen that adds one second.
        float pointsPerSecond = 2700;
    };

    /// How an arrival shows on the goal's cell.
    struct Arrival {
        bool collectSound = true;
        bool countsWhenForced = false;
    };

    static constexpr int plainZOrder = 3;

    ~ColEfx() override;

    /// Sets the flight's kind, cell and start.
    void setOrigin(const Cell& cell, WIN_CANDY kind);
    /// Builds and starts the journey of the piece's item. The origin is set by then.
    virtual void fly(const GameCandy& candy);

    // ---- Where to

    /// Returns the position of the goal's cell, or a random side of the screen if the level has no such goal.
    engine::Vec2 aimAtGoal() const;
    /// Works like aimAtGoal(), but also sends a forced flight to a side.
    engine::Vec2 aimAtOpenGoal() const;
    static engine::Vec2 fromWorld(const engine::Vec2& point);
    /// Returns the number of the board's rows above the flight's cell.
    float getDepth() const;
    float getSecondsTo(const engine::Vec2& target, const Pace& pace) const;

    // ---- What flies

    /// Returns a drawing order that keeps the items of each goal together.
    int getKindZOrder() const { return plainZOrder + kind_; }
    /// Adds an empty node at the start, whose children fade with it, and returns it.
    engine::Node* addCarrier(int zOrder) const;
    /// Returns a new sprite of the goal's picture, owned by the release pool.
    engine::Node* createPicture() const;

    // ---- The last actions of a carrier, owned by the release pool

    /// Counts one item off the goal's cell.
    engine::FiniteTimeAction* createArrival(const Arrival& arrival);
    /// Removes the carrier and the flight.
    engine::FiniteTimeAction* createEnd();
    /// Does both in the usual way, optionally after the carrier has shrunk to nothing.
    engine::FiniteTimeAction* createLanding();
    engine::FiniteTimeAction* createShrinkAndLanding();

    WIN_CANDY kind_ = WIN_CANDY_NONE;
    /// The own cell of the piece or object, and its centre.
    Cell cell_;
    engine::Vec2 start_;

private:
    void flyPicture(bool animate);
    void showArrival(bool collectSound);
    static engine::Vec2 aimAside();

    static inline int _efxCount = 0;

    /// It is -1 if the level has no such goal.
    int goalIndex_ = -1;
    bool forced_ = false;
};
