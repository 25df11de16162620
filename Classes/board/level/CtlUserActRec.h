#pragma once

#include <array>
#include <cstdint>
#include <ctime>
#include <deque>
#include <span>
#include <string>
#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/game/Singleton.h"

class GameCandy;

/// Records what happens in a level, saves that as a line of text, and hands it out again for a replay.
///
/// Each kind of event has a stream of its own, which begins with the number of values that follow. So the
/// first pop from a stream returns that count. A pop from an empty stream answers like one from a disabled
/// recorder: 0, or noCell, unless stated otherwise. A disabled recorder records and loads nothing.
class CtlUserActRec : public Singleton<CtlUserActRec> {
public:
    static constexpr int lastRecordedLevel = 100;
    static constexpr int dropStreamCount = board::columns;
    /// The size of the largest recording, before it is turned into text.
    static constexpr size_t maxBytes = 12336;

    /// The kind of a timed action. The bits below it hold the milliseconds since the action before.
    enum Action : uint32_t { unlessTap = 1 << 28, okTap = 2 << 28, boosterTap = 3 << 28 };

    /// Starts an empty recording of game::_lvId. Above lastRecordedLevel it disables the recorder instead.
    void levelStart();

    // ---- Pieces

    /// Returns the piece's type, colour and data word in one code, as levels store them.
    int conversionCandy(const GameCandy* candy) const;
    /// These set and get the code that a cell starts with. The cell is clamped to the board.
    void RecordOneTileCandy(const GameCandy* candy, const Cell& cell);
    int getTileCandy(const Cell& cell) const;
    /// These ignore a stream outside 0 to 8.
    void recordOneDropCandy(const GameCandy* candy, int stream);
    int popDropCandy(int stream);

    // ---- Taps that did something, and taps that did not

    void recordCandyOkAction(const Cell& first, const Cell& second);
    Cell popCandyOkAction() { return popCell(okTaps); }
    void recordCandyUnlessAction(const Cell& first, const Cell& second);
    Cell popCandyUnlessAction() { return popCell(unlessTaps); }

    // ---- Boosters

    void recordOneOutBoost(char type, const Cell& cell);
    /// Returns the whole stream. A value has the column in bits 0 to 3, the row in 4 to 7 and the type above.
    std::vector<int> getOutBoost() const;
    void recordOneInBoost(char type) { record(inBoosters, type); }
    /// Returns 97 if there is none.
    char getOneInBoost() { return static_cast<char>(pop(inBoosters, noByte)); }
    void recordOneInBoostAction(const Cell& cell);
    Cell getOneInBoostAction() { return popCell(boosterCells); }
    /// Works like getOneInBoostAction(), and also pops the value that follows into `next`.
    Cell popBoostAction(char* next);

    // ---- Chance

    void recordRainBowNormal(char value) { record(rainbowNormals, value); }
    char popRainBowNormal() { return static_cast<char>(pop(rainbowNormals)); }
    void recordRainBowSpePos(const Cell& cell) { recordCell(rainbowCells, cell); }
    Cell popRainBowSpePos() { return popCell(rainbowCells); }
    void recordRainBowSpeData(char value) { record(rainbowData, value); }
    /// Returns 97 if there is none.
    char popRainBowSpeData() { return static_cast<char>(pop(rainbowData, noByte)); }
    void recordIceEatPos(const Cell& cell) { recordCell(iceEatCells, cell); }
    Cell popIceEatPos() { return popCell(iceEatCells); }
    /// These keep the lowest byte of a value.
    void recordOneReroll(int value) { record(rerolls, value); }
    int popOneReroll() { return pop(rerolls); }
    void recordGingerRandomNum(int value) { record(randomNumbers, value); }
    int popGingerRandomNum() { return pop(randomNumbers); }

    // ---- Time

    /// Records the action with its processor time, and counts it for the current loop if one has begun.
    void recordMoveTime(Action action);
    /// Returns false if there is none.
    bool popMoveTime(unsigned* word);
    /// Begins a loop.
    void recordLoopEndActNum() { record(loopEnds, 0); }
    /// Returns the number of actions in the next loop.
    int popLoopEndActNum() { return pop(loopEnds); }

    // ---- Three signed bytes about the level, whose meaning is up to the caller

    void recordLevelState(int state) { recordNote(stateNote, state); }
    void recordLevelType(int type) { recordNote(typeNote, type); }
    void recordLevelMoves(int moves) { recordNote(movesNote, moves); }
    int getLevelState() const { return recording_.notes[stateNote]; }
    int getLevelType() const { return recording_.notes[typeNote]; }
    int getLevelMoves() const { return recording_.notes[movesNote]; }

    // ---- Saving and loading

    /// Adds bytes that saveFile() puts before the recording, and returns how many it took.
    size_t user_write(std::span<const uint8_t> bytes);
    /// Appends the recording to the saved text. One that is too long to be read back is logged instead.
    void saveFile();
    const std::string& getSavedStr() const { return savedText_; }

    /// Replaces the recording and returns 0. Returns -1 and changes nothing if the text begins with "#" or is
    /// damaged.
    int readDataFromString(const std::string& text);
    /// Works like readDataFromString(), with the text of "recTxt_LEVEL.txt". In video mode each call takes
    /// the next entry, from the second on, of "gameVideo_level_LEVEL.plist" in the writable folder.
    int readFile();
    void setLevelMode(bool video) { videoMode_ = video; }

private:
    /// In the order in which they are saved.
    enum Stream : int {
        firstDrops,
        okTaps = dropStreamCount,
        unlessTaps,
        boosterCells,
        loopEnds,
        actionTimes,
        outBoosters,
        inBoosters,
        rainbowNormals,
        rainbowCells,
        rainbowData,
        rerolls,
        iceEatCells,
        randomNumbers,
        streamCount,
    };
    enum Note { stateNote, typeNote, movesNote, noteCount };
    static constexpr int noByte = 97;

    struct Recording {
        board::PerCell<uint32_t> start{};
        std::array<std::deque<uint32_t>, streamCount> streams;
        std::array<int, noteCount> notes{};
    };

    /// Returns the bytes that each value of the stream is saved in.
    static int getWidth(int stream);

    void record(int stream, int value);
    void recordCell(Stream stream, const Cell& cell);
    void recordNote(Note note, int value);
    int pop(int stream, int fallback = 0);
    Cell popCell(Stream stream);
    int readDataFromData(std::span<const uint8_t> bytes);

    /// It is empty while the recorder is disabled.
    Recording recording_;
    bool enabled_ = false;
    std::clock_t lastTime_ = 0;
    std::vector<uint8_t> written_;
    std::string savedText_;
    bool videoMode_ = false;
    size_t replayPosition_ = 0;
};
