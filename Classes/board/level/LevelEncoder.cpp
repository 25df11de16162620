/*
 * Packs a level record into the bytes that level_decode() reads, and joins such records into a
 * level set. level_encode() calls the put functions in the order in which the decoder reads, each
 * appending to the same buffer. LevelBlobs::append() notes in the index where the record will
 * begin and then adds the record to the data, so a level's number in the set is its position in
 * the index, whatever the record's own level field says.
 */
#include "Classes/board/level/LevelEncoder.h"

#include <algorithm>

#include "Classes/board/level/ByteCursor.h"
#include "Classes/board/level/LevelFormat.h"

using namespace level_format;

namespace {

using Bytes = std::vector<uint8_t>;

/// Packs bits, from the least significant one of the first byte on.
Bytes pack(const std::vector<bool>& bits) {
    // The size is rounded up and the spare bits stay 0: 10 bits fill 2 bytes.
    Bytes bytes((bits.size() + 7) / 8);
    for (size_t i = 0; i < bits.size(); i++)
        bytes[i / 8] |= bits[i] ? 1 << i % 8 : 0;
    return bytes;
}

void putBytes(Bytes& out, const Bytes& bytes) {
    out.insert(out.end(), bytes.begin(), bytes.end());
}

/// Returns false if the map has too many different values.
bool map_encode(Bytes& out, const board::PerCell<uint32_t>& cells) {
    // The palette's length is stored in one byte: 63 values take 252 bytes, while 64 would need
    // 256.
    constexpr size_t maxValues = 63;
    std::vector<uint32_t> palette;
    std::vector<size_t> entries;
    for (const uint32_t value : cells) {
        // For a new value find() gives the palette's size, which is the very index that the value
        // gets when it is appended below. The values 7, 7, 9 give the entries 0, 0, 1.
        entries.push_back(std::find(palette.begin(), palette.end(), value) - palette.begin());
        if (entries.back() == palette.size())
            palette.push_back(value);
    }
    if (palette.size() > maxValues)
        return false;

    const int paletteBytes = static_cast<int>(palette.size()) * 4;
    putWord(out, paletteBytes);
    for (const uint32_t value : palette)
        putWord(out, value, 4);
    std::vector<bool> bits;
    for (const size_t entry : entries) {
        for (int bit = 0; bit < indexBits(paletteBytes); bit++)
            bits.push_back((entry >> bit & 1) != 0);
    }
    const Bytes stream = pack(bits);
    putWord(out, stream.size());
    putBytes(out, stream);
    return true;
}

// Adding one keeps 0 free for fixed pieces, so rule 0 becomes 0x10000000. A cell that was read
// from the word 1 has rule 8 and is written as 0x90000000, which reads back as rule 8 too.
uint32_t wordOf(const LevelPiece& piece) {
    return piece.isRandom() ? pieceRule.put(piece.rule + 1) : pieceCode(piece.type, piece.color, piece.data);
}

void putHeader(Bytes& out, const s_level_cfg& record) {
    putWord(
        out,
        headerLevel.put(record.level) | headerDrop.put(record.dropLevel) | headerTime.put(record.timeLevel),
        2);
    for (const int target : record.scoreTargets)
        putWord(out, target, 2);
    uint32_t newDrop = newDropA.put(record.newDrop.valueA) | newDropB.put(record.newDrop.valueB);
    for (size_t i = 0; i < record.newDrop.flags.size(); i++)
        newDrop |= newDropFlags[i].put(record.newDrop.flags[i]);
    putWord(out, newDrop, 2);
}

void putItems(Bytes& out, const std::vector<s_level_cfg::Item>& items) {
    putWord(out, items.size());
    for (const auto& [kind, limits] : items) {
        putWord(out, kind, 2);
        putWord(out,
                itemMinimum.put(limits.minimum) | itemMaximum.put(limits.maximum) |
                    itemInterval.put(limits.interval),
                2);
    }
}

void putPortals(Bytes& out, const std::vector<s_portal>& portals) {
    const auto placeOf = [](const Cell& cell, Field column, Field row) {
        return column.put(static_cast<int>(cell.x)) | row.put(static_cast<int>(cell.y));
    };
    putWord(out, portals.size());
    std::vector<bool> visible;
    for (const s_portal& portal : portals) {
        putWord(
            out,
            placeOf(portal.entrance, entranceColumn, entranceRow) | placeOf(portal.exit, exitColumn, exitRow),
            2);
        visible.push_back(portal.visible);
    }
    putBytes(out, pack(visible));
}

void putRules(Bytes& out, const std::vector<s_level_cfg::RuleGroup>& groups) {
    putWord(out, groups.size());
    for (const auto& [index, entries] : groups) {
        // The count has four bits, so a group must have at most 15 entries to be read back.
        putWord(out, groupRule.put(index) | groupSize.put(static_cast<int>(entries.size())));
        for (const s_drop_candy_mes& entry : entries) {
            putWord(out, entry.type);
            putWord(out, entry.color);
            putWord(out, entry.weight, 2);
            putWord(out, entry.data, 4);
        }
    }
}

void putSpawnTiles(Bytes& out, const std::vector<s_spawn_tile>& tiles) {
    putWord(out, tiles.size());
    for (const s_spawn_tile& tile : tiles) {
        putWord(out, tile.pos.y);
        putWord(out, tile.pos.x);
        putWord(out, spawnRule.put(tile.rule) | spawnWeight.put(tile.weight), 2);
    }
}

}  // namespace

std::vector<uint8_t> level_encode(const s_level_cfg& record) {
    Bytes out;
    putHeader(out, record);
    putItems(out, record.items);
    board::PerCell<uint32_t> pieces{};
    std::transform(record.pieces.begin(), record.pieces.end(), pieces.begin(), wordOf);
    // A failure discards what was written so far. The header alone takes some bytes, so append()
    // can tell a failure by the empty result.
    if (!map_encode(out, record.tiles) || !map_encode(out, pieces))
        return {};
    putPortals(out, record.portals);
    putRules(out, record.rules);
    putSpawnTiles(out, record.spawnTiles);
    putWord(out, record.moveLimit);
    for (const LevelGoal& goal : record.goals) {
        putWord(out, goal.kind);
        putWord(out, goal.count);
    }
    putWord(out, record.hat.size() * 4);
    for (const LevelPiece& piece : record.hat)
        putWord(out, wordOf(piece), 4);
    return out;
}

bool LevelBlobs::append(const s_level_cfg& record) {
    const Bytes bytes = level_encode(record);
    // An offset has to fit three bytes, so a record can begin at 16777215 at the latest. Both
    // tests come before the first write, which keeps index and data in step after a failure.
    if (bytes.empty() || data.size() >> 8 * indexEntryBytes != 0)
        return false;
    // The size of the data before the record is added is the record's offset, so this has to
    // precede putBytes().
    putWord(index, data.size(), indexEntryBytes);
    putBytes(data, bytes);
    return true;
}
