/*
 * Keeps a list of the animals still to come and a count of those on the board.
 * checkNeedCreateFilbert() only proposes a kind; createFilbert() takes it off the list and counts
 * it.
 */
#include "Classes/pieces/controllers/CtlCandyFilbert.h"

#include <algorithm>

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/TypeLists.h"

void CtlCandyFilbert::init() {
    *this = {};
    limits_ = CtlLevelData::getInstance()->getFilbertMes();
    for (const LevelGoal& goal : CtlLevelData::getInstance()->getWinCondition()) {
        // Entry 0 is WIN_CANDY_NONE, so kinds start at 1.
        for (int kind = 1; kind < std::ssize(WIN_CANDY_DROP); kind++) {
            if (goal.kind == WIN_CANDY_DROP[kind])
                pending_.insert(pending_.end(), goal.count, kind);
        }
    }
}

int CtlCandyFilbert::checkNeedCreateFilbert() {
    // Below the minimum an animal enters without waiting. Otherwise there must be room under the
    // maximum and more steps than the interval: with 3, the fourth step makes one due.
    const bool due = onBoard_ < limits_.maximum && limits_.interval > 0 && steps_ > limits_.interval;
    if (pending_.empty() || (onBoard_ >= limits_.minimum && !due))
        return -1;
    steps_ = 0;
    return OrvUtil::pick(pending_);
}

bool CtlCandyFilbert::createFilbert(int kind) {
    const auto found = std::find(pending_.begin(), pending_.end(), kind);
    if (found == pending_.end())
        return false;
    pending_.erase(found);
    onBoard_++;
    return true;
}

void CtlCandyFilbert::uncountFilbert(int kind) {
    pending_.push_back(kind);
    collectFilbert();
}

void CtlCandyFilbert::collectFilbert() {
    onBoard_ = std::max(onBoard_ - 1, 0);
}
