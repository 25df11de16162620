/*
 * Shows the hearts with one of them breaking, and acts on the answer. onEnter() reads the lives
 * once and keeps the index of the breaking heart, which onCancel() needs to mend it. Confirming
 * acts only after the exit timeline, according to the kind set beforehand.
 */
#include "Classes/UI/dialogs/LyConfirm.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/dialogs/LyBoostHeartShow.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"

using engine::adopt;

namespace {

/// When the heart breaks in its timeline.
constexpr float breakSeconds = 0.8f;

}  // namespace

LyConfirm* LyConfirm::Layer() {
    return dynamic_cast<LyConfirm*>(read("lyConfirm.lumora", {{"LyConfirm", adopt(new LyConfirmLoader())},
                                                              {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                                              {"QCoreBtn", adopt(new QCoreBtnLoader())}}));
}

void LyConfirm::onRetryCallback() {
    if (PlayerData::getInstance()->getLife() > 0)
        LyGame::backToMapAndRetry(CtlLevelData::getInstance()->getLvId());
    else if (QJAVA::isNetwork())
        LyBoostHeartShow::showForRetry();
    else
        LyGame::backToMap();
}

void LyConfirm::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    onClick("btnCancel", [this] { onCancel(); });
    onClick("btnOk", [this] { onConfirm(); });
}

void LyConfirm::onEnter() {
    Dialog::onEnter();
    spentHeart_ = PlayerData::getInstance()->getLife();
    // The life is already spent, so the count of lives is also the index of the lost heart. With 3
    // lives of 5, hearts 0 to 2 are whole, 3 breaks and 4 is broken. With all lives left, none
    // breaks.
    for (int i = 0; i < PlayerData::maxLife; i++)
        showHeart(i, i < spentHeart_ ? "whole" : i == spentHeart_ ? "wholeToBroken" : "broken");
    if (spentHeart_ < PlayerData::maxLife && game::_IG_TileMap) {
        // The timer belongs to the board, not to the dialog, so closing the dialog early does not
        // cancel the sound.
        game::_IG_TileMap->scheduleOnce([](float) { QQplaySoundEffect("sound_game_lostHeart.mp3"); },
                                        breakSeconds, "SCHEDULE_ONCE_HEARTBROKEN");
    }
}

void LyConfirm::onCancel() {
    // Only the picture is mended; no life is added. With full lives the index is past the last
    // heart and showHeart() ignores it.
    showHeart(spentHeart_, "whole");
    close();
}

void LyConfirm::onConfirm() {
    leave([this] {
        if (kind_ == Kind::BackToMap)
            LyGame::backToMap();
        else if (kind_ == Kind::Retry)
            onRetryCallback();
        removeFromParent();
    });
}

void LyConfirm::showHeart(int index, const char* timeline) const {
    if (index >= PlayerData::maxLife)
        return;
    // The scene counts its hearts from 1, so index 0 is "heart1".
    if (auto* const heart = getMember<QCoreLayer>(("heart" + std::to_string(index + 1)).c_str()))
        heart->iPlayAnim(timeline);
}
