#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "Classes/game/Singleton.h"

/// Records one play of a level as a JSON text, and reads such a record back.
///
/// To record, call init() and logInitMapDatas(), then checkAndAddGridStates() and logUserClicks() as the play
/// goes on, then stop() and getLevelLogStr(). Frame numbers are the caller's, and only name the entries.
class LogUserFrameInfo : public Singleton<LogUserFrameInfo> {
public:
    /// A kind of piece that has appeared, with its number in the order of appearance.
    struct BaseCandy {
        int type = 0;
        int color = 0;
        int data = 0;
        int index = 0;

        bool operator==(const BaseCandy&) const = default;
    };

    /// One cell of the board.
    struct GridState {
        /// The cell's word of the tile map while it has a tile object, and otherwise 0.
        int tile = 0;
        /// The index of the piece whose own cell this is, or -1.
        int candy = -1;
        /// It is always recorded as 0.
        int spare = 0;
        /// The position of the piece in its layer.
        float x = 0;
        float y = 0;
        /// The cell's number among those that exist, row by row.
        int ordinal = 0;

        bool operator==(const GridState&) const = default;
    };

    struct Click {
        float x = 0;
        float y = 0;
        int code = 0;
        /// What was left of each goal.
        std::vector<int> goals;
    };

    /// Forgets everything that was recorded or read.
    static void destroyInstance() { *getInstance() = {}; }
    /// Returns the number with up to seven decimals and no trailing zeros.
    static std::string float_to_string(float value);

    // ---- Recording

    /// Starts a new record, with recording on.
    void init(int level);
    /// Records which cells the board has, even while recording is off.
    void logInitMapDatas();
    /// Returns the index of that kind of piece, which is added if it is new.
    int addUsedCandy(int type, int color, int data);
    /// Records the cells that have changed since the last call. A cell with the same contents is recorded by
    /// how far its piece has fallen. Does nothing before logInitMapDatas().
    void checkAndAddGridStates(int64_t frame);
    void logUserClicks(int64_t frame, float x, float y, unsigned code);
    void pasue() { recording_ = false; }
    void resume() { recording_ = true; }
    /// Turns recording off, and closes the record with the last board, the pieces and the result.
    void stop(int64_t frame, int result);
    /// Returns the record, scrambled for the statistics server, and forgets it.
    std::string getLevelLogStr();

    // ---- Reading

    /// Reads a gzip file in the writable folder. Nothing changes if it cannot be inflated or if the name
    /// could lead out of that folder. Content that is not JSON reads as an empty record.
    void readUserLogs(const std::string& fileName);
    int getLevelId() const { return level_; }
    /// Returns 1 for each cell that exists and 0 for each hole, row by row.
    const std::vector<int>& getCellMask() const { return cellMask_; }
    /// Returns the pieces of the record that was read, by index.
    const std::vector<BaseCandy>& getReadCandies() const { return readCandies_; }
    /// These return what the record has for a frame, which stays valid until their next call. A fall reads
    /// as a cell without a piece whose y is the distance. Without a tap, only the last code is kept.
    const std::vector<GridState>& readStateByFrame(int64_t frame);
    const Click& readClickByFrame(int64_t frame);
    /// Returns 0 unless the play ended in that frame.
    int getLogResult(int64_t frame) const;

private:
    std::vector<GridState> capture();
    void addEntry(const std::string& key, const std::string& value);
    /// Returns a null value if the record that was read has no such entry.
    const nlohmann::json& findEntry(const std::string& key) const;

    /// The keys are "TYPE-COLOUR-DATA", and decide the order in the record.
    std::map<std::string, BaseCandy> usedCandies_;
    /// The board as the record has it so far.
    std::vector<GridState> recorded_;
    std::vector<int> cellMask_;
    int level_ = 0;
    bool recording_ = true;
    std::string text_;

    std::shared_ptr<const nlohmann::json> document_;
    std::vector<BaseCandy> readCandies_;
    std::vector<GridState> readStates_;
    Click readClick_;
};
