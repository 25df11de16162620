/*
 * Turns a tap on the gift box into a stored booster. openGift() checks that the tap counts and
 * shows an interstitial; afterwards reveal() shows the gift, or giveBoosterWithoutBox() steps in
 * if the box no longer exists. Both draw through giveBooster(), which hands the result to
 * CtlToolsEfx.
 */
#include "Classes/UI/dialogs/IG_BoostGiftBox.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "Classes/UI/GameTools/Boosters.h"
#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/game.h"

namespace {

/// Draws a booster, and stores it for the next level.
s_boost_cfg giveBooster() {
    const s_boost_cfg gift = drawBoosterGift(DEFAULT_BOOST_GIFT);
    CtlToolsEfx::getInstance()->setGameOutToolData(gift);
    return gift;
}

/// Gives the booster of a box that has gone while its ad was opening, unless the player has another by now.
void giveBoosterWithoutBox() {
    // Storing another gift could replace the booster the player already has, so nothing is drawn
    // in that case.
    if (CtlToolsEfx::getInstance()->getRecord(SelectToolType::PreLevel))
        return;
    giveBooster();
    if (game::ig_GameTools)
        game::ig_GameTools->showLateOutTool();
}

}  // namespace

void IG_BoostGiftBox::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    if (auto* const button = getMember<QCoreBtn>("btnOpenGift"))
        button->_cbOnClick = [this](QCoreBtn* clicked, int /*tag*/) { openGift(clicked); };
}

void IG_BoostGiftBox::openGift(QCoreBtn* button) {
    if (game::_lyPopupLevel && game::_lyPopupLevel->isLeaving())
        return;
    // The gift level opens its box even without a network. Elsewhere the button is reset before
    // the notice, so that the player can try again.
    if (game::_lvId != outGiftLevel && !QJAVA::isNetwork()) {
        button->ResetButton();
        showNoNetworkNotice();
        return;
    }
    showInterstitial("LuckOut", [self = engine::WeakPtr(this)] {
        if (self)
            self->reveal();
        else
            giveBoosterWithoutBox();
    });
}

void IG_BoostGiftBox::reveal() {
    if (game::_lyPopupLevel)
        game::_lyPopupLevel->onGiftOpened();

    // The booster is stored before the timeline starts, so it does not depend on the animation
    // being played to its end.
    const s_boost_cfg gift = giveBooster();
    addBoosterIcon(getMember<Node>("boostNd1"), gift.type);
    setMemberText("boost_gift_lbNum1", std::to_string(gift.count));
    setMemberVisible("boost_gift_lbNum1", true);
    iPlayAnim("open");
    QQplaySoundEffect("sound_candy_giftbox_open.mp3");
}
