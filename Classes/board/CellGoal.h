#pragma once

#include <string>

#include "Classes/DarvCore/QCoreLayer.h"

/// One goal of a level: its picture and the count that is still needed, or a tick once it is met.
class CellGoal : public QCoreLayer {
public:
    static constexpr int slotCount = 4;

    /// Creates a cell without a screen, owned by the release pool. Returns null if the scene file cannot be
    /// read.
    static CellGoal* Layer();

    /// Shows the loaded level's goals in the members `prefix`1 to `prefix`4 of `screen`, hides the cells that
    /// are left over, and moves their parent `row` so that the others are centred. Call it once for each
    /// screen.
    static void showLevelGoals(const QCoreLayer& screen, const std::string& prefix, const char* row,
                               bool playEnable);

    void initLevelGoalInfo(const std::string& picture, int count, bool playEnable);

    /// These return nodes that the cell owns, or null if its scene lacks them.
    engine::Label* getLbGoal() const { return getLabel("lbGoal"); }
    engine::Sprite* getSpGoal() const { return getSprite("spGoal"); }

    /// Returns the count that the cell shows. It lags behind the goal while collected items are in flight.
    int getShownCount() const { return count_; }
    /// Shows another count, without any animation.
    void updateConditionNum(int count);
    /// Celebrates an item's arrival, which leaves `remaining` to collect. Below 1, the tick replaces the
    /// count.
    void showCollected(int remaining, bool collectSound = true);
    /// Adds `amount` to the count; a decrease is shown as showCollected() does. Does nothing once the count
    /// is 0.
    void raiseConditionNum(int amount);
    /// Makes the cell swell for a moment.
    void playCollectAnim();

private:
    void showTick();

    int count_ = 0;
    engine::WeakPtr<engine::Node> tick_;
};

class CellGoalLoader : public SceneClassLoader<CellGoal> {};
