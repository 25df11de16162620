/*
 * The tree goes back and forth between two stages: a hit on a small one makes it grow, and a hit
 * on a grown one makes it throw two eggs and become small again. If there are no plain pieces to
 * aim at, it stays grown and tries again at short intervals. Closing it is final and also ends a
 * search that is still running.
 */
#include "Classes/pieces/types/blockers/GameCandyEggMaker.h"

#include "Classes/board/BoardView.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Throwing.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyEgg.h"
#include "Classes/pieces/controllers/CtlCandyEggMaker.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"

using namespace engine;

namespace {

constexpr char swish[] = "sound_candy_eggmaker_fly.mp3";
constexpr int eggLayers = 2;

// In seconds.
constexpr float hitSeconds = 2.0f / 15;
constexpr float searchInterval = 0.1f;
constexpr float windUpSeconds = 8.0f / 15;
constexpr float flightSeconds = 7.0f / 15;

}  // namespace

GameCandyEggMaker::GameCandyEggMaker()
    : FigureCandy({.fixed = true, .releasesCell = true, .score = 0, .neighborRule = NeighborRule::Always}) {}

void GameCandyEggMaker::initUI() {
    CtlCandyEggMaker::getInstance()->registerCandy(this);
    showDebutFigure("mushroomtree", "mushroom");
}

std::string GameCandyEggMaker::getAnimation(const char* kind) const {
    // Only the grown stage has variants, so the other stages leave the ending out.
    return std::to_string(stage_) + kind + (stage_ == grown ? variant_ : "");
}

std::string GameCandyEggMaker::getIdle() const {
    return getAnimation("_normal");
}

void GameCandyEggMaker::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(refusal);
    play(getAnimation("_tap"));
}

bool GameCandyEggMaker::ignoresHits() const {
    return stage_ == closed || CtlCandyEgg::getInstance()->isEggEnough();
}

void GameCandyEggMaker::beatSelf(bool /*delayed*/) {
    if (ignoresHits())
        return;
    holdCellsFor(hitSeconds);
    if (stage_ == small) {
        stage_ = grown;
        // The variant is kept until the next growth, so that idle, tap, throw and closing all show
        // the same tree.
        variant_ = variantOf("_", 2);
        play("1to2" + variant_);
        playHitSound(swish);
    } else {
        after(hitSeconds, "GameCandy_makeEgg", [this] { makeEgg(); });
    }
}

void GameCandyEggMaker::makeEgg() {
    keepTrying(searchInterval, "SCHEDULE_CANDY_MAKEEGG", [this] { return throwEggs(); });
}

bool GameCandyEggMaker::throwEggs() {
    // This is tested at every attempt, because the tree can close or the goal can be met during
    // the wait. True ends the search, and false asks for another attempt.
    if (stage_ != grown || CtlCandyEgg::getInstance()->isEggEnough())
        return true;
    // A result that is not empty must hold two pieces, since both are used below.
    const std::vector<GameCandy*> targets = game::_IG_TileMap->randomFindTwoCandy({CANDY_TYPE_NORMAL});
    if (targets.empty())
        return false;
    play("2" + variant_ + "to3");
    stage_ = small;
    playHitSound(swish);
    throwEgg(targets[0], "launch_1");
    throwEgg(targets[1], "launch_2");
    return true;
}

void GameCandyEggMaker::throwEgg(GameCandy* target, const char* animation) const {
    Figure* const egg = Figure::create("mushroom", "mushroom");
    egg->setPosition(getCellPosition());
    egg->play("null");
    // The egg waits in its "null" animation while the tree winds up for 8/15 s, then flies for
    // 7/15 s, so it lands one second after the throw began.
    FiniteTimeAction* const flight = Sequence::create(
        {DelayTime::create(windUpSeconds), CallFunc::create([egg, animation] { egg->play(animation); }),
         createHop(flightSeconds, *target)});
    throwOnto(target,
              {.picture = egg,
               .flight = flight,
               .type = CANDY_TYPE_EGG,
               .data = eggLayers,
               .landing = "launch_jump"},
              [] { playHitSound("sound_candy_melon_fall.mp3"); });
}

void GameCandyEggMaker::eggMakerClose() {
    // The animation depends on the stage that the tree is leaving, so the stage is changed last.
    if (stage_ != closed)
        play(stage_ == grown ? "2" + variant_ + "to0" : "1to0");
    stage_ = closed;
}
