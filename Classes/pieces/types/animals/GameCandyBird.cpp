/*
 * Hatches an egg into a coloured bird on one hit and collects the bird on a later one. data_ holds
 * the stage: beatSelf hatches while it is above 1 and removes the bird at 1. takesNeighborHit
 * decides which dying neighbours count, and gives a colourless egg the colour it hatches in.
 */
#include "Classes/pieces/types/animals/GameCandyBird.h"

#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/pieces/Variants.h"

namespace {

constexpr char shells[] = "efx_die_Candy_BirdEgg";

// In seconds.
constexpr float crackDelay = 1.0f / 12;
constexpr float flutterDelay = 0.05f;
constexpr float songDelay = 0.4f;

// An empty first rule, or a draw that is no ordinary colour, gives red.
CANDY_COLOR drawLevelColor() {
    const SpawnRule& rule = CtlLevelData::getInstance()->getFirstRule();
    const CANDY_COLOR color = rule.empty() ? CANDY_COLOR_NONE : OrvUtil::pick(rule).color;
    return isOrdinaryColor(color) ? color : CANDY_COLOR_RED;
}

}  // namespace

GameCandyBird::GameCandyBird()
    : FigureCandy({.drops = true,
                   .keepsColor = true,
                   .neighborRule = NeighborRule::SameColor,
                   .goal = WIN_CANDY_CANDYJAR}) {}

void GameCandyBird::initUI() {
    // An egg may stay without a colour until it is hit, but a bird needs one for its animation
    // names.
    if (!isEgg() && !isOrdinaryColor(color_))
        color_ = CANDY_COLOR_RED;
    showFigure("Candy_Init_bird", "Candy_Init_bird");
}

void GameCandyBird::setColor(CANDY_COLOR color) {
    color_ = isOrdinaryColor(color) ? color : drawLevelColor();
}

std::string GameCandyBird::getIdle() const {
    return isEgg() ? "egg_all" : variantOf(getAnimation(), {2, 2, 2, 1, 6, 6});
}

void GameCandyBird::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(isEgg() ? refusal : "sound_candy_bird_ring_2.mp3");
    play(isEgg() ? "egg_all_tap" : getAnimation() + "tap");
}

bool GameCandyBird::takesNeighborHit(const GameCandy& dying, const Cell& /*cell*/) {
    // Once a colour is set, only a neighbour of that colour counts.
    if (color_ != CANDY_COLOR_NONE)
        return color_ == dying.getColor();
    setColor(dying.getColor());
    return true;
}

void GameCandyBird::beatSelf(bool delayed) {
    if (isEgg()) {
        // A delayed hit brings no colour of its own. Passing CANDY_COLOR_NONE makes setColor draw
        // one from the level, while other hits keep an ordinary color_ as it is.
        setColor(delayed ? CANDY_COLOR_NONE : color_);
        hatch();
    } else if (data_ == 1) {
        dead();
        playHitSound("sound_die_candy_bird.mp3", flutterDelay);
        playHitSound("sound_candy_bird_ring_1.mp3", songDelay);
        removeAndChangeGridState(getDeadDelay());
    }
}

void GameCandyBird::hatch() {
    // isEgg is false from here on, so the idle after the hatching animation is the bird's.
    data_ = 1;
    playHitSound("sound_die_candy_egg.mp3");
    play("egg_allto" + std::to_string(color_));
    after(crackDelay, "SCHEDULE_ONCE_EGG_DEAD", [this] { showImpact(shells, "impact_1"); });
    holdCellsFor(getDeadDelay());
}

void GameCandyBird::showDeadEfx() {
    showImpact(shells, "impact_2");
    showImpact("efx_die_Candy_7_" + std::to_string(color_));
}
