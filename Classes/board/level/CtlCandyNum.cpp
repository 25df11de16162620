/*
 * Tracks how many items of one kind were made and how many are on the board, and derives from the
 * level's goals and limits whether another is due. Collecting an item lowers only the number on
 * the board, so it does not allow an extra one.
 */
#include "Classes/board/level/CtlCandyNum.h"

#include <algorithm>

#include "Classes/board/level/CtlLevelData.h"

void CtlCandyNum::init() {
    initNum(goal_, CtlLevelData::getInstance()->getCandyMes(item_));
}

void CtlCandyNum::initNum(WIN_CANDY goal, const s_candy_mes& limits) {
    limits_ = limits;
    wanted_ = made_ = current_ = steps_ = 0;
    for (const LevelGoal& levelGoal : CtlLevelData::getInstance()->getWinCondition()) {
        if (levelGoal.kind == goal)
            wanted_ += levelGoal.count;
    }
}

void CtlCandyNum::createOneCandy() {
    if (!limits_.hasLimits())
        return;
    steps_ = 0;
    made_++;
    current_++;
}

void CtlCandyNum::collectCandy() {
    current_ = std::max(current_ - 1, 0);
}

void CtlCandyNum::uncountCandy() {
    collectCandy();
    made_ = std::max(made_ - 1, 0);
}

void CtlCandyNum::addCandyStep() {
    steps_++;
}

void CtlCandyNum::addMoreCandy(int count) {
    // With 5 wanted, 5 made, 2 on the board and a `count` of 4, `wanted_` becomes 7, which leaves
    // 2 to make.
    if (getPending() + current_ < count)
        wanted_ = made_ + count - current_;
}

int CtlCandyNum::checkNeedCreateCandy() const {
    // With an interval of 3, an item falls due on the fourth move after the last one.
    const bool intervalIsOver = limits_.interval > 0 && steps_ > limits_.interval;
    const bool isDue = current_ < limits_.minimum || (current_ < limits_.maximum && intervalIsOver);
    return isDue && getPending() > 0 ? 1 : -1;
}

int CtlCandyNum::getPending() const {
    return std::max(wanted_ - made_, 0);
}
