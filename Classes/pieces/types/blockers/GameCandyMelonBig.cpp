#include "Classes/pieces/types/blockers/GameCandyMelonBig.h"

#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Throwing.h"
#include "Classes/pieces/Variants.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"

using namespace engine;

namespace {

constexpr int melonLayers = 3;

// In seconds.
constexpr float searchInterval = 1.0f / 6;
constexpr float windUpSeconds = 1.0f / 15;
constexpr float flightSeconds = 7.0f / 15;
constexpr float removalDelay = 4.0f / 15;

}  // namespace

GameCandyMelonBig::GameCandyMelonBig() : FigureCandy({.side = 2, .neighborRule = NeighborRule::Always}) {}

void GameCandyMelonBig::initUI() {
    showDebutFigure("melon", "melon");
}

std::string GameCandyMelonBig::getIdle() const {
    return data_ > 0 ? "normal_" + std::to_string(data_) : "";
}

void GameCandyMelonBig::onEntered() {
    FigureCandy::onEntered();
    playHitSound("sound_candy_flower_debut.mp3");
}

void GameCandyMelonBig::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(rustle);
    play("tap_" + std::to_string(data_));
}

void GameCandyMelonBig::beatSelf(bool /*delayed*/) {
    QQplaySoundEffect(rustle);
    if (--data_ > 0) {
        holdCells();
        play(data_ == 1 ? "normal_2to1" : "normal_3to2");
    } else {
        leaveCells();
        play("goal");
    }
    melon_ = Figure::create("melon_goal", "melon");
    melon_->setPosition(getBlockPosition());
    melon_->play("null");
    game::_lyGame->getLyEfx()->addChild(melon_.get());
    variant_ = variantOf("_", 3);
    waiting_ = false;
    keepTrying(searchInterval, "SCHEDULE_CANDY_MELON_FLY", [this] { return melonFly(); });
}

bool GameCandyMelonBig::melonFly() {
    Figure* const melon = melon_.get();
    GameCandy* const target = game::_IG_TileMap->randomFindCandy({CANDY_TYPE_NORMAL, CANDY_TYPE_CLOCK});
    if (!target) {
        if (!std::exchange(waiting_, true))
            melon->play("goal_wait" + variant_);
        return false;
    }
    QQplaySoundEffect("sound_candy_melon_fly.mp3");
    FiniteTimeAction* const flight = Sequence::create(
        {DelayTime::create(windUpSeconds),
         CallFunc::create([melon, animation = "goal" + variant_] { melon->play(animation); }),
         createHop(flightSeconds, *target)});
    throwOnto(target,
              {.picture = melon,
               .flight = flight,
               .type = CANDY_TYPE_MELON,
               .data = melonLayers,
               .landing = "launch"},
              [] { playHitSound("sound_candy_melon_fall.mp3"); });
    if (data_ > 0)
        releaseCellsAfterHit();
    else
        removeAndChangeGridState(removalDelay);
    return true;
}
