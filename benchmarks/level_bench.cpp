#include <algorithm>
#include <array>
#include <string>

#include "Classes/GameApplication.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "benchmarks/Bench.h"
#include "content/levels/LevelText.h"
#include "engine/app/Director.h"
#include "engine/render/Renderer.h"
#include "engine/texture/SpriteFrameCache.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/PlayedLevel.h"
#include "tests/tools/SampleContent.h"

/// Opens a full board on the level screen, and lets two colour bombs clear it. No GL driver is loaded, so the
/// times are our own: all of a frame up to the GL calls. They are CPU times of the main thread. Every run is
/// a new process, which has cached nothing, and plays alike, so the best time of each frame is taken.
namespace {

constexpr int runs = 7;
/// Long enough for the board to be cleared and to fill up again.
constexpr int clearFrames = 6 * 60;

struct Figures {
    double opening;
    size_t drawCalls;
    std::array<double, clearFrames> frames;
};

s_level_cfg fullBoard() {
    constexpr char row[] = "/ ? ? ? ? ? ? ? ? ? ";
    std::string text = "goals: 99 red, 99 yellow, 99 blue, 99 green ";
    for (int y = 0; y < board::rows; y++)
        text += y == 4 ? "/ ? ? ? ? @r @g ? ? ? " : row;
    return content::parseLevel(text);
}

void play(Figures& figures) {
    GameApplication::setEngineSwitches();
    const FreshProgress progress;
    const SampleContent assets;
    SteppedEngine stage;
    PlayedLevel level(stage);
    const s_level_cfg record = fullBoard();
    // The launch and the way to the map have done this much.
    game::createShaderGLProgram();
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_rainbow.plist");
    CtlGamePool::getInstance()->initPool(1);

    figures.opening = bench::threadMilliseconds([&] {
        CtlGamePool::getInstance()->initPool();
        level.open(record);
    });
    level.skipIntro();
    figures.drawCalls = engine::Director::getInstance()->getRenderer()->getDrawnBatches();

    const engine::WeakPtr<GameCandy> corner(CtlGridMap::getInstance()->getCandy(board::cellAt(0, 9)));
    figures.frames[0] = bench::threadMilliseconds([&] { level.tap(board::cellAt(4, 4)); });
    for (int frame = 1; frame < clearFrames; frame++)
        figures.frames[frame] = bench::threadMilliseconds([&] { stage.step(); });
    bench::require(!corner && figures.drawCalls > 0, "playing the level");
}

void benchLevel(bench::Report& report) {
    Figures best = bench::inNewProcess(play);
    for (int run = 1; run < runs; run++) {
        const Figures figures = bench::inNewProcess(play);
        best.opening = std::min(best.opening, figures.opening);
        for (int frame = 0; frame < clearFrames; frame++)
            best.frames[frame] = std::min(best.frames[frame], figures.frames[frame]);
    }
    report.compare("opening a level", best.opening, 100, "ms");
    report.compare("level screen at rest", static_cast<double>(best.drawCalls), 30, "draw calls");
    report.compare("slowest frame while two colour bombs clear the board",
                   *std::max_element(best.frames.begin(), best.frames.end()), 2, "ms");
}

const bench::Registration registration("level", benchLevel);

}  // namespace
