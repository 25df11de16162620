#include "Classes/UI/dialogs/LySettingsOut.h"

#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/dialogs/LyExitGame.h"
#include "Classes/UI/dialogs/LyMark.h"
#include "Classes/UI/dialogs/MySwitchBtn.h"
#include "torvex_sdk/TorvexClass/TorvexSdk.h"

using engine::adopt;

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
    if (getChildByTag(dialogTag))
        return;
    if (LyMark* const rating = LyMark::Layer())
        addChild(rating, 0, dialogTag);
}

void LySettingsOut::offerExit() {
    showInterstitial("Before", [self = engine::WeakPtr(this)] {
        if (self)
            self->handOverTo(LyExitGame::Layer());
    });
}
