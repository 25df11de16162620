/*
 * Covers the running scene, takes out the screen beneath and builds the map or the level in its
 * place. When the "in" animation is over, removeOldScreen() runs first and onLoadEnd() then starts
 * timers for the build and, if still due, the preloads. Each of these reports to finishStep(), and
 * quitOut() plays "out" once enough have done so. game::_isFinishPreLoad carries the state of the
 * preloads from one loading screen to the next.
 */
#include "Classes/UI/WylLoading.h"

#include <string>
#include <vector>

#include "Classes/DarvCore/ScreenLayout.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylGameLayer.h"
#include "Classes/UI/WylMapLayer.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/PreloadLists.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/audio/AudioEngine.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/scene/Scene.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"

using engine::Node;

namespace {

constexpr int aboveEverything = 99999;
constexpr int tipCount = 6;
/// The time between removing the old screen and building the new one.
constexpr float buildDelay = 0.26666668f;
constexpr char keyBuild[] = "WylLoading_onLoadEnd";

/// The map needs its screen and its resources; a level needs its screen, its pools and its sounds.
constexpr int mapSteps = 2;
constexpr int levelSteps = 3;

/// The loading screen that has yet to remove the screen under it.
engine::WeakPtr<WylLoading> covering;

Node* runningScene() {
    return engine::Director::getInstance()->getRunningScene();
}

bool isOnFirstLevel() {
    return PlayerData::getInstance()->getMaxLevel() < 2;
}

void preloadEffects() {
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_rainbow.plist");
    CtlGamePool::getInstance()->initPool(1);
}

/// Loads again what the map loads after the launch, and has the next level do the rest. Otherwise earlier
/// versions of fonts, pictures and sounds would stay in memory.
void preloadAnew() {
    engine::AudioEngine::uncacheAll();
    engine::FontAtlasCache::getInstance()->clear();
    engine::Director::getInstance()->getTextureCache()->removeUnusedTextures();
    // With the flag down, toGmaeLayer() fills the pools and loads the sounds again, and quitOut()
    // goes back to counting steps.
    game::_isFinishPreLoad = false;
    if (!isOnFirstLevel())
        preloadEffects();
}

}  // namespace

int WylLoading::_loadingcount = 0;

WylLoading* WylLoading::Layer(ResLoadType type) {
    // The count falls only in the destructor, so a loading screen that is still playing "out" also
    // blocks a new one.
    if (_loadingcount > 0)
        return nullptr;
    auto* screen = dynamic_cast<WylLoading*>(
        read("lyGameLoading.lumora", {{"WylLoading", engine::adopt(new WylLoadingLoader())}}));
    // Even without its scene the screen is needed, because its timers drive the whole load.
    if (!screen)
        screen = engine::create<WylLoading>();
    screen->setResType(type);
    return screen;
}

WylLoading* WylLoading::show(ResLoadType type) {
    WylLoading* const screen = Layer(type);
    if (screen)
        runningScene()->addChild(screen);
    return screen;
}

bool WylLoading::isScreenLeaving() {
    // True from onEnter() until removeOldScreen(). The pointer is weak, so a loading screen that
    // is destroyed in between does not leave this stuck at true.
    return covering.get() != nullptr;
}

WylLoading::WylLoading() {
    ++_loadingcount;
}

WylLoading::~WylLoading() {
    --_loadingcount;
}

void WylLoading::onNodeLoaded(Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    // These must exist, but only the timelines use them.
    requireMembers<Node>({"bgNdDown"});
    requireMembers<engine::Sprite>({"spBg"});
    CtlAudioMgr::getInstance()->stopMusic();
}

// ---- Covering the old screen

void WylLoading::onEnter() {
    QCoreLayer::onEnter();
    covering = this;
    setLocalZOrder(aboveEverything);
    setTouchEnabled(true);
    setKeyboardEnabled(true);
    startMusic();
    showTip();

    iPlayAnim("in");
    // The delay is the length of "in", so the old screen is not removed while the animation is
    // still covering it.
    scheduleOnce(
        [this](float) {
            removeOldScreen();
            onLoadEnd();
        },
        iAnimTime("in"), "WylLoadingIn");
}

void WylLoading::startMusic() const {
    if (type_ == ResLoadType::Level) {
        playLevelMusic();
    } else if (!LyMap::isUnlockDue()) {
        playMapMusic();
    }
}

void WylLoading::showTip() {
    if (Node* const front = getMember<Node>("bgNdUp"))
        SmartScaleHeightNode(front, {768, 1136});
    const std::string frame = "loading_" + std::to_string(OrvUtil::randomInt(1, tipCount)) + ".png";
    if (auto* const tip = getMember<engine::Sprite>("spTip"))
        tip->setSpriteFrame(frame);
}

void WylLoading::removeOldScreen() {
    covering = nullptr;
    if (Node* const old = runningScene()->getChildByTag(screenTag))
        old->removeFromParentAndCleanup(true);
    // This is the gap in which the old screen is out and the new one not yet built, so the new one
    // is built after the sheets have been replaced.
    engine::SpriteFrameCache::getInstance()->loadReplacedSheets();
    if (CtlGamePool::getInstance()->dropReplaced())
        preloadAnew();
    ScreenLayout::update();
    if (cleanCache_) {
        CtlGamePool::getInstance()->cleanLevelSpec();
        CtlGamePool::getInstance()->endStat();
    }
}

// ---- Loading

void WylLoading::onLoadEnd() {
    if (type_ == ResLoadType::Level) {
        toGmaeLayer();
    } else {
        toMapLayer();
    }
}

// Until the preloads are finished, two steps must report: the effects, on a timer without delay,
// and the map itself about 0.27 s later. On the first level there are no effects to load, so that
// step is reported at once. With the preloads finished, the map's report alone is enough.
void WylLoading::toMapLayer() {
    scheduleOnce(
        [this](float) {
            addMap();
            finishStep(mapSteps);
        },
        buildDelay, keyBuild);
    if (game::_isFinishPreLoad)
        return;
    if (isOnFirstLevel()) {
        finishStep(mapSteps);
        return;
    }
    scheduleOnce(
        [this](float) {
            preloadEffects();
            finishStep(mapSteps);
        },
        0, "ADD_RESOURCE1");
}

void WylLoading::toGmaeLayer() {
    scheduleOnce(
        [this](float) {
            // If the level cannot be built, addLevel() adds the map instead. The step is reported
            // either way, so the loading screen still leaves.
            addLevel();
            finishStep(levelSteps);
        },
        buildDelay, keyBuild);
    if (game::_isFinishPreLoad)
        return;
    scheduleOnce(
        [this](float) {
            if (isOnFirstLevel()) {
                CtlGamePool::getInstance()->initPool(0);
            } else {
                CtlGamePool::getInstance()->initPool();
            }
            finishStep(levelSteps);
        },
        0, "WylLoading_InitPool");
    preloadSounds();
}

void WylLoading::addMap() const {
    WylMapLayer* const root = WylMapLayer::Layer();
    if (!root)
        return;
    root->setGotoWylGameLayer(false);
    // Passed on before the map is added to the scene, so the map already knows it on entry.
    if (LyMap* const map = root->getLyMap())
        map->setOpenPopupLevel(openLevel_);
    runningScene()->addChild(root);
}

void WylLoading::addLevel() const {
    if (WylGameLayer* const root = WylGameLayer::Layer()) {
        runningScene()->addChild(root);
    } else {
        // The old screen is gone, so the player would be left with nothing.
        addMap();
    }
}

void WylLoading::preloadSounds() {
    const bool firstLevel = isOnFirstLevel();
    std::vector<const char*> files = PRELOAD_EFFECT_1;
    if (!firstLevel)
        files.insert(files.begin(), PRELOAD_EFFECT.begin(), PRELOAD_EFFECT.end());
    // Past level 1, the last few sounds finish loading after this screen has gone.
    const size_t awaited = firstLevel ? files.size() : PRELOAD_EFFECT.size();
    // The callbacks count from 1 and would never match 0, so an empty list has to report its step
    // here.
    if (awaited == 0)
        finishStep(levelSteps);

    for (const char* file : files) {
        CtlAudioMgr::getInstance()->preLoadEffect(
            file, [self = engine::WeakPtr(this), awaited, firstLevel](bool /*loaded*/) {
                // A sound may finish after the screen has gone, hence the weak pointer. Testing
                // for equality makes the step count once, although further sounds may follow.
                if (!self || ++self->effectCount_ != awaited)
                    return;
                self->finishStep(levelSteps);
                // Later loads then do not request these sounds again. The loop runs over a copy,
                // so it is not disturbed even if this callback comes at once.
                if (firstLevel)
                    PRELOAD_EFFECT_1.clear();
            });
    }
}

// ---- Leaving

void WylLoading::finishStep(int needed) {
    ++stepCount_;
    quitOut(needed);
}

void WylLoading::quitOut(int needed) {
    // A set flag means that no preloads were started, so the first report, that of the build, is
    // enough.
    if (stepCount_ < needed && !game::_isFinishPreLoad)
        return;
    // Only a level past the first sets the flag. The map and the first level preload just a part,
    // and a later load must still do the rest.
    if (needed == levelSteps && !isOnFirstLevel())
        game::_isFinishPreLoad = true;
    iPlayAnim("out");
    // Removal comes after "out" has played; once the screen is destroyed, Layer() can create
    // another.
    scheduleOnce([this](float) { removeFromParent(); }, iAnimTime("out"), "WylLoadingOut");
}
