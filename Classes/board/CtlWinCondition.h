#pragma once

#include <array>
#include <vector>

#include "Classes/board/WinCandy.h"
#include "Classes/game/Singleton.h"
#include "engine/base/Trackable.h"
#include "engine/math/Geometry.h"

class GameCandy;
class TileObj;

/// These events raise the goals of eating flowers and of paper by one.
constexpr char EVENT_ICEEATE_EATCANDY[] = "EVENT_ICEEATE_EATCANDY";
constexpr char EVENT_SOAP_MAKEBUBBLE[] = "EVENT_SOAP_MAKEBUBBLE";

/// Counts pieces and tile objects off the level's goals, and runs the end of a level that is won. A goal
/// counts at once here; its cell on the level screen follows when the collect flight lands.
///
/// A goal's index is its place in CtlLevelData::getWinCondition().
class CtlWinCondition : public Singleton<CtlWinCondition>, public engine::Trackable {
public:
    static constexpr int maxGoals = 4;

    CtlWinCondition();

    /// Takes the goals from CtlLevelData. The board is built before this is called, while no goal has a
    /// count.
    void init();
    void exit();

    // ---- Goals

    /// Returns whether pieces of this kind fly off the board even when no goal needs them.
    static bool needForceFly(WIN_CANDY kind);

    /// Returns the index of the goal of this kind, or -1 if the level has none.
    int getConditionIndex(WIN_CANDY kind) const;
    /// Returns what is left of each goal, by index.
    const std::vector<int>& getConditionNumArray() const { return remaining_; }
    /// Returns what is left of the goal of this kind, or 0 if the level has none.
    int getRemaining(WIN_CANDY kind) const;
    bool areAllGoalsMet() const;
    /// Returns the number of collect flights in the air for each goal, by index. The flights keep it.
    std::array<int, maxGoals>& getAnimTimeArray() { return flightsInAir_; }
    /// Returns the world position of the goal's cell. Requires the index of a goal.
    engine::Vec2 getGoalPosition(int index) const;

    // ---- Counting. These return whether a goal needed the piece or object.

    /// Counts what the piece is worth now. With `fly`, a collect flight takes it to the goal's cell;
    /// otherwise the cell changes at once.
    bool checkCandyCondition(GameCandy* candy, bool fly);
    bool checkTileCondition(TileObj* object, WIN_CANDY kind);
    /// Adds to the goal of this kind, if the level has one, and shows the new count.
    void updateGoalNum(WIN_CANDY kind, int amount);
    /// These change only the count that a goal's cell shows, and only while the goal is open.
    void raiseGoalNum(int index, int amount);
    void raiseGoalNumByCandy(const GameCandy* candy, int amount);

    // ---- Winning

    /// Wins the level if all goals are met. From then on the player can neither go on nor give up.
    void checkAllConditionDone();
    bool isGameWin() const { return won_; }
    /// Returns whether the last tile object of a goal was counted while soap was left that may lay paper.
    /// That did not win the level.
    bool isHeldUpBySoap() const { return heldUpBySoap_; }
    /// Starts the win sequence if the level is won and no LossHold exists, and returns whether it has
    /// started. The sequence stores the win, waits for the collect flights, turns the moves that are left
    /// into score, and opens the win dialog.
    bool checkPopGameWinLy();
    bool isPopGameWinLy() const { return winStarted_; }

private:
    void startFlight(GameCandy* candy, bool forced);
    void playBonusTime();
    void addBonusScore();
    void addMoveScore();
    void showGameWinLayer();

    std::vector<int> remaining_;
    std::array<int, maxGoals> flightsInAir_{};
    bool heldUpBySoap_ = false;
    bool won_ = false;
    bool winStarted_ = false;
};
