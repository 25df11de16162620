/*
 * Turns one play of a level into the text of a JSON object, and looks entries up again in such an
 * object read from a file. Each capture of the board is compared with recorded_, so a frame's
 * entry holds just the cells that differ. Keys are a frame number and a letter: G for cells, C for
 * a click, E for the result. init() opens the object, each addEntry() leaves a comma, and stop()
 * turns the last comma into the closing brace. Reading and recording share level_ and cellMask_,
 * so reading a file replaces what a running recording uses.
 */
#include "Classes/UI/level/LogUserFrameInfo.h"

#include <algorithm>
#include <limits>
#include <nlohmann/json.hpp>
#include <utility>

#include "Classes/DarvCore/QS.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/base/Inflate.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

using nlohmann::json;
using std::to_string;

namespace {

using GridState = LogUserFrameInfo::GridState;

// formatCell() and formatChange() must both write this many bars for a cell, since
// readStateByFrame() steps through the pieces in strides of it.
constexpr size_t fieldsPerCell = 6;
constexpr size_t largestRecord = 64 << 20;

/// Returns the cell's six fields. With `brief`, those that have their default value are left empty.
std::string formatCell(const GridState& state, bool brief) {
    const auto field = [brief](const std::string& text, bool isDefault) {
        return (brief && isDefault ? "" : text) + "|";
    };
    // The ordinal is written in both forms because it tells which cell the rest belongs to. Cell 5
    // with candy 2, x 35.5 and zeros elsewhere gives 5||2||35.5|| in brief and 5|0|2|0|35.5|0| in
    // full.
    return field(to_string(state.ordinal), false) + field(to_string(state.tile), state.tile == 0) +
           field(to_string(state.candy), state.candy == -1) +
           field(to_string(state.spare), state.spare == 0) +
           field(LogUserFrameInfo::float_to_string(state.x), state.x == 0) +
           field(LogUserFrameInfo::float_to_string(state.y), state.y == 0);
}

std::string formatChange(const GridState& before, const GridState& now) {
    if (before.tile != now.tile || before.candy != now.candy || before.spare != now.spare)
        return formatCell(now, true);
    // Five bars after the ordinal put the distance in the y field and leave the candy empty, which
    // reads back as -1. A piece of cell 5 that goes from y 200 to y 164.5 gives 5|||||35.5|.
    return to_string(now.ordinal) + "|||||" + LogUserFrameInfo::float_to_string(before.y - now.y) + "|";
}

std::string formatBoard(const std::vector<GridState>& states) {
    std::string text;
    for (const GridState& state : states)
        text += formatCell(state, false);
    return text;
}

/// Returns 0 for anything but a number that the type can hold.
template <typename T>
T toNumber(const json& value) {
    const double number = value.is_number() ? value.get<double>() : 0;
    // The range is tested before the cast, since converting a double that an int cannot hold is
    // undefined. For an int, 3000000000 becomes 0 and 2.9 becomes 2.
    const bool fits = number >= std::numeric_limits<T>::lowest() && number <= std::numeric_limits<T>::max();
    return fits ? static_cast<T>(number) : 0;
}

/// Returns the values of an array, and none for anything else.
std::vector<int> toIntegers(const json& value) {
    std::vector<int> integers;
    for (size_t i = 0; value.is_array() && i < value.size(); i++)
        integers.push_back(toNumber<int>(value[i]));
    return integers;
}

}  // namespace

std::string LogUserFrameInfo::float_to_string(float value) {
    std::string text = engine::format("%.7f", value);
    // The decimal point stops the search, so zeros of the whole part stay: 100.0000000 becomes
    // 100. and then 100.
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.'))
        text.pop_back();
    return text;
}

// ---- Recording

void LogUserFrameInfo::init(int level) {
    level_ = level;
    usedCandies_.clear();
    recorded_.clear();
    cellMask_.clear();
    readCandies_.clear();
    readStates_.clear();
    recording_ = true;
    text_ = "{";
    addEntry("LevleID", to_string(level));
}

// The value goes in as it stands, so it must already be valid JSON. Callers add the quotes around
// text themselves.
void LogUserFrameInfo::addEntry(const std::string& key, const std::string& value) {
    text_ += '"' + key + "\":" + value + ',';
}

void LogUserFrameInfo::logInitMapDatas() {
    cellMask_.clear();
    for (int index = 0; index < board::cellCount; index++)
        cellMask_.push_back(CtlGridMap::getInstance()->getCtlGrid(board::cellAt(index)) ? 1 : 0);
    addEntry("InitGrid", json(cellMask_).dump());
}

int LogUserFrameInfo::addUsedCandy(int type, int color, int data) {
    // The index is the size before insertion. emplace() leaves an existing key alone and returns
    // its element, so with four kinds known, a repeated one keeps its old index and the new 4 is
    // dropped.
    const BaseCandy candy{type, color, data, static_cast<int>(usedCandies_.size())};
    return usedCandies_.emplace(engine::format("%d-%d-%d", type, color, data), candy).first->second.index;
}

std::vector<GridState> LogUserFrameInfo::capture() {
    const CtlGridMap* const map = CtlGridMap::getInstance();
    std::vector<GridState> states;
    for (int index = 0; index < std::min<int>(board::cellCount, std::ssize(cellMask_)); index++) {
        if (cellMask_[index] != 1)
            continue;
        const Cell cell = board::cellAt(index);
        // Holes get no number: with a mask of 1, 0, 1 the third cell has ordinal 1.
        GridState state{.ordinal = static_cast<int>(states.size())};
        if (const GameTile* const tile = map->getTile(cell); tile && tile->getFirtTileObj())
            state.tile = static_cast<int>(CtlLevelData::getInstance()->getTileAt(cell));
        if (const GameCandy* const candy = map->getCandy(cell); candy && candy->getLogicPos() == cell) {
            state.candy = addUsedCandy(candy->getType(), candy->getColor(), candy->getData());
            state.x = candy->getPositionX();
            state.y = candy->getPositionY();
        }
        states.push_back(state);
    }
    return states;
}

void LogUserFrameInfo::checkAndAddGridStates(int64_t frame) {
    if (!recording_)
        return;
    // The new board becomes the base of the next comparison. After init() the old one is empty, so
    // the first call writes each cell in full.
    const std::vector<GridState> before = std::exchange(recorded_, capture());
    std::string cells;
    for (size_t i = 0; i < recorded_.size(); i++) {
        if (i >= before.size())
            cells += formatCell(recorded_[i], false);
        else if (before[i] != recorded_[i])
            cells += formatChange(before[i], recorded_[i]);
    }
    if (!cells.empty())
        addEntry(to_string(frame) + "G", '"' + cells + '"');
}

void LogUserFrameInfo::logUserClicks(int64_t frame, float x, float y, unsigned code) {
    if (!recording_)
        return;
    std::string values = float_to_string(x) + ',' + float_to_string(y) + ',' + to_string(code);
    for (const int left : CtlWinCondition::getInstance()->getConditionNumArray())
        values += ',' + to_string(left);
    addEntry(to_string(frame) + "C", '[' + values + ']');
}

void LogUserFrameInfo::stop(int64_t frame, int result) {
    recording_ = false;
    addEntry(to_string(frame) + "G", '"' + formatBoard(recorded_) + '"');
    json candies = json::array();
    // The map runs in the order of its text keys, so 10-0-0 comes before 2-0-0. Each piece
    // therefore carries its index.
    for (const auto& [key, candy] : usedCandies_)
        candies.push_back({candy.index, candy.type, candy.color, candy.data});
    addEntry("UsedCandys", candies.dump());
    addEntry(to_string(frame) + "E", to_string(result));
    text_.back() = '}';
}

std::string LogUserFrameInfo::getLevelLogStr() {
    return GameToolNet::getInstance()->encrypt(std::exchange(text_, {}));
}

// ---- Reading

void LogUserFrameInfo::readUserLogs(const std::string& fileName) {
    if (fileName.starts_with('/') || fileName.find("..") != std::string::npos) {
        engine::log("A play record must be in the writable folder: %s", fileName.c_str());
        return;
    }
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::vector<uint8_t> packed = files->getDataFromFile(files->getWritablePath() + fileName);
    const auto text = engine::inflateBytes(packed.data(), packed.size(), largestRecord);
    if (!text) {
        engine::log("The play record %s cannot be inflated", fileName.c_str());
        return;
    }
    // With false as the last argument, bad JSON gives a discarded value instead of an exception.
    // It is no object, so findEntry() returns null for each key.
    document_ = std::make_shared<const json>(json::parse(*text, nullptr, false));
    level_ = toNumber<int>(findEntry("LevleID"));
    cellMask_ = toIntegers(findEntry("InitGrid"));

    readCandies_.clear();
    const json& candies = findEntry("UsedCandys");
    for (const json& entry : candies) {
        const std::vector<int> values = toIntegers(entry);
        // An entry is index, type, color and data: [2,1,3,0] becomes type 1, color 3, data 0 and
        // index 2. Entries that are skipped leave a gap, so a piece's position in readCandies_ may
        // differ from its index.
        if (values.size() >= 4 && values[0] >= 0 && std::cmp_less(values[0], candies.size()))
            readCandies_.push_back({values[1], values[2], values[3], values[0]});
    }
    std::stable_sort(readCandies_.begin(), readCandies_.end(),
                     [](const BaseCandy& a, const BaseCandy& b) { return a.index < b.index; });
}

const json& LogUserFrameInfo::findEntry(const std::string& key) const {
    // The value is static so that a reference to it can be returned.
    static const json none;
    return document_ && document_->contains(key) ? (*document_)[key] : none;
}

const std::vector<GridState>& LogUserFrameInfo::readStateByFrame(int64_t frame) {
    const json& entry = findEntry(to_string(frame) + "G");
    const std::string text = entry.is_string() ? entry.get<std::string>() : "";
    const std::vector<std::string> fields = QS::split1(text, "|");
    const std::vector<int> integers = QS::split2Int(text, "|");
    const std::vector<float> numbers = QS::split2float(text, "|");
    readStates_.clear();
    // Each field ends with a bar, so the last piece of the text belongs to no cell.
    for (size_t i = 0; i + fieldsPerCell < fields.size(); i += fieldsPerCell) {
        // Two cells make 12 bars and 13 pieces, so i takes the values 0 and 6. An empty candy
        // field must become -1, as 0 is the index of a piece.
        readStates_.push_back({.tile = integers[i + 1],
                               .candy = fields[i + 2].empty() ? -1 : integers[i + 2],
                               .spare = integers[i + 3],
                               .x = numbers[i + 4],
                               .y = numbers[i + 5],
                               .ordinal = integers[i]});
    }
    return readStates_;
}

const LogUserFrameInfo::Click& LogUserFrameInfo::readClickByFrame(int64_t frame) {
    const json& entry = findEntry(to_string(frame) + "C");
    const std::vector<int> values = toIntegers(entry);
    // Without a click the old code is copied into the new value before the assignment. x and y are
    // read from the entry itself, since toIntegers() would cut off their decimals.
    if (values.size() < 3)
        readClick_ = {0, 0, readClick_.code, {}};
    else
        readClick_ = {toNumber<float>(entry[0]), toNumber<float>(entry[1]), values[2],
                      std::vector<int>(values.begin() + 3, values.end())};
    return readClick_;
}

int LogUserFrameInfo::getLogResult(int64_t frame) const {
    return toNumber<int>(findEntry(to_string(frame) + "E"));
}
