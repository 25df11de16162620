/*
 * Builds the map screen from its scene file and connects its buttons to the game's services and
 * dialogs. onNodeLoaded() publishes the screen in game::_wylMapLayer, wires the buttons and may
 * start the lives timer. onEnter() then either schedules the jump into a level or, if the player
 * stays here, the launch interstitial. Dialogs and the level are added to the screen's parent, so
 * both need the screen to be in a scene.
 */
#include "Classes/UI/WylMapLayer.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/DarvCore/QJAVA.h"
#include "Classes/DarvCore/TorvexMapIconAdLayer.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylGameLayer.h"
#include "Classes/UI/WylLoading.h"
#include "Classes/UI/dialogs/LyBoostHeartShow.h"
#include "Classes/UI/dialogs/LySettingsOut.h"
#include "Classes/UI/map/IG_MapHeart.h"
#include "Classes/UI/map/IG_MapPower.h"
#include "Classes/UI/map/LyMap.h"
#include "Classes/UI/map/LyPower.h"
#include "Classes/game/CtlLifeCD.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/scene/Scene.h"

using engine::adopt;
using engine::Director;

WylMapLayer* WylMapLayer::Layer() {
    return dynamic_cast<WylMapLayer*>(
        read("wylMapLayer.lumora", {{"WylMapLayer", adopt(new WylMapLayerLoader())},
                                    {"LyMap", adopt(new LyMapLoader())},
                                    {"QCoreLayer", adopt(new QCoreLayerLoader())},
                                    {"QCoreBtn", adopt(new QCoreBtnLoader())},
                                    {"IG_MapHeart", adopt(new IG_MapHeartLoader())},
                                    {"IG_MapPower", adopt(new IG_MapPowerLoader())},
                                    {"TorvexMapIconAdLayer", adopt(new TorvexMapIconAdLayerLoader())}}));
}

bool WylMapLayer::canOpenDialog() {
    // LyBoostHeartShow is asked separately from the dialog tag, since either can be open without
    // the other being found. A running scene is required.
    return !Director::getInstance()->getRunningScene()->getChildByTag(dialogTag) &&
           !LyBoostHeartShow::isOpen() && !WylLoading::isScreenLeaving();
}

LyMap* WylMapLayer::getLyMap() const {
    return getMember<LyMap>("lyMap");
}

void WylMapLayer::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    game::_wylMapLayer = this;
    // The icon must exist, but runs by itself.
    requireMembers<TorvexMapIconAdLayer>({"torvexAds"});
    if (auto* const settings = getMember<QCoreBtn>("btnSetting"))
        settings->_cbOnClick = [this](QCoreBtn* button, int tag) { onSetting(button, tag); };
    if (auto* const update = getMember<QCoreBtn>("IG_UpdateVersion")) {
        // The update button is hidden when the installed version is already the highest.
        update->setVisible(!QJAVA::Java_isMaxVersion());
        update->_cbOnClick = [this](QCoreBtn* button, int tag) { onUpdateVersion(button, tag); };
    }
    // With the power system off, the timer starts at any level. With it on, the player must have
    // passed LyPower::firstLevel.
    if (!game::_powerSystemEnable || PlayerData::getInstance()->getMaxLevel() > LyPower::firstLevel)
        CtlLifeCD::getInstance()->start();
    playMapMusic();
}

void WylMapLayer::onEnter() {
    QCoreLayer::onEnter();
    setTag(WylLoading::screenTag);
    setMemberVisible("IG_MapHeart", true);
    if (engine::Node* const power = getByName("IG_MapPower"))
        power->setVisible(game::_powerSystemEnable);
    // Read once, here, so setGotoWylGameLayer() has no effect after the screen has entered the
    // scene.
    if (goToLevel_) {
        scheduleOnce(
            [this](float) {
                // If the level cannot be created, the player simply stays on the map.
                if (WylGameLayer* const level = WylGameLayer::Layer())
                    getParent()->addChild(level);
            },
            0.8f, "SCHEDULE_ONCE_GOTOWYLGAMELAYER");
    } else {
        scheduleLaunchInterstitial(this, "GameLunch_isReady");
    }
}

void WylMapLayer::onSetting(QCoreBtn* button, int /*tag*/) {
    button->ResetButton();
    // The dialog becomes a sibling of the map under dialogTag. While the parent is the running
    // scene, this makes canOpenDialog() refuse a second one.
    if (LySettingsOut* const settings = canOpenDialog() ? LySettingsOut::Layer() : nullptr)
        getParent()->addChild(settings, 0, dialogTag);
}

void WylMapLayer::onUpdateVersion(QCoreBtn* button, int /*tag*/) {
    button->ResetButton();
    QJAVA::Java_showUpdateVersionDialog();
}
