#include <algorithm>
#include <limits>
#include <optional>

#include "Classes/GameApplication.h"
#include "Classes/UI/WylMapLayer.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "benchmarks/Bench.h"
#include "engine/app/Platform.h"
#include "engine/render/Gl.h"
#include "offscreen/Surface.h"
#include "tests/tools/FreshProgress.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/PlayedLevel.h"
#include "tests/tools/SampleContent.h"

/// Takes the GL context away, as many phones do while the app is in the background, and measures how long the
/// player waits for the first picture in the next one. Images are decoded on several threads, so this is real
/// time, of which other programs take their share: the best of several losses counts.
namespace {

constexpr int losses = 9;
constexpr int level = 300;
constexpr float secondsToSettle = 4;

/// Long enough for the textures that are not on the screen to be loaded again.
constexpr int framesBetweenLosses = 60;

void drawFrame(SteppedEngine& stage) {
    stage.step();
    gl::Finish();
}

/// Returns the milliseconds from a new context to its first picture.
double loseContexts(SteppedEngine& stage) {
    double best = std::numeric_limits<double>::infinity();
    std::optional<offscreen::Surface> surface;
    for (int loss = 0; loss < losses; loss++) {
        surface.reset();
        surface.emplace(int(SteppedEngine::viewSize.width), int(SteppedEngine::viewSize.height));
        bench::require(surface->isValid() && gl::loadFromSystem(), "OpenGL ES 2");
        best = std::min(best, bench::milliseconds([&] {
                            engine::Platform::contextRecreated();
                            drawFrame(stage);
                        }));
        for (int frame = 0; frame < framesBetweenLosses; frame++)
            drawFrame(stage);
    }
    gl::unload();
    return best;
}

/// Shows a screen of a player who has come to the level, and loses the context there several times.
template <typename Show>
double measure(Show&& show) {
    const LogCapture log;
    GameApplication::setEngineSwitches();
    const FreshProgress progress;
    while (PlayerData::getInstance()->getMaxLevel() < level)
        PlayerData::getInstance()->updateMaxLevel();
    const SampleContent assets;
    SteppedEngine stage;
    game::createShaderGLProgram();
    show(stage);
    stage.step(static_cast<int>(secondsToSettle / SteppedEngine::frameSeconds));
    return loseContexts(stage);
}

void measureLevel(double& time) {
    time = measure([](SteppedEngine& stage) { PlayedLevel(stage).open(level); });
}

void measureMap(double& time) {
    time = measure([](SteppedEngine& stage) {
        game::_gameLunchShowed = true;
        game::createLevelLabelVector();
        game::_lvId = game::_heroLevelId = level;
        stage.scene()->addChild(WylMapLayer::Layer());
    });
}

void benchContext(bench::Report& report) {
    constexpr double limit = 50;
    const double inLevel = bench::inNewProcess(measureLevel);
    report.compare("first frame after a lost GL context, in a level", inLevel, limit, "ms");
    const double onMap = bench::inNewProcess(measureMap);
    report.compare("first frame after a lost GL context, on the map", onMap, limit, "ms");
}

const bench::Registration registration("context", benchContext);

}  // namespace
