// The input is one level's record, and its last bytes also choose a few taps. Whatever decodes must build a
// board that can be played, and whose cells and pieces agree when it is at rest. It need not come to rest: if
// only special pieces come in, they may go on firing each other.

#include <cstdio>
#include <cstdlib>

#include "Classes/board/level/LevelDecoder.h"
#include "Classes/board/level/LevelRepair.h"
#include "engine/base/Log.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/PlayedLevel.h"
#include "tests/tools/SampleContent.h"

namespace {

constexpr size_t taps = 4;
/// A level without a tutorial, which would refuse the taps.
constexpr int levelNumber = 100;

struct Game {
    FreshProgress progress;
    SampleContent content;
    SteppedEngine stage;
    PlayedLevel level{stage};
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::setLogSink([](int, const char*, const char*) {});
    static Game game;

    constexpr uint8_t index[] = {0, 0, 0};
    s_level_cfg record;
    std::string problem;
    if (size < taps || level_decode(1, {data, size}, index, &record, &problem) != 0)
        return -1;
    repairLevel(record);
    record.level = levelNumber;

    std::srand(1);
    game.level.open(record);
    game.level.skipIntro();
    for (size_t i = size - taps; i < size; i++) {
        game.level.tap(board::cellAt(data[i] % board::cellCount));
        game.level.wait(0.2f);
    }
    const std::string fault = game.level.waitForRest() ? game.level.findFault() : "";
    if (!fault.empty()) {
        std::fprintf(stderr, "%s\n%s\n", game.level.formatPieces().c_str(), fault.c_str());
        std::abort();
    }
    return 0;
}
