/*
 * Records a level as it is played, from the starting pieces to drops, taps, boosters and timings,
 * and turns it into text that can be loaded for a replay. Each stream is a queue whose first value
 * counts the ones after it. levelStart() creates those counts only if the level is recorded, and
 * record() ignores a stream that is empty, so events that end there need no check of their own.
 * saveFile() and readDataFromData() must keep to the same order and widths.
 */
#include "Classes/board/level/CtlUserActRec.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "Classes/board/level/ByteCursor.h"
#include "Classes/board/level/LevelFormat.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace {

using level_format::Field;

// A cell fits in one byte: column 3 and row 5 give 3 + 5 * 16 = 83. The booster type sits above
// it, so type 2 on that cell gives 512 + 83 = 595, which needs a four-byte stream.
constexpr Field cellColumn{0, 4}, cellRow{4, 4}, boosterType{8, 4};
constexpr Field milliseconds{0, 28};
constexpr uint32_t maxByte = 0xff;
constexpr char endMark = '>';

Cell clampToBoard(const Cell& cell) {
    return {std::clamp<float>(cell.x, 0, board::columns - 1), std::clamp<float>(cell.y, 0, board::rows - 1)};
}

int packCell(const Cell& cell) {
    return static_cast<int>(cellColumn.put(static_cast<int>(cell.x)) | cellRow.put(static_cast<int>(cell.y)));
}

/// Returns every four bytes as a signed decimal number with a comma.
std::string toText(std::span<const uint8_t> bytes) {
    std::string text;
    for (size_t offset = 0; offset < bytes.size(); offset += 4) {
        const int size = static_cast<int>(std::min<size_t>(bytes.size() - offset, 4));
        text += std::to_string(static_cast<int32_t>(ByteCursor(bytes, offset).word(size))) + ",";
    }
    return text + endMark;
}

/// Undoes toText(). Returns nothing if the text has another form or is too long.
std::optional<std::vector<uint8_t>> parseStrToIntArray(const std::string& text) {
    std::vector<uint8_t> bytes;
    const char* const end = text.data() + std::min(text.find(endMark), text.size());
    for (const char* next = text.data(); next != end;) {
        int32_t number = 0;
        const auto [stop, error] = std::from_chars(next, end, number);
        // Each number needs its comma before the end mark, so "12,-1," passes and "12,-1" does
        // not. A number outside the signed 32-bit range fails as well.
        if (error != std::errc() || stop == end || *stop != ',' || bytes.size() == CtlUserActRec::maxBytes)
            return std::nullopt;
        putWord(bytes, number, 4);
        next = stop + 1;
    }
    return bytes;
}

}  // namespace

void CtlUserActRec::levelStart() {
    recording_ = {};
    enabled_ = game::_lvId <= lastRecordedLevel;
    if (!enabled_)
        return;
    // These zeros are the counts. A level that is not recorded has returned above with empty
    // streams, which is what makes record() skip it.
    recording_.streams.fill({0});
    lastTime_ = std::clock();
    written_.clear();
    savedText_.clear();
}

// ---- Streams

int CtlUserActRec::getWidth(int stream) {
    // The count in front is saved with the same width as the values, so a one-byte stream can hold
    // up to 255 of them.
    return stream < okTaps || stream == actionTimes || stream == outBoosters ? 4 : 1;
}

void CtlUserActRec::record(int stream, int value) {
    std::deque<uint32_t>& values = recording_.streams[stream];
    if (values.empty())
        return;
    values.front()++;
    values.push_back(getWidth(stream) == 1 ? value & maxByte : value);
}

void CtlUserActRec::recordCell(Stream stream, const Cell& cell) {
    record(stream, packCell(cell));
}

void CtlUserActRec::recordNote(Note note, int value) {
    // The narrowing matches the one in readDataFromData(), so a note reads the same before and
    // after saving: 200 is -56 in both.
    if (enabled_)
        recording_.notes[note] = int{static_cast<int8_t>(value)};
}

// A loaded stream still has its count in front, so the first pop returns that and later ones the
// values. Do not record into a stream after popping from it, since record() would then raise a
// value instead of the count.
int CtlUserActRec::pop(int stream, int fallback) {
    std::deque<uint32_t>& values = recording_.streams[stream];
    if (values.empty())
        return fallback;
    const uint32_t value = values.front();
    values.pop_front();
    return static_cast<int>(value);
}

Cell CtlUserActRec::popCell(Stream stream) {
    const int packed = pop(stream, -1);
    return packed < 0 ? board::noCell : board::cellAt(cellColumn.of(packed), cellRow.of(packed));
}

// ---- Events

int CtlUserActRec::conversionCandy(const GameCandy* candy) const {
    if (!enabled_ || !candy)
        return 0;
    return static_cast<int>(level_format::pieceCode(candy->getType(), candy->getColor(), candy->getData()));
}

void CtlUserActRec::RecordOneTileCandy(const GameCandy* candy, const Cell& cell) {
    recording_.start[board::indexOf(clampToBoard(cell))] = conversionCandy(candy);
}

int CtlUserActRec::getTileCandy(const Cell& cell) const {
    return static_cast<int>(recording_.start[board::indexOf(clampToBoard(cell))]);
}

void CtlUserActRec::recordOneDropCandy(const GameCandy* candy, int stream) {
    if (stream >= 0 && stream < dropStreamCount)
        record(firstDrops + stream, conversionCandy(candy));
}

int CtlUserActRec::popDropCandy(int stream) {
    return stream >= 0 && stream < dropStreamCount ? pop(firstDrops + stream) : 0;
}

void CtlUserActRec::recordCandyOkAction(const Cell& first, const Cell& second) {
    recordCell(okTaps, first);
    recordCell(okTaps, second);
    // One action time goes with two cells. With at most 255 values in the stream there is room for
    // 127 such actions; one more makes saveFile() refuse the recording.
    recordMoveTime(okTap);
}

void CtlUserActRec::recordCandyUnlessAction(const Cell& first, const Cell& second) {
    recordCell(unlessTaps, first);
    recordCell(unlessTaps, second);
    recordMoveTime(unlessTap);
}

void CtlUserActRec::recordOneOutBoost(char type, const Cell& cell) {
    record(outBoosters, packCell(clampToBoard(cell)) | static_cast<int>(boosterType.put(type)));
}

std::vector<int> CtlUserActRec::getOutBoost() const {
    // Until something is popped, the first element is the count and not a booster.
    return {recording_.streams[outBoosters].begin(), recording_.streams[outBoosters].end()};
}

void CtlUserActRec::recordOneInBoostAction(const Cell& cell) {
    recordCell(boosterCells, cell);
    recordMoveTime(boosterTap);
}

Cell CtlUserActRec::popBoostAction(char* next) {
    const Cell cell = popCell(boosterCells);
    *next = static_cast<char>(pop(boosterCells));
    return cell;
}

void CtlUserActRec::recordMoveTime(Action action) {
    const std::clock_t now = std::clock();
    const auto elapsed = static_cast<int>((now - lastTime_) / (CLOCKS_PER_SEC / 1000));
    lastTime_ = now;
    record(actionTimes, static_cast<int>(action | milliseconds.put(elapsed)));
    // The first value is the stream's count, not a loop.
    if (std::deque<uint32_t>& loops = recording_.streams[loopEnds]; loops.size() > 1)
        loops.back()++;
}

bool CtlUserActRec::popMoveTime(unsigned* word) {
    if (recording_.streams[actionTimes].empty())
        return false;
    *word = pop(actionTimes);
    return true;
}

// ---- Saving and loading

size_t CtlUserActRec::user_write(std::span<const uint8_t> bytes) {
    if (!enabled_)
        return 0;
    written_.insert(written_.end(), bytes.begin(), bytes.end());
    return bytes.size();
}

void CtlUserActRec::saveFile() {
    if (!enabled_)
        return;
    // Works on a copy, so a recording that does not fit leaves written_ and savedText_ unchanged.
    std::vector<uint8_t> bytes = written_;
    bool fits = true;
    for (const uint32_t code : recording_.start)
        putWord(bytes, code, 4);
    for (int stream = 0; stream < streamCount; stream++) {
        for (const uint32_t value : recording_.streams[stream]) {
            putWord(bytes, value, getWidth(stream));
            // record() cuts values to a byte, but the counts, and the loop value that
            // recordMoveTime() raises, can grow past 255 and would lose their upper bits in the
            // file.
            fits = fits && (getWidth(stream) > 1 || value <= maxByte);
        }
    }
    for (const int note : recording_.notes)
        putWord(bytes, note);
    if (!fits || bytes.size() > maxBytes) {
        engine::log("CtlUserActRec: the recording of level %d is too long to be saved", game::_lvId);
        return;
    }
    written_ = std::move(bytes);
    savedText_ += toText(written_);
}

int CtlUserActRec::readDataFromData(std::span<const uint8_t> bytes) {
    ByteCursor in(bytes, 0);
    // Filled apart from recording_, so that data that ends early leaves the current recording as
    // it was.
    Recording loaded;
    for (uint32_t& code : loaded.start)
        code = in.word(4);
    for (int stream = 0; stream < streamCount; stream++) {
        std::deque<uint32_t>& values = loaded.streams[stream];
        values.push_back(in.word(getWidth(stream)));
        // The size includes the count itself, so a count of 2 stops the loop at three elements.
        // The check for a problem ends it when a damaged count promises more than the data holds.
        while (values.size() <= values.front() && in.getProblem().empty())
            values.push_back(in.word(getWidth(stream)));
    }
    for (int& note : loaded.notes)
        note = int{static_cast<int8_t>(in.byte())};
    if (!in.getProblem().empty())
        return -1;
    recording_ = std::move(loaded);
    return 0;
}

int CtlUserActRec::readDataFromString(const std::string& text) {
    if (!enabled_)
        return 0;
    const std::optional<std::vector<uint8_t>> bytes = parseStrToIntArray(text);
    return bytes ? readDataFromData(*bytes) : -1;
}

int CtlUserActRec::readFile() {
    if (!enabled_)
        return 0;
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::string level = std::to_string(game::_lvId);
    if (!videoMode_)
        return readDataFromString(files->getStringFromFile("recTxt_" + level + ".txt"));
    const engine::ValueVector entries =
        files->getValueVectorFromFile(files->getWritablePath() + "gameVideo_level_" + level + ".plist");
    // The position moves before it is used, so this reads the entry after the current one. It
    // moves on even when the list has run out.
    return ++replayPosition_ < entries.size() ? readDataFromString(entries[replayPosition_].asString()) : -1;
}
