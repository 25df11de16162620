/*
 * Keeps two counts, the moves left and the moves made. A played move changes both, while the
 * countdown after a win and added moves change only the first.
 */
#include "Classes/board/CtlMoveLimit.h"

#include "Classes/board/LevelScreen.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/game/game.h"

void CtlMoveLimit::init() {
    left_ = CtlLevelData::getInstance()->getMoveLimit();
    used_ = 0;
}

void CtlMoveLimit::reduceMoveNum() {
    if (left_ < 1)
        return;
    left_--;
    used_++;
    // Tested after the decrement, so going from 11 to 10 warns, and does so again if added moves
    // lift the count back over 10.
    if (left_ == 10)
        game::_lyGame->playMoveLeft10Anim();
    else if (left_ == 5)
        game::_lyGame->playMoveLeft5Anim();
    game::_lyGame->updateMove();
}

void CtlMoveLimit::reduceMoveNumScore() {
    if (left_ < 1)
        return;
    left_--;
    game::_lyGame->updateMove();
}

void CtlMoveLimit::addMoveLimit(int moves) {
    if (CtlLevelData::getInstance()->isTimeLevel())
        return;
    left_ += moves;
    game::_lyGame->updateMove();
}
