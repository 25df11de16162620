/*
 * Drives the launch sequence with loadedCount_ as its state: update() starts the texture loads
 * while it is -1, the texture callbacks raise it, and update() moves on once it equals the number
 * of PRELOAD_PLISTS. toNextLayer() then resets the global game state and hands over to
 * leaveOrOfferPlay(), which goes to level 1, offers the play button or opens the map.
 * onNodeLoaded() must have collected the nodes before onEnter() uses them. Each node may be null,
 * and the sequence still reaches its end without them.
 */
#include "Classes/UI/WylMainLayer.h"

#include <algorithm>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylLoading.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/PreloadLists.h"
#include "Classes/game/UIUtil.h"
#include "Classes/game/game.h"
#include "engine/app/Application.h"
#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/app/View.h"
#include "engine/settings/SettingsStore.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/TextureCache.h"

using engine::Director;
using engine::Node;
using engine::WeakPtr;

namespace {

// The percentage shown before the first texture arrives. The loaded part is spread over the
// remaining 90.
constexpr float emptyBar = 10;

/// The part of the stage around its centre that holds texts and buttons.
constexpr engine::Size stageSize{520, 1020};

constexpr char keyPrivacyChecked[] = "user.privacy_policy_checked";
// Also the name of the scheduled job, which onPlayAsGuest() needs to cancel it.
constexpr char keyLaunchInterstitial[] = "GameLunch_isReady_main";

}  // namespace

WylMainLayer* WylMainLayer::Layer() {
    auto* const layer = dynamic_cast<WylMainLayer*>(
        read("wylMainLayer.lumora", {{"WylMainLayer", engine::adopt(new WylMainLayerLoader())},
                                     {"QCoreBtn", engine::adopt(new QCoreBtnLoader())}}));
    // The fallback has no child nodes, so the members stay null and leaveOrOfferPlay() continues
    // without a click.
    return layer ? layer : engine::create<WylMainLayer>();
}

WylMainLayer::WylMainLayer() = default;

WylMainLayer::~WylMainLayer() {
    engine::SpriteFrameCache::getInstance()->removeSpriteFramesFromFile("img_game_login.plist");
}

void WylMainLayer::onNodeLoaded(Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    btnPlayGuest_ = getMember<QCoreBtn>("btnPlayGuest");
    btnPrivacyCheck_ = getMember<QCoreBtn>("btnPrivacyCheck");
    progressSprite_ = getMember<engine::Sprite>("sp_progress");
    btnNd_ = getMember<Node>("btnNd");
    loadingNd_ = getMember<Node>("loadingNd");

    // The Android logo must exist, but keeps the visibility that the scene file gives it.
    requireMembers<engine::Sprite>({"logoAndroid"});
    // This logo is optional, unlike the Android one, and is hidden if the scene file has it.
    if (auto* const logo = getMember<engine::Sprite>("logoIOS"))
        logo->setVisible(false);
    if (btnPlayGuest_)
        btnPlayGuest_->_cbOnClick = [this](QCoreBtn* button, int tag) { onPlayAsGuest(button, tag); };
    if (btnPrivacyCheck_)
        btnPrivacyCheck_->_cbOnClick = [this](QCoreBtn* button, int tag) { onCheckPrivacy(button, tag); };
    if (auto* const link = getMember<QCoreBtn>("btnPrivacyLink"))
        link->_cbOnClick = [this](QCoreBtn* button, int tag) { onClickPrivacyLink(button, tag); };
    setKeyboardEnabled(false);
    if (btnNd_)
        btnNd_->setVisible(false);
    playMapMusic();
}

void WylMainLayer::onEnter() {
    QCoreLayer::onEnter();
    // WylLoading finds the screen to remove by this tag.
    setTag(WylLoading::screenTag);
    SmartScaleHeight(this, {768, 1136});
    placeStage();
    if (progressSprite_) {
        progressBar_ =
            UIUtil::createCCProgressTimeFromCCSprite(progressSprite_.get(), {{0, 0}, {1, 0}, false, 1});
        progressBar_->setPercentage(emptyBar);
    }
    scheduleUpdate();
    getPrivacyState(false);
}

void WylMainLayer::placeStage() {
    Node* const stage = getByName("stage");
    if (!stage)
        return;
    const auto [corner, size] = Director::getInstance()->getView()->getSafeAreaRect();
    // The largest scale at which the stage fits the safe area: 390 x 765 gives min(390 / 520, 765
    // / 1020) = 0.75.
    const float room = std::min(size.width / stageSize.width, size.height / stageSize.height);
    stage->setPosition(convertToNodeSpace(corner + engine::Vec2(size.width, size.height) / 2));
    // The stage inherits the scale of this screen, so that is divided out first. With room 0.75, a
    // screen scale of 1 gives 0.75, while 0.6 gives 1.25, which is capped at 1.
    stage->setScale(std::min(1.0f, room / getScale()));
}

// ---- Loading

void WylMainLayer::update(float /*dt*/) {
    if (loadedCount_ < 0) {
        startPreload();
    } else if (loadedCount_ == static_cast<int>(PRELOAD_PLISTS.size())) {
        // Stops the updates first, because the count stays at its final value and the next frame
        // would leave again.
        unscheduleUpdate();
        toNextLayer();
    }
}

void WylMainLayer::startPreload() {
    // Must come before the requests, so that a callback that arrives at once does not count from
    // -1.
    loadedCount_ = 0;
    // The screen may be gone when a texture arrives, hence the weak pointer. The texture itself is
    // not looked at, so a callback counts even if its picture failed.
    const auto onLoaded = [self = WeakPtr(this)](engine::Texture*) {
        if (self)
            self->plistImageAsyncCallback();
    };
    for (const char* picture : PRELOAD_PLISTS)
        Director::getInstance()->getTextureCache()->addImageAsync(picture, onLoaded);
}

void WylMainLayer::plistImageAsyncCallback() {
    ++loadedCount_;
    const auto total = static_cast<float>(PRELOAD_PLISTS.size());
    // With 4 pictures, the first one moves the bar to 10 + 90 * 1 / 4 = 32.5 and the last one to
    // 100.
    if (progressBar_)
        progressBar_->setPercentage(emptyBar + (100 - emptyBar) * static_cast<float>(loadedCount_) / total);
    if (loadedCount_ < static_cast<int>(PRELOAD_PLISTS.size()))
        return;
    // The sheets are registered in the callback that completes the count, so update() finds them
    // ready when it moves on.
    for (const std::string picture : PRELOAD_PLISTS) {
        // Cuts at the first dot, so "ui.png" becomes "ui.plist". A dot earlier in the path would
        // cut the name short.
        const std::string sheet = picture.substr(0, picture.find('.')) + ".plist";
        engine::SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet);
    }
}

// ---- Moving to the next screen

void WylMainLayer::toNextLayer() {
    game::_lvId = game::_heroLevelId = PlayerData::getInstance()->getMaxLevel();
    game::_dropRateBalanceEnable = true;
    game::_banlance_drop_enable_lv = 1;
    game::_powerSystemEnable = false;
    game::_popPlayerMarkCnt = 0;
    game::createShaderGLProgram();
    game::createLevelLabelVector();

    scheduleLaunchInterstitial(this, keyLaunchInterstitial);
    engine::performOnMainThread([self = WeakPtr(this)] {
        if (self)
            self->leaveOrOfferPlay();
    });
}

void WylMainLayer::leaveOrOfferPlay() {
    engine::log("WylMainLayer: all is loaded");
    if (loadingNd_)
        loadingNd_->setVisible(false);
    // The order matters: show() has a visible effect and may run only for level 1, after its data
    // has loaded with result 0. If show() returns null, the play button is offered instead.
    if (game::_lvId == 1 && CtlLevelData::getInstance()->initLvMesById(1) == 0 &&
        WylLoading::show(ResLoadType::Level))
        return;
    if (btnPlayGuest_ && btnNd_) {
        btnNd_->setVisible(true);
    } else {
        // Without a play button the player would be stuck, so continue as if it had been clicked.
        onPlayAsGuest(nullptr, 0);
    }
}

void WylMainLayer::onPlayAsGuest(QCoreBtn* button, int /*tag*/) {
    // The map will request the interstitial instead.
    unschedule(keyLaunchInterstitial);
    // show() returns null while another loading screen is alive. The button is then reset so that
    // it can be clicked again; it is null when leaveOrOfferPlay() makes the call.
    if (!WylLoading::show(ResLoadType::Map) && button)
        button->ResetButton();
}

// ---- Privacy

void WylMainLayer::onClickPrivacyLink(QCoreBtn* button, int /*tag*/) {
    button->ResetButton();
    engine::Application::getInstance()->openURL(BRISVALE_PRIVACY_POLICY);
}

void WylMainLayer::onCheckPrivacy(QCoreBtn* button, int /*tag*/) {
    button->ResetButton();
    getPrivacyState(true);
}

void WylMainLayer::getPrivacyState(bool toggle) {
    auto* const settings = engine::SettingsStore::getInstance();
    // Without a stored value the box counts as checked, so the first click stores false and plays
    // "unchecked".
    bool checked = settings->getBoolForKey(keyPrivacyChecked, true);
    if (toggle) {
        checked = !checked;
        settings->setBoolForKey(keyPrivacyChecked, checked);
    }
    if (btnPrivacyCheck_)
        btnPrivacyCheck_->iPlayAnim(checked ? "checked" : "unchecked");
}
