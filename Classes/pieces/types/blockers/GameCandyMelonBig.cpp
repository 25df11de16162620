/*
 * Runs a plant that throws a melon at each hit. beatSelf() takes a layer, puts a melon on the
 * effects layer and starts a repeated search, in which melonFly() looks for a target until it
 * finds one. The plant stays in existence as long as the search runs, even without layers, because
 * the search uses its state. Once the melon is thrown, the plant frees its cells or is removed.
 */
#include "Classes/pieces/types/blockers/GameCandyMelonBig.h"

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

constexpr char searchKey[] = "SCHEDULE_CANDY_MELON_FLY";
constexpr int melonLayers = 3;
/// The failed searches after which a plant without layers gives its cells back. They take three seconds, in
/// which any piece that is on its way has landed.
constexpr int searchesBeforeRelease = 18;

// In seconds.
constexpr float searchInterval = 1.0f / 6;
constexpr float windUpSeconds = 1.0f / 15;
constexpr float flightSeconds = 7.0f / 15;
constexpr float removalDelay = 4.0f / 15;

constexpr std::initializer_list<CANDY_TYPE> targetTypes = {CANDY_TYPE_NORMAL, CANDY_TYPE_CLOCK};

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
    // Plays the change between two counts: a hit that leaves 2 layers plays normal_3to2, one that
    // leaves 1 plays normal_2to1.
    if (--data_ > 0) {
        holdCells();
        play(data_ == 1 ? "normal_2to1" : "normal_3to2");
    } else {
        leaveCells();
        play("goal");
    }
    // The melon is no child of the plant, so it stays in view when the plant is hidden and can fly
    // on after the plant is removed.
    melon_ = Figure::create("melon_goal", "melon");
    melon_->setPosition(getBlockPosition());
    melon_->play("null");
    game::_lyGame->getLyEfx()->addChild(melon_.get());
    // Chosen once for each melon, so that its waiting and its flying animation belong together.
    variant_ = variantOf("_", 3);
    failedSearches_ = 0;
    keepTrying(searchInterval, searchKey, [this] { return melonFly(); });
}

bool GameCandyMelonBig::waitsInVain() const {
    return isScheduled(searchKey) && game::_IG_TileMap->findFreeCandies(targetTypes).empty();
}

bool GameCandyMelonBig::melonFly() {
    Figure* const melon = melon_.get();
    GameCandy* const target = game::_IG_TileMap->randomFindCandy(targetTypes);
    if (!target) {
        // After a win the board vanishes, and the melon with it.
        melon->setVisible(game::_IG_TileMap->isVisible());
        failedSearches_++;
        if (failedSearches_ == 1)
            melon->play("goal_wait" + variant_);
        // The piece that it waits for may have to come through these cells.
        if (failedSearches_ == searchesBeforeRelease && data_ < 1) {
            // Only hidden, not removed, since the search still has to run on this object. The
            // count equals the limit in one search only, so the cells are given back once.
            setVisible(false);
            releaseCells();
        }
        return false;
    }
    QQplaySoundEffect("sound_candy_melon_fly.mp3");
    // The hop ends 8/15 of a second from now, but a plant without layers may be gone after 4/15.
    // The callback therefore holds the melon and the finished name, and not the plant.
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
    // A plant with layers stays and only frees its cells. One without layers frees them as it
    // goes, unless 18 failed searches have already made it do so; then another piece may be there,
    // and the cells must be left alone.
    if (data_ > 0)
        releaseCellsAfterHit();
    else if (failedSearches_ < searchesBeforeRelease)
        removeAndChangeGridState(removalDelay);
    else
        removeSelf();
    return true;
}
