/*
 * Serves several screens through the running scene, the ad utilities and the global state in game.
 * Pop-ups and notices become children of the running scene and are found again by tag or file
 * name, so a second copy does not pile up. The interstitial helpers all end in showInterstitial(),
 * while a counter and a flag in game choose the placement and tell whether the launch request is
 * still due.
 */
#include "Classes/UI/ScreenHelpers.h"

#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/label/Label.h"
#include "engine/scene/Scene.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

using engine::Director;

void layOutTexts(const engine::Node* node) {
    if (!node)
        return;
    // Asking for the size makes the label lay out its text; the value itself is not needed.
    if (const auto* const label = dynamic_cast<const engine::Label*>(node))
        static_cast<void>(label->getContentSize());
    for (const engine::Node* const child : node->getChildren())
        layOutTexts(child);
}

void openLevelPopup(int level) {
    engine::Scene* const scene = Director::getInstance()->getRunningScene();
    if (scene->getChildByTag(dialogTag))
        return;
    // Even if this is the loaded level, a hot update may have changed it since.
    CtlLevelData* const data = CtlLevelData::getInstance();
    if (data->initLvMesById(level) != 0) {
        // game::_lvId has not been touched yet, so a failed read leaves the current level number
        // as it was.
        data->freeMemory();
        return;
    }
    game::_lvId = level;
    if (LyPopupLevel* const popup = LyPopupLevel::Layer()) {
        game::_lyPopupLevel = popup;
        scene->addChild(popup, 0, dialogTag);
    }
}

float showNoNetworkNotice() {
    constexpr char file[] = "lyWIFI.lumora";
    engine::Scene* const scene = Director::getInstance()->getRunningScene();
    if (engine::Node* const previous = scene->getChildByName(file))
        previous->removeFromParent();
    QCoreLayer* const notice = QCoreLayer::Layer(file);
    if (!notice)
        return 0;
    scene->addChild(notice, 0, file);
    notice->iPlayAnimOnce("init");
    return notice->iAnimTime("init");
}

void showInterstitial(const std::string& placement, const std::function<void()>& then) {
    ad::AdUtils::shared()->getInterstitialUtils()->show(placement, [then](const ad::InterstitialShowResult&) {
        if (then)
            then();
    });
}

void showEndOfLevelInterstitial(const std::function<void()>& then) {
    constexpr int earlyCount = 3;
    // A count of 0, 1 or 2 gives "Before" and is raised by one; at 3 it stays put and gives
    // "After".
    const bool isEarly = game::_fbAdsShowCnt < earlyCount;
    if (isEarly)
        game::_fbAdsShowCnt++;
    showInterstitial(isEarly ? "Before" : "After", then);
}

void scheduleLaunchInterstitial(engine::Node* screen, const char* key) {
    if (game::_gameLunchShowed)
        return;
    screen->scheduleOnce(
        [](float) {
            // Set only when the timer fires, so a screen that is removed within the 0.2 s leaves
            // the request to a later one.
            game::_gameLunchShowed = true;
            showInterstitial("Before");
        },
        0.2f, key);
}

void playMapMusic() {
    CtlAudioMgr::getInstance()->playMusicFadeOutIn("sound_game_musicOut.mp3");
}

void playLevelMusic() {
    CtlAudioMgr::getInstance()->playMusicFadeOutIn("sound_game_musicIn.mp3");
}

int getDropRatePercent() {
    // The cast cuts off the fraction: a rate of 1.256 is reported as 125.
    return static_cast<int>(PlayerData::getInstance()->getBalanceDropRate() * 100);
}
