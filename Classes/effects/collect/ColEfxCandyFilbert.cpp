/*
 * Slides an animal down its column to the springs below the board and throws it off to one side.
 * The exit is chosen first, as it decides the animation of both animal and springs, the time of
 * the jump and where it ends. The piece's skeleton acts as its own carrier: it lies directly on
 * the effect layer, runs the whole sequence, and is removed by the landing.
 */
#include "Classes/effects/collect/ColEfxCandyFilbert.h"

#include <algorithm>
#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/effects/collect/FlightParts.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Figure.h"

using namespace engine;

namespace {

constexpr float shortestSlide = 0.05f;
constexpr float smallSlidePerRow = 1.0f / 12;
constexpr float largeSlidePerRow = 0.05f;
constexpr float slideRate = 3;
/// The time that the springs take to throw the animal.
constexpr float windUpSeconds = 1.0f / 6;
constexpr float cheerDelay = 0.2f;

constexpr std::pair<WIN_CANDY, const char*> voices[] = {
    {WIN_CANDY_DROP_1, "dog"},        {WIN_CANDY_DROP_2, "chick"},       {WIN_CANDY_DROP_3, "cow"},
    {WIN_CANDY_DROP_4, "leopard"},    {WIN_CANDY_DROP_5, "dog"},         {WIN_CANDY_DROP_6, "chick"},
    {WIN_CANDY_DROP_7, "cow"},        {WIN_CANDY_DROP_8, "leopard"},     {WIN_CANDY_DROP_BIG_1, "penguin"},
    {WIN_CANDY_DROP_BIG_2, "monkey"}, {WIN_CANDY_DROP_BIG_3, "penguin"},
};

void playBounceSounds(WIN_CANDY kind) {
    CtlAudioMgr* const audio = CtlAudioMgr::getInstance();
    // The delay equals the pause before the jump, so the bounce is heard as the animal leaves the
    // springs. Kinds missing from the table make this sound but have no voice.
    audio->playEffectForDelay("sound_candy_filbert_bounce.mp3", windUpSeconds);
    for (const auto& [speaker, voice] : voices) {
        if (speaker == kind)
            audio->playEffectForDelay(std::string("sound_candy_filbert_victory_") + voice + ".mp3",
                                      cheerDelay);
    }
}

// A large animal needs an exit in only one of its columns, so the others may have no spring.
void playSprings(int firstColumn, int count, const char* animation) {
    for (int column = firstColumn; column < firstColumn + count; column++) {
        if (Figure* const spring = game::_IG_TileMap->getDropRoadArray()[column].get())
            spring->play(animation);
    }
}

}  // namespace

void ColEfxCandyFilbert::fly(const GameCandy& candy) {
    const int side = candy.getSide();
    const int column = static_cast<int>(cell_.x);
    const bool isLarge = side > 1;
    // The exit is chosen from the middle column, rounded to the left: at column 4, a side of 2
    // gives 4 and a side of 3 gives 5.
    const Exit exit = chooseExit(column + (side - 1) / 2);

    QCoreSpine* const animal = takeSkeleton(candy, game::_lyGame->getLyEfx());
    animal->setLocalZOrder(getKindZOrder());
    animal->setPosition(candy.getBlockPosition());
    playOnFlight(animal, "downing", exit.animation);

    // A piece at or below the exit row would give a negative distance, so it counts as 0 rows.
    const float rows = std::max(game::_dropPos.y - cell_.y, 0.0f);
    // Three rows take a small animal 0.05 + 3/12 = 0.3 s and a large one 0.05 + 0.15 = 0.2 s.
    const float slideSeconds = shortestSlide + rows * (isLarge ? largeSlidePerRow : smallSlidePerRow);
    const float drop = rows * board::cellSize + (isLarge ? board::halfCell : smallCreatureDrop);
    const Vec2 onSprings = candy.getBlockPosition() - Vec2(0, drop);
    // All values are copied and the flight is not captured, so the bounce works without it. The
    // animal exists at that time because it runs this action itself.
    const auto bounce = [animal, exit, column, side, kind = kind_] {
        animal->setAnimation(0, exit.animation, false);
        playSprings(column, side, exit.animation);
        playBounceSounds(kind);
    };
    animal->runAction(Sequence::create({
        EaseInOut::create(MoveTo::create(slideSeconds, onSprings), slideRate),
        CallFunc::create(bounce),
        DelayTime::create(windUpSeconds),
        JumpTo::create(exit.seconds, {exit.x, onSprings.y}, 10 * randomBetween(30, 40), 1),
        createLanding(),
    }));
}
