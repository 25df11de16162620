#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>

/// Custom event without data: the number of lives may have changed.
inline constexpr char EVENT_LIFE_CHANGE[] = "EVENT_LIFE_CHANGE";

/// What the player reached in one level.
struct PlayLvMes {
    int id = 0;
    /// Best results.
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
    /// Milliseconds since 1970 at which the running period began.
    int64_t start = 0;
    /// 1 when no countdown is under way. Never written: both are 0.
    int64_t stop = 0;
};

/// The player's progress. Each change is in the settings store when the call returns, and so outlives a
/// killed process. Main thread only.
class PlayerData {
public:
    /// Read from the settings store on first use; lives until the program ends.
    static PlayerData* getInstance();

    /// Reads the settings store. The program uses getInstance(); this is for tests.
    PlayerData();
    PlayerData(const PlayerData&) = delete;
    PlayerData& operator=(const PlayerData&) = delete;

    // ---- Settings

    bool getSoundEnabled() const { return soundEnabled_; }
    void setSoundEnabled(bool enabled);
    bool getMusicEnabled() const { return musicEnabled_; }
    void setMusicEnabled(bool enabled);

    // ---- Levels

    /// The highest unlocked level, at most the last one.
    int getMaxLevel() const;
    /// Unlocks the next level, which then counts as not opened yet.
    void updateMaxLevel();
    bool getMaxLevelOpened() const { return maxLevelOpened_; }
    void setMaxLevelOpened(bool opened);

    /// The level's record, which stays valid until the program ends. Change it in place, then call
    /// saveLevelMes().
    PlayLvMes* getLevelMes(int id);
    /// Stores the level's record. Nothing for a level whose record nobody asked for.
    void saveLevelMes(int id);

    /// Whether the level's egg was shown.
    bool getLvEggShow(int id) const;
    void setLvEggShow(int id);

    // ---- Lives. Each change sends EVENT_LIFE_CHANGE after it is stored.

    static constexpr int maxLife = 5;

    int getLife() const { return life_; }
    void setLife(int life);
    /// Up to the maximum.
    void addLife(int count);
    void addLifeToFull();
    /// Down to 0, and starts the countdown to the next life. Spending a single life opens the newest level.
    void reduceLife(int count);
    /// Stores the lives again, without the event.
    void saveLife();

    /// Change it in place, then call setLifeCD().
    LifeCD* getLifeCD() { return &lifeCD_; }
    void setLifeCD();

    /// Lives missing when the countdown last gave one.
    int getPowerFruitNum() const { return powerFruitNum_; }
    void updatePowerFruitNum(int count);

    // ---- Guides, by index 0 to 17

    static constexpr int guideCount = 18;

    bool getBoostGuideShowed(int index) const;
    void setBoostGuideShowed(int index);

    // ---- What the balancing of drop rates goes by

    static constexpr int leftMoveRateCount = 10;

    float getBalanceDropRate() const { return balanceDropRate_; }
    void updateBalanceDropRate(float rate);
    float getBalanceDropRateSecond() const { return balanceDropRateSecond_; }
    void updateBalanceDropRateSecond(float rate);
    /// The last level that counted, and its result: 1 lost, 2 won.
    void getBalanceLastLv(int* id, int* result) const;
    void setBalanceLastLv(int id, int result);
    /// Which part of its moves a finished level left over. The last ten are kept.
    void addOneLeftMoveRate(float rate);
    /// Ten rates, oldest first, of which getBalanceLastMoveRateLen() are valid.
    const float* getLeftMoveRate() const { return leftMoveRates_.data(); }
    int getBalanceLastMoveRateLen() const { return leftMoveRateLength_; }

    // ---- Counters

    /// Levels started, and levels won.
    int getTotalGameTimes() const { return totalGameTimes_; }
    void updateTotalGameTimes();
    int getTotalSuccessTimes() const { return totalSuccessTimes_; }
    void updateTotalSuccessTimes();

    /// 1 to 4, another one each day (UTC).
    int getFBADSindex();

    int getPlayerSkillScore() const { return skillScore_; }
    void addPlayerSkillScore(int score);
    /// Records are numbered 1 to 31; all other numbers read as set and cannot be set.
    bool isPlayerSkillRecord(int number) const;
    void setPlayerSkillRecord(int number);
    /// Whether exactly the records 1 to 10 are set.
    bool isAllPlayerSkillRecord() const;

    /// Whether the player has rated the game.
    bool isPlayerMarked() const { return playerMarked_; }
    void setPlayerMarked(bool marked);

    // ---- Level sets

    /// The player's level set: 1, 2, 3, 5 or 6, drawn by the first call ever.
    int getLevelTypeAndroid();
    int getLevelTypeIOS();
    /// The level set as the SDK counts users: 2 to 6, else 1.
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

/// Decimal text, and back: 0 for a text that does not begin with a number.
std::string convertLongToString(int64_t value);
int64_t convertStringToLong(const std::string& text);
