#include "Classes/UI/CellGoal.h"
#include "Classes/UI/LyGame.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/collect/ColEfxFactory.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"

// TODO: the flights are not written yet.
namespace {
void land(WIN_CANDY kind, int remaining) {
    if (CellGoal* const cell =
            game::_lyGame->getCellGoal(CtlWinCondition::getInstance()->getConditionIndex(kind)))
        cell->showCollected(remaining);
}
}  // namespace
int ColEfx::getEfxCount() {
    return 0;
}
void ColEfx::resetEfxCount() {}
void ColEfx::startFlyAnim(GameCandy* candy) {
    if (!forced_)
        land(candy->getGoalKind(), curConditionNum_);
}
void ColEfx::startFlyAnim(TileObj*, WIN_CANDY kind, bool) {
    land(kind, curConditionNum_);
}
ColEfx* ColEfxFactory::create(WIN_CANDY) {
    return engine::create<ColEfx>();
}
