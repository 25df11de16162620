/*
 * Switches between two skeletons, one for the entry and one for rest. A new piece plays the entry
 * and changes over after 0.95 seconds, while one from a gift box rests at once. Merging and firing
 * force the change early, so the resting skeleton is the one on view from then on.
 */
#include "Classes/pieces/types/candies/GameCandyRainbow.h"

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/effects/clear/EfxCandyDie.h"

namespace {

constexpr float skeletonScale = 1.18f;
constexpr float debutSeconds = 0.95f;

}  // namespace

GameCandyRainbow::GameCandyRainbow()
    : SpecialCandy({.drops = true,
                    .keepsColor = true,
                    .matches = true,
                    .hitsTile = true,
                    .releasesCell = true,
                    .score = 1000,
                    .goal = WIN_CANDY_RAINBOW}) {}

void GameCandyRainbow::initUI() {
    skeleton_ = createSkeleton("Candy_Init_6", "Candy_Init_6", skeletonScale, getAnimation("normal"));
    addChild(skeleton_.get());
    if (fromGiftBox_) {
        // Returns before debutSkeleton_ exists, so a later showDebutAnim does nothing.
        showResting();
        return;
    }
    skeleton_->setVisible(false);
    debutSkeleton_ = createSkeleton("Candy_Init_6_debut", "Candy_Init_6_debut", skeletonScale, "");
    addChild(debutSkeleton_.get());
    showDebutAnim();
}

void GameCandyRainbow::showDebutAnim() {
    if (!debutSkeleton_)
        return;
    debutSkeleton_->setAnimation(0, getAnimation("debut"), false);
    after(debutSeconds, "Rainbow_debut_end", [this] { showResting(); });
}

// May run twice, early from a merge or from firing and again from the entry's timer. The second
// call only restarts the resting animation.
void GameCandyRainbow::showResting() {
    if (debutSkeleton_)
        debutSkeleton_->setVisible(false);
    if (skeleton_) {
        skeleton_->setVisible(true);
        skeleton_->setAnimation(0, getAnimation("normal"), false);
    }
}

void GameCandyRainbow::mergeAnim(const Cell& target, EfxCandyDie* effect) {
    showResting();
    SpecialCandy::mergeAnim(target, effect);
}

void GameCandyRainbow::fire() {
    showResting();
    createEffect(EFX_TYPE_RAINBOW)->start(getLogicPos(), color_, {getLogicPos()});
}
