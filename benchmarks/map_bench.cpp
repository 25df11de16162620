#include <cstdio>
#include <cstdlib>
#include <memory>
#include <vector>

#include "Classes/GameApplication.h"
#include "Classes/UI/WylMapLayer.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "benchmarks/Bench.h"
#include "engine/app/Director.h"
#include "engine/app/View.h"
#include "engine/events/EventDispatcher.h"
#include "engine/render/Gl.h"
#include "engine/scene/Scene.h"
#include "engine/settings/SettingsStore.h"
#include "offscreen/Context.h"
#include "tests/tools/SampleContent.h"

/// Compares a frame of scrolling the map around level 1,600 with one around level 10. The player has two
/// stars on every passed level, and has scrolled over all of them before. The measure is the CPU time of the
/// drawing thread, and the two maps take turns, so that a busy machine slows both alike.
namespace {

using namespace engine;
using TouchPhase = EventDispatcher::TouchPhase;

/// Few pixels keep the software driver from taking most of the time.
constexpr int screenWidth = 80;
constexpr int screenHeight = 142;
/// One drag goes this many frames down the map, twice as many up, and back to where it began.
constexpr int reach = 30;
constexpr float pointsPerFrame = 40;
constexpr int turns = 30;

void drawFrame() {
    Director::getInstance()->mainLoop(1.0f / 60);
    gl::Finish();
}

void showMapAt(int level) {
    SettingsStore::setBackendFactory(nullptr);
    PlayerData* const player = PlayerData::getInstance();
    std::destroy_at(player);
    std::construct_at(player);
    for (int passed = 1; passed < level; passed++) {
        player->getLevelMes(passed)->star = 2;
        player->updateMaxLevel();
    }
    game::_lvId = game::_heroLevelId = level;
    WylMapLayer* const screen = WylMapLayer::Layer();
    if (!screen) {
        std::fputs("map bench: the map cannot be loaded\n", stderr);
        std::exit(2);
    }
    Director::getInstance()->getRunningScene()->addChild(screen);
    for (int seen = 1; seen <= level; seen++)
        screen->getLyMap()->setOffsetToLevel(seen);
    drawFrame();
}

void drag() {
    EventDispatcher* const events = Director::getInstance()->getEventDispatcher();
    Vec2 finger(20, 500);
    events->dispatchTouch(0, TouchPhase::Began, finger);
    for (int frame = 0; frame < 4 * reach; frame++) {
        finger.y += frame < reach || frame >= 3 * reach ? pointsPerFrame : -pointsPerFrame;
        events->dispatchTouch(0, TouchPhase::Moved, finger);
        drawFrame();
    }
    events->cancelAllTouches();
}

double frameMillisecondsAt(int level) {
    showMapAt(level);
    drag();
    const double time = bench::threadMilliseconds(drag) / (4 * reach);
    Director::getInstance()->getRunningScene()->removeAllChildren();
    return time;
}

void benchMap(bench::Report& report) {
    const offscreen::Context context(screenWidth, screenHeight);
    Director::getInstance()->setView(View::create({screenWidth, screenHeight}));
    Director::getInstance()->getView()->setDesignResolutionSize(640, 1136, ResolutionPolicy::FixedHeight);
    Director::getInstance()->runWithScene(Scene::create());
    drawFrame();
    GameApplication::setEngineSwitches();
    const SampleContent assets;
    game::_gameLunchShowed = true;
    game::createLevelLabelVector();

    std::vector<double> early, late;
    for (int turn = 0; turn < turns; turn++) {
        early.push_back(frameMillisecondsAt(10));
        late.push_back(frameMillisecondsAt(1600));
    }
    report.compare("map frame at level 1,600 against level 10", bench::median(late), bench::median(early),
                   "ms", 1.2);
    Director::getInstance()->setView(nullptr);
}

const bench::Registration registration("map", benchMap);

}  // namespace
