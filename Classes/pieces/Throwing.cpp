/*
 * Swaps one piece for another, in the grid at once and on screen only when a thrown picture
 * arrives. throwOnto() marks the cell busy and creates the hidden new piece, then runs the flight,
 * the landing step and the removal of the picture as one sequence. createHop() supplies a flight
 * for it.
 */
#include "Classes/pieces/Throwing.h"

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/game/game.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"

using namespace engine;

void throwOnto(GameCandy* target, const Throw& thrown, const std::function<void()>& onLanded) {
    const Cell cell = target->getLogicPos();
    CtlGridMap::getInstance()->setState(cell, GRID_STATE_BUSY);
    GameCandy* const piece =
        game::_IG_TileMap->createCandyWithFake(cell, thrown.type, CANDY_COLOR_NONE, thrown.data, thrown.fake);
    piece->setVisible(false);

    // Both pieces are held weakly because either may be gone when the picture lands. The cell is
    // released and `onLanded` called even then, so the board does not stay blocked.
    const auto land = [cell, old = WeakPtr(target), piece = WeakPtr(piece), landing = thrown.landing,
                       onLanded] {
        if (old)
            old->removeSelf();
        if (piece) {
            piece->setVisible(true);
            if (QCoreSpine* const figure = landing ? piece->getSpine() : nullptr)
                figure->setAnimation(0, landing, false);
        }
        CtlGridMap::getInstance()->release(cell);
        if (onLanded)
            onLanded();
    };
    if (!thrown.picture->getParent())
        game::_lyGame->getLyEfx()->addChild(thrown.picture);
    thrown.picture->runAction(
        Sequence::create({thrown.flight, CallFunc::create(land), RemoveSelf::create()}));
}

FiniteTimeAction* createHop(float seconds, const GameCandy& target) {
    constexpr float height = 100;
    return JumpTo::create(seconds, target.getCellPosition(), height, 1);
}
