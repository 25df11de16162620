#include "Classes/UI/dialogs/IG_BoostGiftBox.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "Classes/UI/GameTools/Boosters.h"
#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/LyPopupLevel.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/game.h"

void IG_BoostGiftBox::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    if (auto* const button = getMember<QCoreBtn>("btnOpenGift"))
        button->_cbOnClick = [this](QCoreBtn* clicked, int /*tag*/) { openGift(clicked); };
}

void IG_BoostGiftBox::openGift(QCoreBtn* button) {
    if (game::_lyPopupLevel && game::_lyPopupLevel->isLeaving())
        return;
    if (game::_lvId != outGiftLevel && !QJAVA::isNetwork()) {
        button->ResetButton();
        showNoNetworkNotice();
        return;
    }
    showInterstitial("LuckOut", [self = engine::WeakPtr(this)] {
        if (self)
            self->reveal();
    });
}

void IG_BoostGiftBox::reveal() {
    if (game::_lyPopupLevel)
        game::_lyPopupLevel->onGiftOpened();

    const s_boost_cfg gift = drawBoosterGift(DEFAULT_BOOST_GIFT);
    CtlToolsEfx::getInstance()->setGameOutToolData(gift);

    addBoosterIcon(getMember<Node>("boostNd1"), gift.type);
    setMemberText("boost_gift_lbNum1", std::to_string(gift.count));
    setMemberVisible("boost_gift_lbNum1", true);
    iPlayAnim("open");
}
