#pragma once

#include <vector>

#include "Classes/board/level/LevelRecord.h"
#include "Classes/game/Singleton.h"

/// Decides when an animal enters the board, and of which kind. An animal in a cage counts as on the board.
class CtlCandyFilbert : public Singleton<CtlCandyFilbert> {
public:
    /// Takes the animals that the goals ask for, and their limits, from CtlLevelData.
    void init();
    void exit() {}

    /// Returns the kind of animal that should enter now, or -1 for none.
    int checkNeedCreateFilbert();
    /// Returns whether no further animal may enter.
    bool isMaxFilbertNum() const { return onBoard_ >= limits_.maximum || pending_.empty(); }
    /// Counts a move towards the interval between two animals.
    void addFilbertStep() { steps_++; }

    /// Takes an animal of that kind off those that are still to come. Returns false if none was.
    bool createFilbert(int kind);
    /// Takes back a createFilbert() that returned true.
    void uncountFilbert(int kind);
    void collectFilbert();

private:
    s_candy_mes limits_;
    int onBoard_ = 0;
    /// The kind of each animal that is still to come.
    std::vector<int> pending_;
    int steps_ = 0;
};
