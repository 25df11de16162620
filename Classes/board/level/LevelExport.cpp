/*
 * Loads each level through CtlLevelData, packs the records into one LevelBlobs in memory, and
 * starts writing files only once the last level is encoded.
 */
#include "Classes/board/level/LevelExport.h"

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/LevelEncoder.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace {

constexpr int lastLevel = 1600;

bool write(const char* name, const std::vector<uint8_t>& bytes) {
    const engine::FileUtils* const files = engine::FileUtils::getInstance();
    const std::string path = files->getWritablePath() + name;
    const bool written = files->writeDataToFile(bytes, path);
    if (!written)
        engine::log("level_encode_process: cannot write %s", path.c_str());
    return written;
}

}  // namespace

int level_encode_process() {
    CtlLevelData* const level = CtlLevelData::getInstance();
    LevelBlobs blobs;
    for (int number = 1; number <= lastLevel; number++) {
        // append() numbers levels by position, so a level that fails ends the export: skipping it
        // would shift the later ones down by one.
        if (level->initLvMesById(number) != 0 || !blobs.append(level->getRecord())) {
            engine::log("level_encode_process: cannot encode level %d", number);
            return -1;
        }
    }
    // If the data file cannot be written, the index is not attempted.
    return write("levels.png", blobs.data) && write("levelsIndex.png", blobs.index) ? 0 : -1;
}
