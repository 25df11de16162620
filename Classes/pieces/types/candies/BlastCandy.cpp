/*
 * Shows and fires the pieces described by a Kind, which supplies the skeleton, the animation
 * suffix, the overlay and the effect. initUI either puts the skeleton straight on the piece or,
 * for a piece created waiting, has showWaiting nest it in a scene. fire then starts the effect
 * from the piece's cell and colour.
 */
#include "Classes/pieces/types/candies/BlastCandy.h"

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/BoardView.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/clear/EfxCandyDie.h"
#include "Classes/game/game.h"

namespace {

constexpr char waiting[] = "wait_for_dead";

}  // namespace

BlastCandy::BlastCandy(const Kind& kind)
    : SpecialCandy({.drops = true,
                    .matches = true,
                    .ordinary = true,
                    .hitsTile = true,
                    .releasesCell = true,
                    .score = 350,
                    .goal = kind.goal}),
      kind_(kind) {}

void BlastCandy::initUI() {
    const std::string idle = getAnimation(deadImmediately_ ? waiting : "normal");
    skeleton_ = createSkeleton(kind_.skeleton, "Candy_super", kind_.scale, idle);
    // A piece from a gift box skips the entry. For the suffix "_3" an ordinary one starts with
    // "debut_3".
    skeleton_->setAnimation(0, deadImmediately_ || fromGiftBox_ ? idle : getAnimation("debut"), false);
    if (deadImmediately_)
        showWaiting();
    else
        addChild(skeleton_.get());
}

void BlastCandy::showWaiting() {
    setCompanion(createFadingScene(kind_.waitingOverlay), game::_IG_TileMap->getLyCandyConnect());
    waitLayer_ = createFadingScene("Candy_Init_HVB.lumora");
    addChild(waitLayer_.get());
    engine::Node* const holder = waitLayer_->getByName("spineNd");
    (holder ? holder : this)->addChild(skeleton_.get());
    // Comes last, because the call does nothing until both the companion and waitLayer_ are set.
    setWaitForDeadForSpe();
}

void BlastCandy::setWaitForDeadForSpe() {
    if (!waitLayer_ || !getCompanion())
        return;
    // The cast holds because waitLayer_ is set only in showWaiting, which makes a scene the
    // companion first.
    static_cast<QCoreLayer*>(getCompanion())->iPlayAnim(waiting);
    waitLayer_->iPlayAnim(waiting);
}

void BlastCandy::showDebutAnim() {
    if (skeleton_)
        skeleton_->setAnimation(0, getAnimation("debut"), false);
}

void BlastCandy::fire() {
    EfxCandyDie* const effect = createEffect(kind_.effect);
    effect->setBeatBySpe(terms_.lowEffect);
    effect->start(getLogicPos(), color_);
}
