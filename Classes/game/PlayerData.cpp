/*
 * Keeps the player's progress in memory and mirrors it to the settings store. The constructor
 * loads the single values once, so a later change made directly in the store goes unnoticed. Level
 * records are loaded on demand as JSON and cached in levels_, while egg flags are read from the
 * store on each call. Callers edit level records and the countdown in place, so those edits are
 * stored only through saveLevelMes() and setLifeCD(). Changes to the number of lives go through
 * setLife(), which stores first and then notifies listeners.
 */
#include "Classes/game/PlayerData.h"

#include <algorithm>
#include <cassert>
#include <cstdlib>

#include <nlohmann/json.hpp>

#include "Classes/game/CtlLifeCD.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/schedule/Clock.h"
#include "engine/settings/SettingsStore.h"
#include "engine_ext/JsonText.h"

using nlohmann::json;

namespace {

constexpr char keySound[] = "STORAGE_KEY_SOUND";
constexpr char keyMusic[] = "STORAGE_KEY_MUSIC";
constexpr char keyMaxLevel[] = "STORAGE_KEY_MAXLEVEL";
constexpr char keyMaxLevelOpened[] = "STORAGE_KEY_MAXLEVEL_OPENED";
constexpr char keyLevel[] = "STORAGE_KEY_GAME_LEVEL";    // followed by the level's id
constexpr char keyLevelEgg[] = "STORAGE_KEY_LEVEL_EGG";  // followed by the level's id
constexpr char keyLife[] = "STORAGE_KEY_LIFE";
constexpr char keyLifeCDStart[] = "STORAGE_KEY_LIFE_CD_START_STRING";
constexpr char keyLifeCDStop[] = "STORAGE_KEY_LIFE_CD_STOP";
constexpr char keyPowerFruit[] = "STORAGE_KEY_POWER_FRUIT_NUM";
constexpr char keyDropRate[] = "STORAGE_KEY_BALANCE_DROP_RATE";
constexpr char keyDropRateSecond[] = "STORAGE_KEY_BALANCE_DROP_RATE_SECOND";
constexpr char keyLastLevel[] = "STORAGE_KEY_BALANCE_LASTLV_ID";
constexpr char keyLastResult[] = "STORAGE_KEY_BALANCE_LASTLV_RESULT";
constexpr char keyLeftMoveLength[] = "STORAGE_KEY_BALANCE_LEFTMOVE_LEN";
constexpr char keyLeftMoveRate[] = "STORAGE_KEY_LEFTMOVE_RATE";  // followed by 1 to 10
constexpr char keyGameTimes[] = "STORAGE_KEY_GAME_TOTAL_TIMES";
constexpr char keySuccessTimes[] = "STORAGE_KEY_SUCCESS_TOTAL_TIMES";
constexpr char keyAdDay[] = "STORAGE_KEY_FBADS_DATE";
constexpr char keyAdIndex[] = "STORAGE_KEY_FBADS_IDX";
constexpr char keySkillScore[] = "STORAGE_KEY_PLAYER_SKILLSCORE";
constexpr char keySkillRecords[] = "STORAGE_KEY_SKILL_REC_LIST";
constexpr char keyMarked[] = "STORAGE_KEY_PLAYER_MARKED";
constexpr char keyLevelTypeIOS[] = "STORAGE_KEY_LEVELTYPE_IOS";
constexpr char keyLevelTypeAndroid[] = "NewTestLevelType";

// The position in this array is the guide's index. Reordering the entries would tie stored flags
// to other guides, and a list shorter than guideCount would leave null keys.
constexpr const char* guideKeys[PlayerData::guideCount] = {
    "STORAGE_KEY_1_STEP",   "STORAGE_KEY_1_RAINBOW", "STORAGE_KEY_1_BOMB",   "STORAGE_KEY_2_FORK",
    "STORAGE_KEY_2_GLOVE",  "STORAGE_KEY_2_STRAW",   "STORAGE_KEY_2_CLOCK",  "STORAGE_KEY_2_HOR",
    "STORAGE_KEY_2_VER",    "STORAGE_KEY_2_STEP",    "STORAGE_KEY_2_CHERRY", "STORAGE_KEY_2_XCROSS",
    "STORAGE_KEY_2_ADDNUM", "STORAGE_KEY_1_HOR",     "STORAGE_KEY_1_VER",    "STORAGE_KEY_1_BOOM",
    "STORAGE_KEY_2_REROLL", "STORAGE_KEY_1_HEART",
};

engine::SettingsStore& store() {
    return *engine::SettingsStore::getInstance();
}

std::string numbered(const char* key, int number) {
    return key + std::to_string(number);
}

int readInt(const json& object, const char* name) {
    const auto found = object.find(name);
    return found != object.end() && found->is_number_integer() ? found->get<int>() : 0;
}

bool readBool(const json& object, const char* name) {
    const auto found = object.find(name);
    return found != object.end() && found->is_boolean() && found->get<bool>();
}

/// Parses a stored level record. Returns an empty record if `text` is not valid.
PlayLvMes parseLevel(int id, const std::string& text) {
    // With exceptions off, invalid text parses to a discarded value in which find() finds nothing,
    // so each field reads as 0 or false. The id comes from the argument, not from the stored "id".
    const json object = json::parse(text, nullptr, false);
    return {
        .id = id,
        .star = readInt(object, "star"),
        .score = readInt(object, "score"),
        .open = readBool(object, "open"),
        .complete = readBool(object, "complete"),
        .failCounter = readInt(object, "failCounter"),
    };
}

void storeLevel(const PlayLvMes& level) {
    const json object = {
        {"id", level.id},     {"star", level.star},         {"score", level.score},
        {"open", level.open}, {"complete", level.complete}, {"failCounter", level.failCounter},
    };
    store().setStringForKey(numbered(keyLevel, level.id).c_str(), spacedJsonText(object));
}

/// Returns the level set, picking one at random and storing it if there is none yet.
int drawOnce(int* levelType, const char* key) {
    constexpr int levelTypes[] = {1, 2, 3, 5, 6};
    // A value above 0 counts as already drawn and is returned unchanged. Otherwise a draw of 1 to
    // 5 becomes an index of 0 to 4, so a draw of 4 gives set 5.
    if (*levelType <= 0) {
        *levelType = levelTypes[OrvUtil::randomInt(1, std::size(levelTypes)) - 1];
        store().setIntegerForKey(key, *levelType);
    }
    return *levelType;
}

}  // namespace

// With nothing stored, the player begins at level 1, and with 0 lives if game::_powerSystemEnable
// is set, otherwise with maxLife. That flag is read only here, so it must be final before the
// first getInstance(). The stored rate count is clamped because addOneLeftMoveRate() derives an
// array index from it.
PlayerData::PlayerData()
    : soundEnabled_(store().getBoolForKey(keySound, true)),
      musicEnabled_(store().getBoolForKey(keyMusic, true)),
      maxLevel_(store().getIntegerForKey(keyMaxLevel, 1)),
      maxLevelOpened_(store().getBoolForKey(keyMaxLevelOpened)),
      life_(store().getIntegerForKey(keyLife, game::_powerSystemEnable ? 0 : maxLife)),
      lifeCD_{.start = convertStringToLong(store().getStringForKey(keyLifeCDStart)),
              .stop = store().getIntegerForKey(keyLifeCDStop)},
      powerFruitNum_(store().getIntegerForKey(keyPowerFruit)),
      balanceDropRate_(store().getFloatForKey(keyDropRate, 1)),
      balanceDropRateSecond_(store().getFloatForKey(keyDropRateSecond, 1)),
      balanceLastLevel_(store().getIntegerForKey(keyLastLevel)),
      balanceLastResult_(store().getIntegerForKey(keyLastResult)),
      leftMoveRateLength_(std::clamp(store().getIntegerForKey(keyLeftMoveLength), 0, leftMoveRateCount)),
      totalGameTimes_(store().getIntegerForKey(keyGameTimes)),
      totalSuccessTimes_(store().getIntegerForKey(keySuccessTimes)),
      adDay_(store().getIntegerForKey(keyAdDay)),
      adIndex_(store().getIntegerForKey(keyAdIndex, 1)),
      skillScore_(store().getIntegerForKey(keySkillScore)),
      skillRecords_(store().getIntegerForKey(keySkillRecords)),
      playerMarked_(store().getBoolForKey(keyMarked)),
      levelTypeAndroid_(store().getIntegerForKey(keyLevelTypeAndroid)),
      levelTypeIOS_(store().getIntegerForKey(keyLevelTypeIOS)) {
    for (int i = 0; i < guideCount; i++)
        guidesShown_[i] = store().getBoolForKey(guideKeys[i]);
    for (int i = 0; i < leftMoveRateCount; i++)
        leftMoveRates_[i] = store().getFloatForKey(numbered(keyLeftMoveRate, i + 1).c_str());
}

// ---- Settings

void PlayerData::setSoundEnabled(bool enabled) {
    soundEnabled_ = enabled;
    store().setBoolForKey(keySound, enabled);
}

void PlayerData::setMusicEnabled(bool enabled) {
    musicEnabled_ = enabled;
    store().setBoolForKey(keyMusic, enabled);
}

// ---- Levels

int PlayerData::getMaxLevel() const {
    return std::min(maxLevel_, game::_game_level_len);
}

// With 100 levels in the game, maxLevel_ can reach 101 but not 102, and getMaxLevel() still
// returns 100. Once the game has 120 levels, it returns 101.
void PlayerData::updateMaxLevel() {
    // The last level can be won again and again, but unlocks only the first of those that an update may add.
    if (maxLevel_ > game::_game_level_len)
        return;
    setMaxLevelOpened(false);
    maxLevel_++;
    store().setIntegerForKey(keyMaxLevel, maxLevel_);
}

void PlayerData::setMaxLevelOpened(bool opened) {
    maxLevelOpened_ = opened;
    store().setBoolForKey(keyMaxLevelOpened, opened);
}

PlayLvMes* PlayerData::getLevelMes(int id) {
    std::unique_ptr<PlayLvMes>& level = levels_[id];
    if (!level) {
        const std::string text = store().getStringForKey(numbered(keyLevel, id).c_str());
        // A level without a stored record starts with zeros, and is open only if it is level 1.
        // The record is written back at once, which also replaces unreadable text with an empty
        // record.
        level = std::make_unique<PlayLvMes>(text.empty() ? PlayLvMes{.id = id, .open = id == 1}
                                                         : parseLevel(id, text));
        storeLevel(*level);
    }
    // This updates records stored before the level was unlocked. The flag changes only in memory
    // until saveLevelMes() is called.
    if (id <= getMaxLevel())
        level->open = true;
    return level.get();
}

void PlayerData::saveLevelMes(int id) {
    // find() adds no entry, whereas levels_[id] would create a null one for an unknown level, and
    // that must not be dereferenced.
    const auto level = levels_.find(id);
    if (level != levels_.end())
        storeLevel(*level->second);
}

bool PlayerData::getLvEggShow(int id) const {
    return store().getBoolForKey(numbered(keyLevelEgg, id).c_str());
}

void PlayerData::setLvEggShow(int id) {
    store().setBoolForKey(numbered(keyLevelEgg, id).c_str(), true);
}

// ---- Lives

void PlayerData::setLife(int life) {
    // The value is taken as it is; addLife() and reduceLife() apply the limits before they call
    // this. A listener that calls getLife() already gets the new number.
    life_ = life;
    saveLife();
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_LIFE_CHANGE);
}

void PlayerData::addLife(int count) {
    setLife(std::min(life_ + count, maxLife));
}

void PlayerData::addLifeToFull() {
    setLife(maxLife);
}

// The order matters: both checks need the number of lives before the loss, and start() is called
// only after the new number is set. Removing 3 from 2 lives leaves 0, and does not mark the level
// as opened because count is not 1.
void PlayerData::reduceLife(int count) {
    if (count == 1 && life_ >= 1)
        setMaxLevelOpened(true);
    // The time that has passed with full lives brings none back.
    if (life_ >= maxLife)
        CtlLifeCD::getInstance()->stop();
    setLife(std::max(life_ - count, 0));
    CtlLifeCD::getInstance()->start();
}

void PlayerData::saveLife() {
    store().setIntegerForKey(keyLife, life_);
}

void PlayerData::setLifeCD() {
    // Milliseconds since 1970 do not fit in a 32-bit integer, so the start is stored as decimal
    // text.
    store().setStringForKey(keyLifeCDStart, convertLongToString(lifeCD_.start));
    store().setIntegerForKey(keyLifeCDStop, static_cast<int>(lifeCD_.stop));
}

void PlayerData::updatePowerFruitNum(int count) {
    powerFruitNum_ = count;
    store().setIntegerForKey(keyPowerFruit, count);
}

// ---- Guides

bool PlayerData::getBoostGuideShowed(int index) const {
    assert(index >= 0 && index < guideCount);
    return guidesShown_[index];
}

void PlayerData::setBoostGuideShowed(int index) {
    assert(index >= 0 && index < guideCount);
    guidesShown_[index] = true;
    store().setBoolForKey(guideKeys[index], true);
}

// ---- Balancing

void PlayerData::updateBalanceDropRate(float rate) {
    balanceDropRate_ = rate;
    store().setFloatForKey(keyDropRate, rate);
}

void PlayerData::updateBalanceDropRateSecond(float rate) {
    balanceDropRateSecond_ = rate;
    store().setFloatForKey(keyDropRateSecond, rate);
}

void PlayerData::getBalanceLastLv(int* id, int* result) const {
    *id = balanceLastLevel_;
    *result = balanceLastResult_;
}

void PlayerData::setBalanceLastLv(int id, int result) {
    balanceLastLevel_ = id;
    balanceLastResult_ = result;
    store().setIntegerForKey(keyLastLevel, id);
    store().setIntegerForKey(keyLastResult, result);
}

// Until ten rates are held, only the new one is written: with 3 stored, the fourth goes into slot
// 3 and the key ending in 4. Once full, the shift drops the oldest rate and moves the others, so
// all ten keys are rewritten.
void PlayerData::addOneLeftMoveRate(float rate) {
    const bool full = leftMoveRateLength_ == leftMoveRateCount;
    if (full) {
        std::shift_left(leftMoveRates_.begin(), leftMoveRates_.end(), 1);
    } else {
        leftMoveRateLength_++;
    }
    leftMoveRates_[leftMoveRateLength_ - 1] = rate;

    for (int i = full ? 0 : leftMoveRateLength_ - 1; i < leftMoveRateLength_; i++)
        store().setFloatForKey(numbered(keyLeftMoveRate, i + 1).c_str(), leftMoveRates_[i]);
    store().setIntegerForKey(keyLeftMoveLength, leftMoveRateLength_);
}

// ---- Counters

void PlayerData::updateTotalGameTimes() {
    store().setIntegerForKey(keyGameTimes, ++totalGameTimes_);
}

void PlayerData::updateTotalSuccessTimes() {
    store().setIntegerForKey(keySuccessTimes, ++totalSuccessTimes_);
}

int PlayerData::getFBADSindex() {
    constexpr int secondsPerDay = 86400, highest = 4;
    const int day = static_cast<int>(engine::wallTime() / secondsPerDay);
    // Any different day counts, even an earlier one after the clock was set back, and a gap of
    // several days still advances by one step. A new player has day 0 and index 1, so the first
    // call returns 2; after 4 comes 1.
    if (day != adDay_) {
        adDay_ = day;
        adIndex_ = adIndex_ >= highest ? 1 : adIndex_ + 1;
        store().setIntegerForKey(keyAdDay, adDay_);
        store().setIntegerForKey(keyAdIndex, adIndex_);
    }
    // Brings a stored index outside 1 to 4 back into range. The corrected value is not written
    // here.
    adIndex_ = std::clamp(adIndex_, 1, highest);
    return adIndex_;
}

void PlayerData::addPlayerSkillScore(int score) {
    skillScore_ += score;
    store().setIntegerForKey(keySkillScore, skillScore_);
}

bool PlayerData::isPlayerSkillRecord(int number) const {
    // Record n is bit n - 1. With records 1 and 3 set, skillRecords_ is 5, and 5 >> 2 & 1 gives 1
    // for record 3. The range check comes first so that the shift amount stays from 0 to 30.
    return number < 1 || number > 31 || (skillRecords_ >> (number - 1) & 1) != 0;
}

void PlayerData::setPlayerSkillRecord(int number) {
    if (number < 1 || number > 31)
        return;
    skillRecords_ |= 1 << (number - 1);
    store().setIntegerForKey(keySkillRecords, skillRecords_);
}

bool PlayerData::isAllPlayerSkillRecord() const {
    // Records 1 to 10 make 1023. Setting record 11 as well gives 2047, and the result turns false.
    return skillRecords_ == (1 << 10) - 1;
}

void PlayerData::setPlayerMarked(bool marked) {
    playerMarked_ = marked;
    store().setBoolForKey(keyMarked, marked);
}

// ---- Level sets

int PlayerData::getLevelTypeAndroid() {
    return drawOnce(&levelTypeAndroid_, keyLevelTypeAndroid);
}

int PlayerData::getLevelTypeIOS() {
    return drawOnce(&levelTypeIOS_, keyLevelTypeIOS);
}

int PlayerData::getUserGroup() const {
    // This looks at game::_levelType, not at the two sets stored in this object. Set 4 passes
    // through although drawOnce() never picks it.
    return game::_levelType >= 2 && game::_levelType <= 6 ? game::_levelType : 1;
}

std::string convertLongToString(int64_t value) {
    return std::to_string(value);
}

int64_t convertStringToLong(const std::string& text) {
    // Reading stops at the first character that is not a digit, so "12ab" gives 12. A number
    // beyond the range gives the nearest limit.
    return std::strtoll(text.c_str(), nullptr, 10);
}
