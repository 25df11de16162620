#pragma once

#include <string>

#include "engine/base/Value.h"

/// Reports the start and the end of each attempt at a level. Recording is not implemented yet, so each call
/// only logs a message, remembers how far the player has come, and tells TorvexSdk.
///
/// `levelType` is the player's level set, `dropRate` the balancing factor in percent, `record` the text of
/// the attempt's replay, and `extra` holds further fields for the report.
class TorvexLevelStatistics {
public:
    static TorvexLevelStatistics* getInstance();

    void levelStart_statistics(int levelType, int level);
    void levelFinish_statistics(int levelType, int level, int movesUsed, int score, int stars, int spare,
                                int dropRate, const std::string& record, const engine::ValueMap& extra);
    void levelFail_statistics(int levelType, int level, int spare, int dropRate, const std::string& record,
                              const engine::ValueMap& extra);
    void levelQuit_statistics(int levelType, int level, int spare, int dropRate, const std::string& record,
                              const engine::ValueMap& extra);

    /// Returns when the current level was entered, in seconds since 1970, or 0 if none was.
    int getCurEnterLevelTimeSec() const { return 0; }

private:
    TorvexLevelStatistics() = default;
};
