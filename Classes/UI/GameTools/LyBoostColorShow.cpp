/*
 * Loads the gift dialog and fills it on entry: it asks for an interstitial, hides the two icons
 * that the scene brings along and adds the icon of the booster type set beforehand.
 */
#include "Classes/UI/GameTools/LyBoostColorShow.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/UI/GameTools/Boosters.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/game/CtlAudioMgr.h"

using engine::adopt;

LyBoostColorShow* LyBoostColorShow::Layer() {
    auto* const dialog = dynamic_cast<LyBoostColorShow*>(
        read("lyBoostColorShow.lumora", {{"LyBoostColorShow", adopt(new LyBoostColorShowLoader())},
                                         {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                         {"QCoreBtn", adopt(new QCoreBtnLoader())}}));
    // Without btnOk the player could not confirm and the dialog would stay, so such a scene counts
    // as a failed load.
    return dialog && dialog->getMember<QCoreBtn>("btnOk") ? dialog : nullptr;
}

void LyBoostColorShow::registerCallBack(const std::function<void()>& onConfirmed) {
    onClick("btnOk", [this, onConfirmed] { leave(onConfirmed); });
}

void LyBoostColorShow::onEnter() {
    Dialog::onEnter();
    showInterstitial("LuckOut");
    setMemberVisible("imgIcon", false);
    setMemberVisible("imgIcon1", false);
    addBoosterIcon(getMember<Node>("boostNd"), type_);
    constexpr float iconAppears = 0.25f;
    CtlAudioMgr::getInstance()->playEffectForDelay("sound_candy_giftbox_open.mp3", iconAppears);
}
