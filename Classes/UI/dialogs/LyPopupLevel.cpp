/*
 * Shows a level's goals beside a gift egg, and guides the player first to the gift and then to the
 * play button. onEnter() fills in the level, lets showEgg() choose the egg's state from the
 * player's progress, and has showHands() schedule the first hand. onGiftOpened() later swaps that
 * hand for the one at the play button. Both hands share one timer name, so hideHands() cancels
 * whichever is pending.
 */
#include "Classes/UI/dialogs/LyPopupLevel.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/WylLoading.h"
#include "Classes/UI/dialogs/IG_BoostGiftEgg.h"
#include "Classes/board/CellGoal.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"

using engine::adopt;

namespace {

constexpr float lockedEggRise = 35;
/// For how many levels after the gift level a hand points at the gift.
constexpr int levelsWithGiftHand = 10;
constexpr float giftHandDelay = 0.7f;
constexpr float playHandDelay = 0.3f;
constexpr char handTimer[] = "SCHEDULE_ONCE_SHOUZHI_SETVISIBLE";

}  // namespace

LyPopupLevel* LyPopupLevel::Layer() {
    return dynamic_cast<LyPopupLevel*>(
        read("lyPopupLevel.lumora", {{"LyPopupLevel", adopt(new LyPopupLevelLoader())},
                                     {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                     {"QCoreBtn", adopt(new QCoreBtnLoader())},
                                     {"CellGoal", adopt(new CellGoalLoader())},
                                     {"IG_BoostGiftEgg", adopt(new IG_BoostGiftEggLoader())},
                                     {"IG_BoostGiftBox", adopt(new IG_BoostGiftBoxLoader())}}));
}

void LyPopupLevel::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    onClick("btnX", [this] { onCloseClick(); });
    onClick("btnPlay", [this] { onPlayClick(); });
    onBackKey([this] { onCloseClick(); });
    QQplaySoundEffect("sound_game_window.mp3");
}

void LyPopupLevel::onEnter() {
    Dialog::onEnter();
    setMemberText("lbLevel", std::to_string(game::_lvId));
    CellGoal::showLevelGoals(*this, "lyGoal", "nd_target", false);
    showEgg();
    showHands();
    if (game::_lvId == outGiftLevel)
        iPlayAnim("in1");
}

void LyPopupLevel::showEgg() {
    setMemberVisible("nd_mormal", true);
    setMemberVisible("nd_egg", true);
    auto* const egg = getMember<IG_BoostGiftEgg>("egg");
    if (!egg)
        return;
    PlayerData* const player = PlayerData::getInstance();
    const int newest = player->getMaxLevel();
    // The egg stays locked until the newest level reaches outGiftLevel. While that level is the
    // newest, earlier levels still show it locked; once the player is past it, they show it ready
    // to open as well.
    if (newest < outGiftLevel || (newest == outGiftLevel && game::_lvId < outGiftLevel)) {
        egg->setPositionY(egg->getPositionY() + lockedEggRise);
        egg->iPlayAnim("1");
        return;
    }

    // Hatching plays once. The mark set below makes the next visit to the gift level start at
    // "waitopen".
    const bool hatches = newest == outGiftLevel && !player->getLvEggShow(outGiftLevel);
    if (hatches)
        player->setLvEggShow(outGiftLevel);
    egg->iPlayAnim(hatches ? "3" : "waitopen");
    if (IG_BoostGiftBox* const box = egg->getGiftBox())
        box->iPlayAnim("waitopen");
}

void LyPopupLevel::showHands() {
    giftHand_.place(*this, "shouzhi_gift");
    playHand_.place(*this, "shouzhi_play");
    // This must come before scheduling, because it cancels the timer that the hands share.
    hideHands();
    const int sinceGift = game::_lvId - outGiftLevel;
    // Both ends count. If outGiftLevel were 8, the hand would point at the gift on levels 8 to 18.
    if (sinceGift >= 0 && sinceGift <= levelsWithGiftHand)
        scheduleOnce([this](float) { giftHand_.show(); }, giftHandDelay, handTimer);
}

void LyPopupLevel::hideHands() {
    unschedule(handTimer);
    giftHand_.hide();
    playHand_.hide();
}

void LyPopupLevel::onGiftOpened() {
    // A gift may open while the dialog is on its way out. Without this check, a new timeline and a
    // new hand would disturb the exit.
    if (isLeaving())
        return;
    hideHands();
    if (game::_lvId == outGiftLevel)
        iPlayAnim("in2");
    // The timer name is free again, since hideHands() above has dropped a gift hand that was still
    // waiting.
    scheduleOnce([this](float) { playHand_.show(); }, playHandDelay, handTimer);
}

void LyPopupLevel::onCloseClick() {
    hideHands();
    close();
}

void LyPopupLevel::onPlayClick() {
    hideHands();
    leave([this] {
        WylLoading::show(ResLoadType::Level);
        removeFromParent();
    });
}
