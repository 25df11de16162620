// Fills an empty data folder with the progress of a player who has come as far as a given level. The desktop
// program runs this in a process of its own, so that the shipped library needs no entry point for it.

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/files/FileUtils.h"
#include "engine/settings/SettingsStore.h"
#include "engine_ext/Hooks.h"

namespace {

constexpr int scorePerStar = 5000;

void winLevelsBefore(int level) {
    PlayerData* const player = PlayerData::getInstance();
    for (int id = 1; id < level; id++) {
        PlayLvMes* const record = player->getLevelMes(id);
        record->complete = true;
        record->star = 3 - id % 3;
        record->score = record->star * scorePerStar;
        player->saveLevelMes(id);
        player->updateTotalGameTimes();
        player->updateTotalSuccessTimes();
        player->updateMaxLevel();
    }
}

}  // namespace

int main(int count, char** arguments) {
    std::error_code error;
    if (count != 4 || !std::filesystem::is_empty(arguments[1], error) || error) {
        std::fputs("Usage: prepare_progress EMPTY_FOLDER LEVEL LEVEL_SET\n", stderr);
        return 2;
    }
    const int level = std::atoi(arguments[2]);
    const int levelSet = std::atoi(arguments[3]);
    if (level < 1 || level > game::_game_level_len || levelSet < 1 || levelSet > 6 || levelSet == 4) {
        std::fprintf(stderr, "The levels go from 1 to %d, in the sets 1, 2, 3, 5 and 6.\n",
                     game::_game_level_len);
        return 2;
    }

    engine::FileUtils::getInstance()->setOriginWritablePath(arguments[1]);
    installEngineHooks();
    // PlayerData has no setter for the level set, which the game never changes.
    engine::SettingsStore::getInstance()->setIntegerForKey("NewTestLevelType", levelSet);
    winLevelsBefore(level);
    return 0;
}
