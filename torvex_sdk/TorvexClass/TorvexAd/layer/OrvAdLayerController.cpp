#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvAdLayerController.h"

#include <algorithm>
#include <filesystem>
#include <utility>
#include <vector>

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/audio/AudioEngine.h"
#include "engine/files/FileUtils.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/schedule/Scheduler.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexIconAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexInterstitialAd.h"
#include "torvex_sdk/TorvexClass/TorvexAd/TorvexTableViewAdController.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/OrvInterstitialAdLayer.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"

namespace {

/// Gives a touched strip or icon the time to finish its touch before the screen changes.
constexpr float openingDelay = 0.1f;
/// How many sounds are decoded when an ad opens. Even a short file can take 8 MB then. The others load when
/// they are played.
constexpr size_t mostPreloadedSounds = 10;

}  // namespace

OrvAdLayerController* OrvAdLayerController::getInstance() {
    static auto* const instance = new OrvAdLayerController();
    return instance;
}

// ---- Opening

void OrvAdLayerController::openInterstitialAdLayer(TorvexAd* ad, int index, ad::AdAdapter* adapter) {
    std::optional<AdResData> files = ad ? ad->getAdResData(index) : std::nullopt;
    if (!files)
        return;
    removeAdRes();
    curAd_ = ad;
    curAdIndex_ = index;
    curApp_ = ad->getApp(index);
    curResData_ = std::move(files);
    // If this ad takes the place of an ad unit's, the unit still waits for an end, which is then this one's.
    if (adapter)
        curAdapter_ = adapter;
    if (ad::OpenAd& open = ad::AdUtils::shared()->getHouseAd(); adapter || !open.isAwaited())
        open.onAsked();
    engine::mainScheduler().schedule([this](float) { open(); }, this, 0, 0, openingDelay, false,
                                     "openInterstitialAdLayer");
}

void OrvAdLayerController::openIconAdLayer() {
    const TorvexIconAdController& icons = *TorvexIconAdController::getInstance();
    openInterstitialAdLayer(icons.getTorvexAd(), icons.getCurShowAdIndex(), nullptr);
}

void OrvAdLayerController::openTableViewAdLayer(int index) {
    openInterstitialAdLayer(TorvexTableViewAdController::getInstance()->getTorvex(), index, nullptr);
}

void OrvAdLayerController::openCallbackAdLayer(const std::string& position) {
    TorvexInterstitialAd* const ad = TorvexAdController::getInstance()->getTorvexInterstitialAd(position);
    if (ad && ad->getValidAdResData())
        openInterstitialAdLayer(ad, ad->getCurShowAdIndex(), nullptr);
}

void OrvAdLayerController::changeInterstitialAdIndexLayer(int index) {
    openInterstitialAdLayer(curAd_.get(), index, nullptr);
}

void OrvAdLayerController::open() {
    // The ad that this one was to replace may have been closed in the meantime.
    if (!curAd_ || !curResData_)
        return;
    cacheAdRes();
    if (OrvInterstitialAdLayer::Show()) {
        orvAnalytics::OrvGoogleAnalytics::getInstance()->onInternalAdInterstitialShow(
            curAd_->getAdPlacementId(), curApp_.adsId, curAdIndex_);
    } else {
        // The ad unit or the game waits for the end of the ad.
        closeInterstitial();
    }
}

// ---- The ad's files. The game may have files of the same names, so the caches know these by their full
// paths.

void OrvAdLayerController::cacheAdRes() {
    const std::string folder = curResData_->folder + "/";
    engine::FileUtils::getInstance()->addSearchPath(folder, true);
    engine::TextureCache& textures = *engine::Director::getInstance()->getTextureCache();
    std::vector<std::string> pictures;
    for (const auto* const names : {&curResData_->sheetPngs, &curResData_->jpgs})
        for (const std::string& name : *names)
            pictures.push_back(folder + name);
    textures.addImages(pictures);
    for (const std::string& plist : curResData_->plists)
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(folder + plist);
    const std::vector<std::string>& mp3s = curResData_->mp3s;
    for (size_t i = 0; i < std::min(mp3s.size(), mostPreloadedSounds); ++i)
        engine::AudioEngine::preload(folder + mp3s[i]);
    for (const std::string& png : curResData_->pngs)
        textures.reloadTexture(folder + png);
}

void OrvAdLayerController::removeAdRes() {
    if (!curResData_)
        return;
    const std::string folder = curResData_->folder + "/";
    for (const std::string& plist : curResData_->plists)
        engine::SpriteFrameCache::getInstance()->removeSpriteFramesFromFile(folder + plist, true);
    for (const std::string& mp3 : curResData_->mp3s)
        engine::AudioEngine::uncache(folder + mp3);
    // The ad's scenes, effects and fonts have loaded pictures, too. Icons may be shown elsewhere.
    const std::string fullPath = std::filesystem::path(folder).lexically_normal();
    engine::Director::getInstance()->getTextureCache()->removeTexturesIn(fullPath, AdFolder::iconMark);
    engine::FontAtlasCache::getInstance()->removeFontsIn(fullPath);

    engine::FileUtils& files = *engine::FileUtils::getInstance();
    std::vector<std::string> paths = files.getSearchPaths();
    std::erase(paths, folder);
    files.setSearchPaths(paths);
    curResData_.reset();
}

// ---- Called by the ad's layer

void OrvAdLayerController::showInterstitial() {
    if (curAd_)
        curAd_->showAd(curApp_);
    ad::AdUtils::shared()->getHouseAd().onOpened();
    if (curAdapter_)
        curAdapter_->sdkCallbackOnAdShow();
    else
        ad::AdUtils::pauseGame();
    ad::AdUtils::shared()->hideBanner();
}

void OrvAdLayerController::clickInterstitial() {
    if (curAd_)
        curAd_->clickAd(curApp_);
    if (curAdapter_)
        curAdapter_->sdkCallbackOnAdClicked();
}

void OrvAdLayerController::closeInterstitial() {
    // This comes first, because whoever is notified may open the next ad.
    removeAdRes();
    if (curAd_)
        curAd_->closeAd();
    const bool wasOpen = std::exchange(ad::AdUtils::shared()->getHouseAd(), {}).isOpen();
    const engine::WeakPtr<ad::AdAdapter> adapter = std::exchange(curAdapter_, nullptr);
    if (adapter && wasOpen) {
        adapter->sdkCallbackOnAdClosed();
    } else {
        if (adapter)
            adapter->sdkCallbackOnAdShowFailed("Torvex cannot be opened");
        // The game may still be paused for an earlier ad, which has ended while this one was about to open.
        ad::AdUtils::shared()->resumeGame();
    }
    ad::AdUtils::shared()->bringBackBanner();
}
