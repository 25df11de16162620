#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "Classes/game/Singleton.h"

/// The custom event that is dispatched when the number of lives may have changed. It has no data.
inline constexpr char EVENT_LIFE_CHANGE[] = "EVENT_LIFE_CHANGE";

/// The player's results in one level.
struct PlayLvMes {
    int id = 0;
    /// The best star count and score.
    int star = 0;
    int score = 0;
    /// Unlocked on the map.
    bool open = false;
    /// Won at least once.
    bool complete = false;
    /// Losses since the last win.
    int failCounter = 0;
};

/// The countdown to the next life.
struct LifeCD {
    /// When the current countdown started, in milliseconds since 1970.
    int64_t start = 0;
    /// 1 if the countdown is stopped. Both fields are 0 if no countdown has ever been stored.
    int64_t stop = 0;
};

/// The player's progress. Every setter writes to the settings store before it returns, so the change survives
/// a killed process. Main thread only.
class PlayerData : public Singleton<PlayerData> {
public:
    /// Reads the settings store. Public for tests only; the game uses getInstance().
    PlayerData();
    PlayerData(const PlayerData&) = delete;
    PlayerData& operator=(const PlayerData&) = delete;

    // ---- Settings

    bool getSoundEnabled() const { return soundEnabled_; }
    void setSoundEnabled(bool enabled);
    bool getMusicEnabled() const { return musicEnabled_; }
    void setMusicEnabled(bool enabled);

    // ---- Levels

    /// Returns the highest unlocked level, capped at the game's last level.
    int getMaxLevel() const;
    /// Unlocks the next level and marks it as not opened yet.
    void updateMaxLevel();
    bool getMaxLevelOpened() const { return maxLevelOpened_; }
    void setMaxLevelOpened(bool opened);

    /// Returns the level's record, which stays valid as long as this object. To change it, modify it in place
    /// and then call saveLevelMes().
    PlayLvMes* getLevelMes(int id);
    /// Stores the level's record. Does nothing if getLevelMes() has not been called for that level.
    void saveLevelMes(int id);

    /// Returns whether the level's egg has been shown.
    bool getLvEggShow(int id) const;
    void setLvEggShow(int id);

    // ---- Lives. Each change is stored and then dispatches EVENT_LIFE_CHANGE.

    static constexpr int maxLife = 5;

    int getLife() const { return life_; }
    void setLife(int life);
    /// Adds lives, up to `maxLife`.
    void addLife(int count);
    void addLifeToFull();
    /// Removes lives, down to 0, and starts the countdown to the next life. Spending exactly one life also
    /// marks the highest level as opened.
    void reduceLife(int count);
    /// Stores the number of lives without dispatching the event.
    void saveLife();

    /// Returns the countdown's state. To change it, modify it in place and then call setLifeCD() to store it.
    LifeCD* getLifeCD() { return &lifeCD_; }
    void setLifeCD();

    /// Returns how many lives were still missing after the countdown last restored one.
    int getPowerFruitNum() const { return powerFruitNum_; }
    void updatePowerFruitNum(int count);

    // ---- Guides, by index 0 to 17

    static constexpr int guideCount = 18;

    bool getBoostGuideShowed(int index) const;
    void setBoostGuideShowed(int index);

    // ---- Inputs to drop rate balancing

    static constexpr int leftMoveRateCount = 10;

    float getBalanceDropRate() const { return balanceDropRate_; }
    void updateBalanceDropRate(float rate);
    float getBalanceDropRateSecond() const { return balanceDropRateSecond_; }
    void updateBalanceDropRateSecond(float rate);
    /// Gets the last level that counted for balancing, and its result: 1 lost, 2 won.
    void getBalanceLastLv(int* id, int* result) const;
    void setBalanceLastLv(int id, int result);
    /// Records the fraction of moves that were left when a level finished. The last ten values are kept.
    void addOneLeftMoveRate(float rate);
    /// Returns an array of ten rates, oldest first. Only the first getBalanceLastMoveRateLen() are valid.
    const float* getLeftMoveRate() const { return leftMoveRates_.data(); }
    int getBalanceLastMoveRateLen() const { return leftMoveRateLength_; }

    // ---- Counters

    /// The number of levels started and the number won. Each update function adds one.
    int getTotalGameTimes() const { return totalGameTimes_; }
    void updateTotalGameTimes();
    int getTotalSuccessTimes() const { return totalSuccessTimes_; }
    void updateTotalSuccessTimes();

    /// Returns an index from 1 to 4. It advances, wrapping around, on the first call of each day (UTC).
    int getFBADSindex();

    int getPlayerSkillScore() const { return skillScore_; }
    void addPlayerSkillScore(int score);
    /// Returns whether a skill record is set. Records are numbered 1 to 31; any other number reads as set and
    /// cannot be changed.
    bool isPlayerSkillRecord(int number) const;
    void setPlayerSkillRecord(int number);
    /// Returns whether records 1 to 10 are set and no others are.
    bool isAllPlayerSkillRecord() const;

    /// Returns whether the player has rated the game.
    bool isPlayerMarked() const { return playerMarked_; }
    void setPlayerMarked(bool marked);

    // ---- Level sets

    /// Returns the player's level set: 1, 2, 3, 5 or 6. The very first call picks one at random
    /// and stores it.
    int getLevelTypeAndroid();
    int getLevelTypeIOS();
    /// Returns the user group for the SDK: the current level set if that is 2 to 6, otherwise 1.
    int getUserGroup() const;

private:
    bool soundEnabled_;
    bool musicEnabled_;

    int maxLevel_;
    bool maxLevelOpened_;
    std::map<int, std::unique_ptr<PlayLvMes>> levels_;

    int life_;
    LifeCD lifeCD_;
    int powerFruitNum_;

    std::array<bool, guideCount> guidesShown_;

    float balanceDropRate_;
    float balanceDropRateSecond_;
    int balanceLastLevel_;
    int balanceLastResult_;
    std::array<float, leftMoveRateCount> leftMoveRates_;
    int leftMoveRateLength_;

    int totalGameTimes_;
    int totalSuccessTimes_;
    int adDay_;
    int adIndex_;
    int skillScore_;
    int skillRecords_;
    bool playerMarked_;

    int levelTypeAndroid_;
    int levelTypeIOS_;
};

/// These convert to and from a decimal string. A string that does not begin with a number converts to 0.
std::string convertLongToString(int64_t value);
int64_t convertStringToLong(const std::string& text);
