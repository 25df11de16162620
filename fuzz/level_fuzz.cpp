// The input is one level's record. Whatever of it decodes must be a level that the spawn rules can serve.

#include <cstdlib>

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/CtlSpawnRate.h"
#include "Classes/board/level/LevelDecoder.h"
#include "Classes/board/level/LevelRepair.h"

namespace {

void require(bool condition) {
    if (!condition)
        std::abort();
}

// Both ends of each range count as valid, so a piece of type and colour NONE passes. Data may be
// zero but not negative.
void checkPiece(const LevelPiece& piece) {
    require(piece.type >= CANDY_TYPE_NONE && piece.type <= CANDY_TYPE_SUPER_BIG);
    require(piece.color >= CANDY_COLOR_NONE && piece.color <= CANDY_COLOR_SILVER && piece.data >= 0);
}

// Needs a level loaded by setLevelData(). A random piece is a request rather than a candy, so the
// check is on what its rule draws. A drop is drawn for each cell, even one whose first piece is
// fixed.
void drawPieces(const CtlLevelData& level) {
    CtlSpawnRate* const spawn = CtlSpawnRate::getInstance();
    spawn->init();
    for (int index = 0; index < board::cellCount; index++) {
        const Cell cell = board::cellAt(index);
        const LevelPiece piece = level.getCandyAt(cell);
        checkPiece(piece.isRandom() ? spawn->drawInitCandy(piece.rule) : piece);
        checkPiece(spawn->drawDropCandy(cell));
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    constexpr uint8_t index[] = {0, 0, 0};
    s_level_cfg record;
    std::string problem;
    // The input also serves as a hostile index.
    level_decode(2, {data, size}, {data, size}, &record, &problem);
    // Zero means that the record decoded. Repair and drawing run on nothing else.
    if (level_decode(1, {data, size}, index, &record, &problem) != 0)
        return 0;

    repairLevel(record);
    // Repair has to settle in one pass: repairing a copy again must change nothing.
    s_level_cfg repairedTwice = record;
    repairLevel(repairedTwice);
    require(repairedTwice == record);

    CtlLevelData* const level = CtlLevelData::getInstance();
    level->setLevelData(record);
    require(level->getWinCondition().size() <= record.goals.size());
    for (const s_portal& portal : level->getPortals())
        require(record.hasCell(portal.entrance) && record.hasCell(portal.exit));
    // The same seed for each input makes draws from std::rand repeat when a failure is replayed.
    std::srand(1);
    drawPieces(*level);
    return 0;
}
