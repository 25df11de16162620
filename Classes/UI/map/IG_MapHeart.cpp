/*
 * Keeps the map's lives display in step with the player's data and hands out a free life on
 * request. Two custom events drive it: a change of lives redraws the count and the plus sign, and
 * the countdown event brings its text along. A press of the button goes through the selector that
 * the scene loader looks up here, and then through the gift pop-up, which adds the life when the
 * gift lands.
 */
#include "Classes/UI/map/IG_MapHeart.h"

#include "Classes/DarvCore/QJAVA.h"
#include "Classes/UI/ScreenHelpers.h"
#include "Classes/UI/WylMapLayer.h"
#include "Classes/UI/dialogs/LyBoostHeartShow.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/CtlLifeCD.h"
#include "Classes/game/PlayerData.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/events/Event.h"
#include "engine/events/EventDispatcher.h"
#include "engine/label/Label.h"
#include "engine/sprite/Sprite.h"
#include "engine/ui/Control.h"

using engine::EventCustom;

namespace {

bool livesAreFull() {
    // Lives above the maximum count as full as well.
    return PlayerData::getInstance()->getLife() >= PlayerData::maxLife;
}

}  // namespace

IG_MapHeart* IG_MapHeart::Layer() {
    return dynamic_cast<IG_MapHeart*>(
        read("IG_MapHeart.lumora", {{"IG_MapHeart", engine::adopt(new IG_MapHeartLoader())}}));
}

IG_MapHeart::IG_MapHeart() {
    engine::EventDispatcher* const events = engine::Director::getInstance()->getEventDispatcher();
    events->addCustomEventListener(EVENT_LIFE_CHANGE, this, [this](EventCustom*) { updateLb(); });
    events->addCustomEventListener(EVENT_LIFE_CD_UPDATE, this, [this](EventCustom* event) {
        // An event without a text is ignored, so the label keeps its last countdown.
        if (const auto* const text = event->getUserData<std::string>())
            updateLifeCD(text);
    });
}

lumora::ControlSelector IG_MapHeart::onResolveORVCCControlSelector(engine::RefCounted* target,
                                                                   const char* name) {
    // The scene file gives the handler by name, so the name is compared by its content. Any other
    // name or target gets null.
    const bool known = target == this && std::string(name) == "onLifeShop";
    return known ? static_cast<lumora::ControlSelector>(&IG_MapHeart::onLifeShop) : nullptr;
}

void IG_MapHeart::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    requireMembers<engine::Control>({"btnLifeShop"});
    requireMembers<engine::Label>({"lbLife", "lbLifeCD"});
    requireMembers<engine::Sprite>({"imgPlus", "imgPlusFull", "sp_lbBg"});
    // Set before updateLb(), which replaces it with "00:00" if the lives are full.
    setMemberText("lbLifeCD", CtlLifeCD::getInstance()->getCDStr());
    updateLb();
}

void IG_MapHeart::onEnter() {
    QCoreLayer::onEnter();
    // Taken on entering, when the widget has its place in the scene. IG_LevelNormal sends its free
    // life to this point.
    game::_ig_mapHeart_wldpos = getWorldPosition("sp_lbBg");
}

// ---- Showing the lives

void IG_MapHeart::updateLife() {
    setMemberText("lbLife", std::to_string(PlayerData::getInstance()->getLife()));
}

void IG_MapHeart::setLifePlusVisible() {
    setMemberVisible("imgPlus", !livesAreFull());
    setMemberVisible("imgPlusFull", livesAreFull());
}

void IG_MapHeart::updateLb() {
    updateLife();
    setLifePlusVisible();
    // The countdown sends no more events once the lives are full.
    if (livesAreFull())
        setMemberText("lbLifeCD", "00:00");
}

void IG_MapHeart::updateLifeCD(const std::string* text) {
    setMemberText("lbLifeCD", *text);
}

void IG_MapHeart::setBtnEnable(bool enable) {
    if (auto* const button = dynamic_cast<engine::Control*>(getByName("btnLifeShop")))
        button->setEnabled(enable);
}

// ---- The free life

void IG_MapHeart::onLifeShop(engine::RefCounted* /*sender*/, int /*event*/) {
    // The network is checked first, so the notice appears even when the lives are full.
    if (!QJAVA::isNetwork()) {
        showNoNetworkNotice();
    } else if (!livesAreFull() && WylMapLayer::canOpenDialog()) {
        playButtonSound();
        // The callback holds a reference to the widget, since the map may drop it while the pop-up
        // is open.
        LyBoostHeartShow::show(
            [self = engine::RefPtr(this)](LyBoostHeartShow* popup) { self->claimLife(popup); });
    }
}

void IG_MapHeart::claimLife(LyBoostHeartShow* popup) {
    // The pop-up's claim retains this widget.
    popup->openGift("ANIM_OPEN_HEART", [this, popup] {
        // The position is read when the gift sets off, not when the pop-up opens, and the life is
        // added only after the flight.
        popup->flyGiftTo(getWorldPosition("sp_lbBg"), [] { PlayerData::getInstance()->addLife(1); });
    });
}
