/*
 * Hands out one shared object, made on first use. Loading a level only logs its number, and the
 * goal list is empty, so CtlWinCondition gets nothing to count.
 */
#include "Classes/board/CtlLevelData.h"

#include "engine/base/Log.h"

CtlLevelData* CtlLevelData::getInstance() {
    static auto* const instance = new CtlLevelData();
    return instance;
}

void CtlLevelData::initLvMesById(int level) {
    engine::log("CtlLevelData: levels are not there yet, so level %d is not read", level);
}

const std::vector<LevelGoal>& CtlLevelData::getWinCondition() const {
    static const std::vector<LevelGoal> none;
    engine::log("CtlLevelData: levels are not there yet, so there are no goals");
    return none;
}
