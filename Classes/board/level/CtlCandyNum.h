#pragma once

#include "Classes/board/level/LevelRecord.h"
#include "Classes/game/Singleton.h"

/// Keeps the level's limits for one kind of falling goal item: how many may be on the board at once, and that
/// no more are made than the goals ask for. In a level without limits for the item it does nothing.
class CtlCandyNum {
public:
    virtual ~CtlCandyNum() = default;

    /// Takes the limits and goals from CtlLevelData. It must be called before the level's pieces are created.
    void init();
    /// Works like init(), for another kind of goal and with other limits.
    virtual void initNum(WIN_CANDY goal, const s_candy_mes& limits);

    /// An item was put on the board.
    void createOneCandy();
    /// An item was cleared or collected.
    void collectCandy();
    /// Takes back createOneCandy(), for an item that leaves the board without having been played.
    void uncountCandy();
    /// A move was made.
    void addCandyStep();
    /// Raises the number of items still to be made until they and those on the board are `count`.
    void addMoreCandy(int count);

    /// Returns whether no further item may be dropped now.
    virtual bool isMaxCandyNum() const { return isBoardFull() || (limits_.hasLimits() && getPending() == 0); }
    /// Returns 1 if the level's minimum or interval asks for a new item, and -1 otherwise.
    int checkNeedCreateCandy() const;
    /// Returns the number of items on the board.
    int getCandyCurNum() const { return current_; }

protected:
    /// With WIN_CANDY_NONE no item is ever due.
    CtlCandyNum(ITEM_KIND item, WIN_CANDY goal) : item_(item), goal_(goal) {}

    bool isBoardFull() const { return limits_.hasLimits() && current_ >= limits_.maximum; }

private:
    /// Returns the number of items that are still to be made.
    int getPending() const;

    ITEM_KIND item_;
    WIN_CANDY goal_;
    s_candy_mes limits_;
    int wanted_ = 0;
    /// It can exceed `wanted_`, since the pieces that a level starts with are not limited.
    int made_ = 0;
    int current_ = 0;
    /// The moves since the last item was made.
    int steps_ = 0;
};

/// The counter of an item that counts for a goal.
template <ITEM_KIND item, WIN_CANDY goal>
class GoalItemCounter final : public CtlCandyNum, public Singleton<GoalItemCounter<item, goal>> {
public:
    GoalItemCounter() : CtlCandyNum(item, goal) {}
};

using CtlCandyNumGift = GoalItemCounter<ITEM_KIND_GIFT, WIN_CANDY_GIFT>;
using CtlCandyNumPiggy = GoalItemCounter<ITEM_KIND_PIGGY, WIN_CANDY_PIGGY>;
using CtlCandyNumDoughnut = GoalItemCounter<ITEM_KIND_DOUGHNUT, WIN_CANDY_DOUGHNUT>;
using CtlCandyNumEgg = GoalItemCounter<ITEM_KIND_EGG, WIN_CANDY_EGG>;
using CtlCandyNumCandyjar = GoalItemCounter<ITEM_KIND_CANDYJAR, WIN_CANDY_CANDYJAR>;
using CtlCandyNumUfo = GoalItemCounter<ITEM_KIND_UFO, WIN_CANDY_UFO>;
using CtlCandyNumCandyDiamond = GoalItemCounter<ITEM_KIND_DIAMOND, WIN_CANDY_DIAMOND>;

/// Soap keeps coming whatever the goals say. Only its number on the board is limited.
class CtlCandyNumSoap final : public CtlCandyNum, public Singleton<CtlCandyNumSoap> {
public:
    CtlCandyNumSoap() : CtlCandyNum(ITEM_KIND_SOAP, WIN_CANDY_NONE) {}

    void initNum(WIN_CANDY /*goal*/, const s_candy_mes& limits) override {
        CtlCandyNum::initNum(WIN_CANDY_NONE, limits);
    }
    bool isMaxCandyNum() const override { return isBoardFull(); }
};
