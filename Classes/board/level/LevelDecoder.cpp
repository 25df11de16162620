/*
 * Turns the packed bytes of one level into an s_level_cfg. The index gives the offset at which a
 * ByteCursor starts in the data blob, and the read functions move this one cursor through the
 * record, field after field. Problems collect in the cursor and do not stop the reading, so
 * level_decode() looks for them once, after the last field, and only then hands the record over.
 * The Field constants are shared with the encoder, so a change of layout has to suit both sides.
 */
#include "Classes/board/level/LevelDecoder.h"

#include <algorithm>

#include "Classes/board/level/ByteCursor.h"
#include "Classes/board/level/LevelFormat.h"
#include "engine/base/Strings.h"

using namespace level_format;

namespace {

using Bytes = std::span<const uint8_t>;

/// Reads a count of `things`. One above the limit is a problem.
int readCount(ByteCursor& in, int limit, const char* things) {
    const int count = in.byte();
    if (count <= limit)
        return count;
    in.fail(engine::format("the record has %d %s, more than %d", count, things, limit));
    // After a failure the count becomes 0, so the caller's loop ends at once and no vector is
    // sized by a bad count.
    return 0;
}

/// Bits count from the least significant one of the first byte. Those beyond the end are 0.
bool bitAt(Bytes bytes, size_t position) {
    return position / 8 < bytes.size() && (bytes[position / 8] >> position % 8 & 1) != 0;
}

board::PerCell<uint32_t> map_decode(ByteCursor& in) {
    const int paletteBytes = in.byte();
    const Bytes palette = in.take(paletteBytes);
    const Bytes stream = in.take(readCount(in, maxStreamBytes, "bytes in a map"));
    // The indices are packed without padding, so one may straddle two bytes. A palette of 5 values
    // has 20 bytes and gives 3 bits for each index; cell 2 then takes bits 6 to 8, the top two of
    // byte 0 and the lowest of byte 1.
    const int bits = indexBits(paletteBytes);

    board::PerCell<uint32_t> cells{};
    for (size_t cell = 0; cell < cells.size(); cell++) {
        size_t entry = 0;
        for (int bit = 0; bit < bits; bit++)
            entry |= size_t{bitAt(stream, cell * bits + bit)} << bit;
        // An entry that the palette lacks reads as 0.
        cells[cell] = ByteCursor(palette, entry * 4).word(4);
    }
    return cells;
}

LevelPiece fixedPiece(uint32_t word) {
    return {static_cast<CANDY_TYPE>(pieceType.of(word)), static_cast<CANDY_COLOR>(pieceColor.of(word)),
            pieceData.of(word)};
}

LevelPiece cellPiece(uint32_t word) {
    // The word 1 asks for a rule without a number, which no level can define.
    if (word == 1)
        return {.rule = spawnRuleCount};
    // The rule bits win over the rest of the word: 0x30000000 gives rule 2, whatever type and
    // colour lie below.
    if (pieceRule.of(word) != 0)
        return {.rule = pieceRule.of(word) - 1};
    return fixedPiece(word);
}

void readHeader(ByteCursor& in, s_level_cfg& record) {
    const uint32_t header = in.word(2);
    record.level = headerLevel.of(header);
    record.dropLevel = headerDrop.of(header) != 0;
    record.timeLevel = headerTime.of(header) != 0;
    for (int& target : record.scoreTargets)
        target = static_cast<int>(in.word(2));

    const uint32_t newDrop = in.word(2);
    record.newDrop.valueA = newDropA.of(newDrop);
    record.newDrop.valueB = newDropB.of(newDrop);
    for (size_t i = 0; i < record.newDrop.flags.size(); i++)
        record.newDrop.flags[i] = newDropFlags[i].of(newDrop) != 0;
}

std::vector<s_level_cfg::Item> readItems(ByteCursor& in) {
    std::vector<s_level_cfg::Item> items(readCount(in, maxItems, "item limits"));
    for (s_level_cfg::Item& item : items) {
        item.kind = static_cast<ITEM_KIND>(in.byte());
        // The encoder writes the kind as two bytes. The upper one is skipped here, or the limits
        // would be read one byte too early.
        in.take(1);
        const uint32_t word = in.word(2);
        item.limits = {itemMinimum.of(word), itemMaximum.of(word), itemInterval.of(word)};
    }
    return items;
}

std::vector<s_portal> readPortals(ByteCursor& in) {
    std::vector<s_portal> portals(readCount(in, maxPortals, "portals"));
    for (s_portal& portal : portals) {
        const uint32_t word = in.word(2);
        portal.entrance = board::cellAt(entranceColumn.of(word), entranceRow.of(word));
        portal.exit = board::cellAt(exitColumn.of(word), exitRow.of(word));
    }
    // The visibility bits follow the last portal, rounded up to whole bytes: 9 portals take 2
    // bytes.
    const Bytes visible = in.take((portals.size() + 7) / 8);
    for (size_t i = 0; i < portals.size(); i++)
        portals[i].visible = bitAt(visible, i);
    return portals;
}

std::vector<s_level_cfg::RuleGroup> readRules(ByteCursor& in) {
    std::vector<s_level_cfg::RuleGroup> groups(readCount(in, maxRuleGroups, "rules"));
    for (s_level_cfg::RuleGroup& group : groups) {
        // The low half is the rule's index and the high half its number of entries: 0x32 is rule 2
        // with 3 entries. Four bits cap that number at 15, so it needs no limit check.
        const uint32_t header = in.word(1);
        group.index = groupRule.of(header);
        group.entries.resize(groupSize.of(header));
        for (s_drop_candy_mes& entry : group.entries) {
            entry.type = static_cast<CANDY_TYPE>(in.byte());
            entry.color = static_cast<CANDY_COLOR>(in.byte());
            entry.weight = static_cast<int>(in.word(2));
            entry.data = static_cast<int>(in.word(4));
        }
    }
    return groups;
}

std::vector<s_spawn_tile> readSpawnTiles(ByteCursor& in) {
    std::vector<s_spawn_tile> tiles(readCount(in, maxSpawnTiles, "spawn cells"));
    for (s_spawn_tile& tile : tiles) {
        const int row = in.byte();
        const int column = in.byte();
        const uint32_t word = in.word(2);
        tile = {board::cellAt(column, row), spawnRule.of(word), spawnWeight.of(word)};
    }
    return tiles;
}

std::vector<LevelPiece> readHat(ByteCursor& in) {
    // The count is in bytes, four for each piece, so 12 gives 3 pieces.
    std::vector<LevelPiece> hat(readCount(in, maxHatBytes, "bytes in the hat list") / 4);
    for (LevelPiece& piece : hat) {
        piece = fixedPiece(in.word(4));
        piece.data = 0;
    }
    return hat;
}

// No field has a tag or an offset of its own, so the order of these calls is the format. Swapping
// two of them would misread what follows.
s_level_cfg readRecord(ByteCursor& in) {
    s_level_cfg record;
    readHeader(in, record);
    record.items = readItems(in);
    record.tiles = map_decode(in);
    const board::PerCell<uint32_t> pieces = map_decode(in);
    std::transform(pieces.begin(), pieces.end(), record.pieces.begin(), cellPiece);
    record.portals = readPortals(in);
    record.rules = readRules(in);
    record.spawnTiles = readSpawnTiles(in);
    record.moveLimit = in.byte();
    for (LevelGoal& goal : record.goals) {
        goal.kind = static_cast<WIN_CANDY>(in.byte());
        goal.count = in.byte();
    }
    record.hat = readHat(in);
    return record;
}

std::vector<uint8_t> readWhole(std::FILE* file) {
    std::vector<uint8_t> bytes;
    if (std::fseek(file, 0, SEEK_SET) != 0)
        return bytes;
    for (int byte = std::getc(file); byte != EOF; byte = std::getc(file))
        putWord(bytes, byte);
    return bytes;
}

}  // namespace

int level_decode(int level, Bytes data, Bytes index, s_level_cfg* record, std::string* problem) {
    // Level 0 would pass the second test and make the offset below wrap around, so the first test
    // is needed. An incomplete entry at the end does not count: 7 bytes index 2 levels.
    if (level < 1 || static_cast<size_t>(level) > index.size() / indexEntryBytes) {
        *problem = "the index has no entry for it";
        return -1;
    }
    ByteCursor in(data,
                  ByteCursor(index, static_cast<size_t>(level - 1) * indexEntryBytes).word(indexEntryBytes));
    s_level_cfg decoded = readRecord(in);
    if (!in.getProblem().empty()) {
        *problem = in.getProblem();
        return -1;
    }
    *record = std::move(decoded);
    return 0;
}

int level_decode(int level, std::FILE* data, std::FILE* index, s_level_cfg* record, std::string* problem) {
    // The temporary vectors live until the call returns. That is enough, as the record keeps no
    // span into them.
    return level_decode(level, readWhole(data), readWhole(index), record, problem);
}
