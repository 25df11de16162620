#include <algorithm>
#include <array>
#include <string>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/GameApplication.h"
#include "Classes/UI/dialogs/LyGameWin.h"
#include "Classes/UI/dialogs/LySettings.h"
#include "Classes/board/CtlGameScore.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/game.h"
#include "benchmarks/Bench.h"
#include "content/levels/LevelText.h"
#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/render/Renderer.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/localization/LocalizationHooks.h"
#include "engine_ext/localization/LocalizationMgrV2.h"
#include "tests/tools/FindNodes.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/PlayedLevel.h"
#include "tests/tools/SampleContent.h"

/// Opens levels on the level screen, and measures the frames after something happens for the first time. No
/// GL driver is loaded, so the times are our own: all of a frame up to the GL calls. They are CPU times of
/// the main thread. Every run is a new process, which has cached nothing, and plays alike, so the best time
/// of each frame is taken.
namespace {

constexpr int runs = 7;
/// Long enough for a board to be cleared and to fill up again.
constexpr int frameCount = 6 * 60;

struct Times {
    double opening;
    size_t drawCalls;
    std::array<double, frameCount> frames;
};

/// Returns a board of ten rows, all of them `row` but for the one in the middle.
s_level_cfg boardOf(const std::string& row, const std::string& middle) {
    std::string text = "goals: 99 red, 99 yellow, 99 blue, 99 green ";
    for (int y = 0; y < board::rows; y++)
        text += "/ " + (y == 4 ? middle : row);
    return content::parseLevel(text);
}

/// Measures the frame in which `begin` is called, and those after it.
void play(const s_level_cfg& record, void (*begin)(PlayedLevel&), Times& times) {
    const LogCapture log;
    GameApplication::setEngineSwitches();
    installLocalizationHooks();
    const FreshProgress progress;
    const SampleContent assets;
    SteppedEngine stage;
    PlayedLevel level(stage);
    // The launch and the way to the map have done this much.
    game::createShaderGLProgram();
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_rainbow.plist");
    CtlGamePool::getInstance()->initPool(1);

    times.opening = bench::threadMilliseconds([&] {
        CtlGamePool::getInstance()->initPool();
        level.open(record);
    });
    level.skipIntro();
    times.drawCalls = engine::Director::getInstance()->getRenderer()->getDrawnBatches();

    auto next = times.frames.begin();
    stage.onFrameEnd = [&](double milliseconds) { *next++ = milliseconds; };
    begin(level);
    stage.step(static_cast<int>(times.frames.end() - next));
    stage.onFrameEnd = nullptr;
}

void tapMiddle(PlayedLevel& level) {
    level.tap(board::cellAt(4, 4));
}

void fireColorBomb(Times& times) {
    play(boardOf("? ? ? ? ? ? ? ? ?", "? ? ? ? @r ? ? ? ?"), tapMiddle, times);
    bench::require(CtlGameScore::getInstance()->getScore() > 0, "the colour bomb");
}

void clearBoard(Times& times) {
    play(boardOf("? ? ? ? ? ? ? ? ?", "? ? ? ? @r @g ? ? ?"), tapMiddle, times);
    bench::require(CtlGameScore::getInstance()->getScore() > 0, "clearing the board");
}

/// Nearly every piece is a skeleton of its own.
void animateFigures(Times& times) {
    play(boardOf("M3 BAG C3 SHROOM E2 CANDLE HIVEr GHOST F", "M3 BAG C3 r r CANDLE HIVEr GHOST F"), tapMiddle,
         times);
    bench::require(CtlGameScore::getInstance()->getScore() > 0, "the move among the figures");
}

void win(Times& times) {
    static bool isShown = false;
    const auto begin = [](PlayedLevel&) {
        engine::performOnMainThread([] {
            game::_lyGame->recordWin(0, 3);
            game::_lyGame->onGameWin(3);
            isShown = findNode<LyGameWin>(game::_lyGame.get()) != nullptr;
        });
    };
    play(boardOf("? ? ? ? ? ? ? ? ?", "? ? ? ? ? ? ? ? ?"), begin, times);
    bench::require(isShown, "the win dialog");
}

/// Their texts are Japanese: those take the longest, since the phone's fonts are searched for each sign.
void openSettings(Times& times) {
    static bool isShown = false;
    const auto begin = [](PlayedLevel&) {
        engine::performOnMainThread([] {
            auto* const button = game::_lyGame->getMember<QCoreBtn>("btnSetting");
            button->_cbOnClick(button, button->getTag());
            isShown = findNode<LySettings>(engine::Director::getInstance()->getRunningScene()) != nullptr;
        });
    };
    LocalizationMgrV2::getInstance()->setCurrentLanguageCode("ja");
    play(boardOf("? ? ? ? ? ? ? ? ?", "? ? ? ? ? ? ? ? ?"), begin, times);
    bench::require(isShown, "the settings");
}

Times measure(void (*scene)(Times&)) {
    Times best = bench::inNewProcess(scene);
    for (int run = 1; run < runs; run++) {
        const Times times = bench::inNewProcess(scene);
        best.opening = std::min(best.opening, times.opening);
        for (int frame = 0; frame < frameCount; frame++)
            best.frames[frame] = std::min(best.frames[frame], times.frames[frame]);
    }
    return best;
}

void benchLevel(bench::Report& report) {
    constexpr std::pair<const char*, void (*)(Times&)> scenes[] = {
        {"slowest frame of the first colour bomb", fireColorBomb},
        {"slowest frame while two colour bombs clear the board", clearBoard},
        {"slowest frame on a board full of figures", animateFigures},
        {"slowest frame of the win dialog", win},
        {"slowest frame of the settings", openSettings},
    };
    double opening = 0;
    for (const auto& [name, scene] : scenes) {
        const Times times = measure(scene);
        opening = std::max(opening, times.opening);
        report.compare(name, *std::max_element(times.frames.begin(), times.frames.end()), 2, "ms");
        if (scene == clearBoard)
            report.compare("level screen at rest", static_cast<double>(times.drawCalls), 30, "draw calls");
    }
    report.compare("opening a level", opening, 100, "ms");
}

const bench::Registration registration("level", benchLevel);

}  // namespace
