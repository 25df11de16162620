#include "Classes/GameApplication.h"

#include <jni.h>

#include <cstdlib>

#include "Classes/DarvCore/QJAVA.h"
#include "Classes/DarvCore/ScreenLayout.h"
#include "Classes/UI/WylLoading.h"
#include "Classes/UI/WylMainLayer.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/app/Platform.h"
#include "engine/app/View.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/LogPriority.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Scene.h"
#include "engine/schedule/Clock.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/Hooks.h"
#include "engine_ext/resources/BigFile.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"

using engine::Director;

namespace {

void removeLegacyFolders() {
    const auto* const files = engine::FileUtils::getInstance();
    // Old versions built this path both with and without the extra slash.
    for (const char* name : {"/Bubble_quellorn_5", "Bubble_quellorn_5"}) {
        const std::string folder = files->getWritablePath() + name;
        if (files->isFileExist(folder))
            files->removeDirectory(folder);
    }
}

void startAds() {
    TorvexIconAdController::getInstance()->init("46");
    TorvexTableViewAdController::getInstance()->init("48");
    TorvexSdk::requestDeviceId();
}

void openView() {
    Director* const director = Director::getInstance();
    if (!director->getView()) {
        engine::View* const view = engine::View::create(engine::Platform::getSurfaceSize());
        view->setName("BrisvaleNew");
        director->setView(view);
    }
    ScreenLayout::apply(director->getView());
    director->setAnimationInterval(1.0f / 60);
}

/// Resumes the music, unless an ad is open. It then resumes when that ends.
void resumeMusic() {
    if (!ad::AdUtils::shared()->hasOpenAd())
        CtlAudioMgr::getInstance()->resumeMusic();
}

void addStartScreen(engine::Scene* scene) {
    engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile("img_game_login.plist");
    scene->addChild(WylMainLayer::Layer());
}

void showFirstScreen() {
    QJAVA::reportLog("applicationDidFinishLaunching");
    engine::Scene* const scene = engine::Scene::create();
    addStartScreen(scene);
    Director::getInstance()->runWithScene(scene);
}

}  // namespace

void GameApplication::start() {
    engine::platformLog(engine::LogPriority::debug, "main", "GameApplication::start");
    // Android may create the activity again in a process that still runs the game.
    if (!Application::getInstance())
        new GameApplication();
}

void GameApplication::setEngineSwitches() {
    EngineConfig::setCCBParticleUseEmitrate(true);
    EngineConfig::setIgnoreCCBPath(true);
    EngineConfig::setParticleVisibleReset(true);
    EngineConfig::setParticleOpacity(true);
    EngineConfig::setOpacityCCBEnable(true);
    EngineConfig::setAndroidMp3ReplaceOgg(true);
    EngineConfig::setDefaultEmptyPic("empty_for_crash.png");
}

engine::SurfaceAttributes GameApplication::initGLContextAttrs() {
    return {.red = 8, .green = 8, .blue = 8, .alpha = 8, .depth = 24, .stencil = 8};
}

bool GameApplication::applicationDidFinishLaunching() {
    installEngineHooks();
    removeLegacyFolders();
    // These must come before anything is loaded: the switches affect how scenes are read, and BigFile
    // installs the redirector that files are read through.
    setEngineSwitches();
    BigFile::getInstance();
    std::srand(static_cast<unsigned>(engine::wallTime()));

    PlayerData* const player = PlayerData::getInstance();
    game::_levelType = player->getLevelTypeAndroid();
    TorvexSdk::getInstance()->setLogMode(false);
    ad::AdUtils::shared()->setOnResumePage("OnResume");
    TorvexSdk::getInstance()->init(this, game::_levelType, player->getUserGroup());
    startAds();

    openView();
    showFirstScreen();
    return true;
}

void GameApplication::applicationSurfaceChanged() {
    // The phone may turn while the game opens, so the start screen begins anew if nothing lies above it. Any
    // other screen keeps its layout, and WylLoading lays out the next one.
    engine::Scene* const scene = Director::getInstance()->getRunningScene();
    auto* const start = dynamic_cast<WylMainLayer*>(scene->getChildByTag(WylLoading::screenTag));
    if (!start || scene->getChildrenCount() != 1 || !ScreenLayout::update())
        return;
    start->removeFromParent();
    addStartScreen(scene);
}

void GameApplication::applicationDidEnterBackground() {
    Director::getInstance()->stopAnimation();
    TorvexSdk::getInstance()->enterBackground();
    CtlAudioMgr::getInstance()->pauseMusic();
}

void GameApplication::applicationWillEnterForeground() {
    Director::getInstance()->startAnimation();
    TorvexSdk::getInstance()->enterForeground();
    resumeMusic();
}

void GameApplication::torvexInterstitialAdOpen() {
    CtlAudioMgr::getInstance()->pauseMusic();
}

void GameApplication::torvexInterstitialAdClose() {
    resumeMusic();
}

extern "C" JNIEXPORT void JNICALL Java_com_brisvale_engine_EngineRenderer_nativeStart(JNIEnv*, jclass) {
    GameApplication::start();
}
