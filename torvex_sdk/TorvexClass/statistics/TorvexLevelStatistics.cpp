#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

#include "engine/base/Log.h"

TorvexLevelStatistics* TorvexLevelStatistics::getInstance() {
    static auto* const instance = new TorvexLevelStatistics();
    return instance;
}

void TorvexLevelStatistics::levelStart_statistics(int levelType, int level) {
    engine::log("TorvexLevelStatistics: start of level %d in set %d", level, levelType);
}

void TorvexLevelStatistics::levelFinish_statistics(int levelType, int level, int movesUsed, int score,
                                                   int stars, int /*spare*/, int dropRate,
                                                   const std::string& /*record*/,
                                                   const engine::ValueMap& /*extra*/) {
    engine::log("TorvexLevelStatistics: won level %d in set %d, drop rate %d, %d moves, %d points, %d stars",
                level, levelType, dropRate, movesUsed, score, stars);
}

void TorvexLevelStatistics::levelFail_statistics(int levelType, int level, int /*spare*/, int dropRate,
                                                 const std::string& /*record*/,
                                                 const engine::ValueMap& /*extra*/) {
    engine::log("TorvexLevelStatistics: lost level %d in set %d, drop rate %d", level, levelType, dropRate);
}

void TorvexLevelStatistics::levelQuit_statistics(int levelType, int level, int /*spare*/, int dropRate,
                                                 const std::string& /*record*/,
                                                 const engine::ValueMap& /*extra*/) {
    engine::log("TorvexLevelStatistics: quit level %d in set %d, drop rate %d", level, levelType, dropRate);
}
