#pragma once

#include <array>
#include <string>

#include "torvex_sdk/TorvexClass/analytics/EventProperties.h"
#include "torvex_sdk/TorvexClass/statistics/LevelClock.h"
#include "torvex_sdk/TorvexClass/statistics/LevelState.h"

/// The state of a replay that is uploaded. The game gives the numbers their meaning.
enum REPLAY_STATE : int {};

/// Must be told of the start and the end of each attempt at a level. It passes them on to the services that
/// depend on them, counts them, and reports them to the server if this player was chosen for that. Main
/// thread only.
///
/// `levelType` is the player's level set, `dropRate` the balancing factor in percent, `record` the text of
/// the attempt's replay, and `extra` holds further properties for the analytics event. `spare` is free for
/// the game to use.
class TorvexLevelStatistics {
public:
    /// Returns the instance, which is created on first use and never destroyed.
    static TorvexLevelStatistics* getInstance();

    void levelStart_statistics(int levelType, int level);
    void levelFinish_statistics(int levelType, int level, int movesUsed, int score, int stars, int spare,
                                int dropRate, const std::string& record, const EventProperties& extra);
    void levelFail_statistics(int levelType, int level, int spare, int dropRate, const std::string& record,
                              const EventProperties& extra);
    void levelQuit_statistics(int levelType, int level, int spare, int dropRate, const std::string& record,
                              const EventProperties& extra);

    /// Returns whether a level was started and has not ended yet.
    bool isPlaying() const { return enterTime_ != -1; }
    /// Returns when the current level was entered, in seconds since 1970, or -1 if no level is being played.
    int getCurEnterLevelTimeSec() const { return enterTime_; }

    /// The player starts the level again from within.
    void levelReplay_statistics(int levelType, int level, int spare, int dropRate, const std::string& record,
                                const EventProperties& extra);

    struct LevelEvent {
        int levelType = 0;
        int level = 0;
        LEVEL_STATE state = LEVEL_STATE_START;
        // Only a win has these.
        int movesUsed = 0;
        int score = 0;
        int stars = 0;

        int spare = 0;
        int dropRate = 0;
        std::string record = {};
        int reportedLevel = level;  ///< what the report says beside its figures
    };
    /// Does all that the functions above do, except that LevelActionStatistics is told nothing.
    void _levelInfoEvent(const LevelEvent& event, const EventProperties& extra);
    /// Does the same for the start of a level.
    void statistics_event_with_level(int levelType, int level);

    /// Changes when the current level was entered, and with it the seconds that were played since.
    void setCurEnterLevelTimeSec(int time);

    using LevelSpares = std::array<int, 10>;
    using PlayerSpares = std::array<int, 6>;
    /// Set and return numbers that every report carries, about the level and about the player. They are 0 at
    /// first, and are not stored. An index out of range changes nothing.
    void setLevelGameSpareForIndex(int index, int value);
    void setPlayerGameSpareForIndex(int index, int value);
    const LevelSpares& getLevelGameSpareList() const { return levelSpares_; }
    const PlayerSpares& getPlayerGameSpareList() const { return playerSpares_; }

    /// Uploads a replay if this player was chosen for that. The numbers mean what the game and its server
    /// have agreed on.
    void statistics_uploadReplay(int first, int second, REPLAY_STATE state, const std::string& record,
                                 const std::array<int, 8>& numbers);
    /// Returns the start of the day on which this was asked first, in seconds since 1970. The reports carry
    /// it.
    static int getUpladReplayFirstTime();

private:
    TorvexLevelStatistics() = default;

    void handle(const LevelEvent& event, const EventProperties& extra);
    static void recordProgress(const LevelEvent& event, const EventProperties& extra);
    int enterLevel(int level);
    int leaveLevel(const LevelEvent& event);

    void sendReport(const LevelEvent& event, int playTime) const;
    /// Return the figures of a report, whose positions the server knows.
    nlohmann::json levelFigures(const LevelEvent& event, int playTime) const;
    nlohmann::json playerFigures(const LevelEvent& event) const;

    LevelSpares levelSpares_{};
    PlayerSpares playerSpares_{};
    int enterTime_ = -1;  ///< in seconds since 1970; -1 while no level is being played
    LevelClock clock_;    ///< runs while a level is being played
};
