/*
 * Leads the player through a level's guide scenes: the level number selects a table entry, each
 * scene's button callback brings up the next scene, and a custom event reports the end.
 * findGuide() has to come first, since it also rewinds the scene counter.
 */
#include "Classes/board/CtlGameGuide.h"

#include "Classes/DarvCore/QCoreBtn.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/game/game.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"

const s_guide_info* CtlGameGuide::findGuide(int level, std::span<const s_guide_info> guides) {
    guide_ = nullptr;
    shownScenes_ = 0;
    // If several entries name the same level, the last one wins.
    for (const s_guide_info& guide : guides) {
        if (guide.levelId == level)
            guide_ = &guide;
    }
    return guide_;
}

void CtlGameGuide::showGuideCCB() {
    // The counter moves on before the scene is loaded, so a skipped scene is not tried again.
    // Without a guide the event goes out at once.
    while (guide_ && shownScenes_ < guide_->scenes.size()) {
        QCoreLayer* const scene = QCoreLayer::Layer(guide_->scenes[shownScenes_++].file);
        QCoreBtn* const button = scene ? scene->getMember<QCoreBtn>("callbackBtn") : nullptr;
        // A scene that could not be closed is skipped.
        if (!button)
            continue;
        game::_lyGame->addChild(scene);
        button->_cbOnClick = [this, scene](QCoreBtn*, int) {
            showGuideCCB();
            scene->removeFromParent();
        };
        return;
    }
    exit();
}

void CtlGameGuide::exit() {
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_GUIDE_EXIT);
}
