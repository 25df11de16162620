/*
 * Gives a piece its pooled skeleton, its glow and its way of firing. The glow sits on two layers
 * of the board and not in the piece, so it has to be removed explicitly. The skeleton passes to an
 * effect in mergeAnim() or createEffect(), whichever comes first. A hit takes the piece off the
 * board and then calls fire(), unless `combined_` is set.
 */
#include "Classes/pieces/SpecialCandy.h"

#include <utility>

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/effects/clear/EfxCandyDieFactory.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"

using engine::Node;

QCoreSpine* SpecialCandy::createSkeleton(const std::string& name, const std::string& atlas, float scale,
                                         const std::string& idle) {
    QCoreSpine* skeleton = CtlGamePool::getInstance()->getSpine(name, atlas);
    if (!skeleton)
        skeleton = engine::create<QCoreSpine>();
    // A pooled skeleton is as its last user left it.
    skeleton->setPosition(0, 0);
    skeleton->setRotation(0);
    skeleton->setOpacity(255);
    skeleton->setScale(scale);
    // The idle animation is started without looping, so each end of it calls this listener, which
    // starts it again. Without an idle name, the skeleton hides when an animation ends.
    skeleton->setCompleteListener([skeleton, idle](int, const std::string&) {
        if (idle.empty())
            skeleton->setVisible(false);
        else
            skeleton->setAnimation(0, idle, false);
    });
    return skeleton;
}

// ---- The glow

void SpecialCandy::addConnectLayer() {
    // While the piece awaits its entrance, the glow is only noted, and playInAniWithDuration()
    // asks for it again. A piece that already glows gets no second pair.
    glowPending_ = isAwaitingEntrance();
    if (glowPending_ || glowBelow_)
        return;
    const auto addGlow = [this](const char* file, Node* layer, int zOrder) {
        Node* const glow = createFadingScene(file);
        glow->setPosition(getCellPosition());
        layer->addChild(glow, zOrder);
        return glow;
    };
    const BoardView* const map = game::_IG_TileMap.get();
    glowBelow_ = addGlow("Spe_Efx_Layer.lumora", map->getLyCandyNormal(), frontZOrder);
    glowAbove_ = addGlow("Spe_Efx_Layer_OO.lumora", map->getLyCandyConnect(), getRowZOrder() + 4);
}

// This also cancels a glow that still waits for the entrance. A piece that has no glow returns
// early and does not pass the removal on.
void SpecialCandy::removeConnectLayer() {
    glowPending_ = false;
    if (!glowBelow_)
        return;
    // The glow is forgotten before the neighbours are asked, so the removal spreads and then stops.
    std::exchange(glowBelow_, nullptr)->removeFromParent();
    std::exchange(glowAbove_, nullptr)->removeFromParent();
    for (const auto neighborOf : {OrvUtil::up, OrvUtil::down, OrvUtil::left, OrvUtil::right}) {
        if (GameCandy* const neighbor = CtlGridMap::getInstance()->getCandy(neighborOf(getLogicPos())))
            neighbor->removeConnectLayer();
    }
}

void SpecialCandy::playInAniWithDuration(float delay, float duration) {
    GameCandy::playInAniWithDuration(delay, duration);
    if (glowPending_)
        addConnectLayer();
}

// ---- Firing

void SpecialCandy::mergeAnim(const Cell& target, EfxCandyDie* effect) {
    if (QCoreSpine* const skeleton = std::exchange(skeleton_, nullptr).get())
        effect->startMergeAnim(skeleton, getLogicPos(), target, getType());
}

// The timer only removes the piece. Unlike removeAndChangeGridState(), it does not release the
// cells that leaveCells() holds.
void SpecialCandy::beatSelf(bool /*delayed*/) {
    dead();
    leaveCells();
    after(getDeadDelay(), "GameCandy_dead", [this] { removeSelf(); });
    if (!combined_)
        fire();
}

// After mergeAnim() the skeleton is gone, and the effect is created without one.
EfxCandyDie* SpecialCandy::createEffect(EFX_TYPE kind) {
    EfxCandyDie* const effect = EfxCandyDieFactory::create(kind);
    if (QCoreSpine* const skeleton = std::exchange(skeleton_, nullptr).get())
        effect->setEfxSpine(skeleton);
    return effect;
}
