/*
 * Runs the free-life pop-up from its creation to its removal. show() ties the caller's claim to
 * the button of the box, and the claim then drives the pop-up through openGift(), flyGiftTo() or
 * refuseGift(). These use giftBox_ without a check, which works because Layer() hands out no
 * pop-up without a box.
 */
#include "Classes/UI/dialogs/LyBoostHeartShow.h"

#include <utility>

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/IG_HeartGiftBox.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionEase.h"
#include "engine/actions/ActionTransform.h"
#include "engine/app/Director.h"
#include "engine/scene/Scene.h"

using engine::adopt;
using engine::Director;
using engine::ScaleTo;

namespace {

// onNodeLoaded() gives the pop-up this name and isOpen() searches for it, so both must use the
// same constant.
constexpr char nodeName[] = "LyBoostHeartShow";

}  // namespace

LyBoostHeartShow* LyBoostHeartShow::Layer() {
    auto* const popup = dynamic_cast<LyBoostHeartShow*>(
        read("lyBoostHeartShow.lumora", {{"LyBoostHeartShow", adopt(new LyBoostHeartShowLoader())},
                                         {"QCoreBtn", adopt(new QCoreBtnLoader())},
                                         {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                         {"IG_HeartGiftBox", adopt(new IG_HeartGiftBoxLoader())}}));
    // The box is the only way out.
    return popup && popup->giftBox_ && popup->giftBox_->canBeTapped() ? popup : nullptr;
}

bool LyBoostHeartShow::isOpen() {
    return Director::getInstance()->getRunningScene()->getChildByName(nodeName) != nullptr;
}

bool LyBoostHeartShow::show(Claim claim, int tag) {
    // An open pop-up counts as success and keeps its own claim; the new one is dropped.
    // showForRetry() therefore does not leave for the map in that case.
    if (isOpen())
        return true;
    LyBoostHeartShow* const popup = Layer();
    if (!popup)
        return false;
    // The callback is held by a button inside the pop-up, so a plain pointer is enough, and an
    // owning one would form a cycle that keeps the pop-up alive.
    popup->giftBox_->registerCallBack([popup, claim = std::move(claim)](QCoreBtn*, int) { claim(popup); });
    Director::getInstance()->getRunningScene()->addChild(popup, 0, tag);
    return true;
}

void LyBoostHeartShow::showForRetry() {
    const auto claim = [](LyBoostHeartShow* popup) {
        // The life is added at the tap, before the animations, so it does not depend on their
        // completion.
        PlayerData::getInstance()->addLife(1);
        popup->openGift("ANIM_OPEN_HEART", [popup] {
            LyGame::backToMapAndRetry(CtlLevelData::getInstance()->getLvId());
            popup->removeFromParent();
        });
    };
    if (!show(claim, dialogTag))
        LyGame::backToMap();
}

void LyBoostHeartShow::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    setName(nodeName);
    giftBox_ = getMember<IG_HeartGiftBox>("heartGiftBox");
    // The key does nothing here, and must not reach a dialog below.
    onBackKey(nullptr);
}

void LyBoostHeartShow::onEnter() {
    Dialog::onEnter();
    showInterstitial("Before");
}

// ---- The steps of a claim

void LyBoostHeartShow::openGift(const std::string& key, std::function<void()> then) {
    constexpr float soundDelay = 0.2f;
    CtlAudioMgr::getInstance()->playEffectForDelay("sound_gameAddLife.mp3", soundDelay);
    setMemberVisible("nd_shouzhi_gift", false);
    giftBox_->iPlayAnim("open");
    // Two waits follow each other: the box's timeline, then the exit timeline in leave(). If
    // "open" took 1 second and "out" half a second, `then` would run after 1.5 seconds.
    scheduleOnce([this, then = std::move(then)](float) { leave(then); }, giftBox_->iAnimTime("open"), key);
}

void LyBoostHeartShow::flyGiftTo(engine::Vec2 worldTarget, std::function<void()> arrived) {
    constexpr float seconds = 0.7f;
    // MoveTo works in the coordinates of the box's parent, so the world point must be converted
    // first.
    const engine::Vec2 target = giftBox_->getParent()->convertToNodeSpace(worldTarget);
    auto* const flight =
        engine::Spawn::create({engine::EaseInOut::create(engine::MoveTo::create(seconds, target), 1.5f),
                               ScaleTo::create(seconds, 0.5f)});
    auto* const landing = engine::CallFunc::create([this, arrived = std::move(arrived)] {
        QQplaySoundEffect("sound_efx_life_fill.mp3");
        arrived();
        removeFromParent();
    });
    // The box moves and shrinks to half size for 0.7 seconds, then vanishes in 0.15, so the
    // landing comes after 0.85 seconds. There `arrived` runs before the removal, while the pop-up
    // is still in the scene.
    giftBox_->runAction(engine::Sequence::create({flight, ScaleTo::create(0.15f, 0), landing}));
}

void LyBoostHeartShow::refuseGift() {
    setMemberVisible("nd_shouzhi_gift", false);
    // The notice returns how long to wait, and only then does the exit start, with the timeline
    // "remove" instead of the usual "out".
    scheduleOnce([this](float) { leave([this] { removeFromParent(); }, "remove"); }, showNoNetworkNotice(),
                 "IPLAYANIM_NOWIFI");
}
