/*
 * Shows the extra moves or the icon of the pre-level booster in a scene read from a file, and
 * plays its timeline on entering.
 */
#include "Classes/UI/GameTools/IG_BoostCandyEfx.h"

#include "Classes/UI/GameTools/Boosters.h"
#include "Classes/UI/GameTools/CtlToolsEfx.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "engine/sprite/Sprite.h"

using engine::adopt;

IG_BoostCandyEfx* IG_BoostCandyEfx::Layer() {
    return dynamic_cast<IG_BoostCandyEfx*>(
        read("IG_BoostOutShow.lumora", {{"IG_BoostCandyEfx", adopt(new IG_BoostCandyEfxLoader())},
                                        {"QCoreLayer", adopt(new QCoreLayerLoader())}}));
}

void IG_BoostCandyEfx::onEnter() {
    QCoreLayer::onEnter();
    Node* const holder = getMember<Node>("boostOutNd");
    if (isStepBoost_) {
        // The scene may lack this member. The other branch needs no such test, because
        // addBoosterIcon() accepts a null parent.
        if (holder)
            holder->addChild(createSprite("boost_Item_inGame_move.png"));
        QQplaySoundEffect("sound_gameAddLife.mp3");
    } else if (const s_boost_cfg* const record =
                   CtlToolsEfx::getInstance()->getRecord(SelectToolType::PreLevel)) {
        addBoosterIcon(holder, record->type);
    }
    // This plays even if there was nothing to put into the holder.
    iPlayAnim("init");
}
