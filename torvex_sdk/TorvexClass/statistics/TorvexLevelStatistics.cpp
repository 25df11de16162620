#include "torvex_sdk/TorvexClass/statistics/TorvexLevelStatistics.h"

#include "engine/base/Log.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexUserData.h"

TorvexLevelStatistics* TorvexLevelStatistics::getInstance() {
    static auto* const instance = new TorvexLevelStatistics();
    return instance;
}

void TorvexLevelStatistics::levelStart_statistics(int levelType, int level) {
    engine::log("TorvexLevelStatistics: start of level %d in set %d", level, levelType);
    ad::AdUtils::shared()->onLevelStart();
    TorvexFile::getInstance()->setMaxLevel(level);
    TorvexUserData::getInstance()->setCurLevel(level);
    TorvexSdk::getInstance()->levelStart(level);
}

void TorvexLevelStatistics::levelFinish_statistics(int levelType, int level, int movesUsed, int score,
                                                   int stars, int /*spare*/, int dropRate,
                                                   const std::string& /*record*/,
                                                   const engine::ValueMap& /*extra*/) {
    engine::log("TorvexLevelStatistics: won level %d in set %d, drop rate %d, %d moves, %d points, %d stars",
                level, levelType, dropRate, movesUsed, score, stars);
    TorvexFile::getInstance()->setMaxLevel(level + 1);
    ad::AdUtils::shared()->preloadAllAdWithPageCheckFalse();
    TorvexSdk::getInstance()->levelEnd(level, 1);
}

void TorvexLevelStatistics::levelFail_statistics(int levelType, int level, int /*spare*/, int dropRate,
                                                 const std::string& /*record*/,
                                                 const engine::ValueMap& /*extra*/) {
    engine::log("TorvexLevelStatistics: lost level %d in set %d, drop rate %d", level, levelType, dropRate);
    TorvexSdk::getInstance()->levelEnd(level, 2);
}

void TorvexLevelStatistics::levelQuit_statistics(int levelType, int level, int /*spare*/, int dropRate,
                                                 const std::string& /*record*/,
                                                 const engine::ValueMap& /*extra*/) {
    engine::log("TorvexLevelStatistics: quit level %d in set %d, drop rate %d", level, levelType, dropRate);
    TorvexSdk::getInstance()->levelEnd(level, 3);
}
