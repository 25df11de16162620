/*
 * Extends the shared settings with the rating, the privacy settings and the way out of the app.
 * The rating opens as a child in place of the panel, and the panel returns when it exits. The way
 * out runs after this dialog's own exit: offerExit() starts both a timer and an ad, and either can
 * lead to askToExit(), which hands over to the exit question.
 */
#include "Classes/UI/dialogs/LySettingsOut.h"

#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/LyExitGame.h"
#include "Classes/UI/dialogs/LyMark.h"
#include "Classes/UI/dialogs/MySwitchBtn.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"

using engine::adopt;

namespace {

constexpr float adOpeningSeconds = 1;

}  // namespace

LySettingsOut* LySettingsOut::Layer() {
    return dynamic_cast<LySettingsOut*>(
        read("lySettingsOut.lumora", {{"LySettingsOut", adopt(new LySettingsOutLoader())},
                                      {"QCoreBtn", adopt(new QCoreBtnLoader())},
                                      {"MySwitchBtn", adopt(new MySwitchBtnLoader())}}));
}

void LySettingsOut::onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) {
    SettingsDialog::onNodeLoaded(node, loader);
    onClick("btnMark", [this] { onMark(); });
    onClick("btnExit", [this] { leave([this] { offerExit(); }); });
    onClick("btnPrivate", [] { TorvexSdk::getInstance()->showGDPRPrivacySettings(); });
    setMemberVisible("btnPrivate", TorvexSdk::getInstance()->isPrivacySettingsButtonEnabled());
}

void LySettingsOut::onMark() {
    // The tag lets one rating exist at a time, so a second tap does nothing. If the rating cannot
    // be loaded, the panel stays visible.
    LyMark* const rating = getChildByTag(dialogTag) ? nullptr : LyMark::Layer();
    if (!rating)
        return;
    // The rating takes the panel's place in front of the same shade. Two would make the map almost black.
    rating->setMemberVisible("shade", false);
    setMemberVisible("panel", false);
    rating->setCbOnExit([this](const std::string&, QCoreLayer*) { setMemberVisible("panel", true); });
    addChild(rating, 0, dialogTag);
}

void LySettingsOut::offerExit() {
    // An ad that has not opened by then may never open, and nothing answers until the question comes.
    scheduleOnce(
        [this](float) {
            // After one second without an open ad, the question comes by itself. If an ad is open,
            // the callback below asks instead.
            if (!ad::AdUtils::shared()->getInterstitialUtils()->getOpenAd().isOpen())
                askToExit();
        },
        adOpeningSeconds, "adOpening");
    // The callback may come after the timer has already handed over and this dialog is gone, so it
    // holds a weak pointer.
    showInterstitial("Before", [self = engine::WeakPtr(this)] {
        if (self)
            self->askToExit();
    });
}

void LySettingsOut::askToExit() {
    handOverTo(LyExitGame::Layer());
}
