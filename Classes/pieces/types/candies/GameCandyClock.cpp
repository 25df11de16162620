/*
 * Keeps a number of moves in data_ and either pays it out or lets it run down. candyInit sets the
 * number and registers real clocks with CtlCandyClock, and reduceCloNum lowers it. A hit goes
 * through beatSelf, which reports the number and delays the removal; removeSelf then flies what is
 * left to the move counter. A clock that runs out reaches removeSelf with 0 and so pays nothing.
 */
#include "Classes/pieces/types/candies/GameCandyClock.h"

#include <utility>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlMoveLimit.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyClock.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"
#include "engine/label/Label.h"

using namespace engine;

namespace {

constexpr int startCount = 8;
constexpr int minCountFromHat = 2;
constexpr int maxCountFromHat = 5;
constexpr float tickDelay = 1.0f / 12;
constexpr float flightSeconds = 1;
constexpr int tremblingZOrder = 107;

/// Returns a hold for moves that are on their way, or none in a time level, where they do not count.
std::optional<LossHold> holdForMoves() {
    if (CtlLevelData::getInstance()->isTimeLevel())
        return std::nullopt;
    return LossHold();
}

}  // namespace

void GameCandyClock::candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                               CANDY_FAKE fake) {
    // A copy shows the count of the clock that it stands for.
    if (fake == CANDY_FAKE_NONE)
        data = fromGiftBox_ ? OrvUtil::randomInt(minCountFromHat, maxCountFromHat) : startCount;
    // A clock that starts at 3 from a gift box still shows 3 after the first countdown call, then
    // 2 and 1, and runs out on the fourth.
    skipsNextMove_ = fromGiftBox_;
    ColoredCandy::candyInit(cell, type, color, data, fake);
    if (!isFake())
        CtlCandyClock::getInstance()->registerCandy(this);
}

void GameCandyClock::initUI() {
    QCoreLayer* const face = createFadingScene("Candy_Init_12_" + std::to_string(color_) + ".lumora");
    face_ = face;
    setLook(face, face->getSprite("clockSp"));
    showCount(*face, "_lbCloNum");
}

void GameCandyClock::showCount(const QCoreLayer& scene, const char* label) const {
    if (Label* const count = scene.getLabel(label))
        count->setString("+" + std::to_string(data_));
}

void GameCandyClock::setWaitForDeadForSpe() {
    setLocalZOrder(tremblingZOrder);
    ColoredCandy::setWaitForDeadForSpe();
}

void GameCandyClock::reduceCloNum() {
    // The lock is tested first, so a locked clock keeps its skip and uses it on the first call
    // after it is unlocked.
    if (isLock() || std::exchange(skipsNextMove_, false))
        return;
    // A clock that is falling, or that an effect holds, cannot clear itself. It runs out with the next move.
    if (data_ <= 1 && !CtlGridMap::getInstance()->canBeat(getLogicPos()))
        return;
    // From 1 the count falls to 0 and the clock leaves through runOut, so its face never shows
    // "+0".
    if (--data_ <= 0) {
        runOut();
        return;
    }
    showCount(*face_.get(), "_lbCloNum");
    playHitSound("sound_candy_clock.mp3", tickDelay);
    face_->iPlayAnim("reduce");
}

void GameCandyClock::showLoseAnim() {
    face_->iPlayAnim("end");
}

void GameCandyClock::runOut() {
    dead();
    leaveCells();
    // Unlike beatSelf, this path neither hits the neighbours nor reports a number to
    // CtlCandyClock.
    after(burstSeconds, "GameCandy_dead", [this] {
        releaseCells();
        removeSelf();
    });
}

void GameCandyClock::beatSelf(bool /*delayed*/) {
    dieAndHitNeighbors();
    CtlCandyClock::getInstance()->addClockWinNum(data_);
    // Covers the wait before removal. removeSelf takes a second hold for the flight while this one
    // still stands, so there is no gap between them.
    hold_ = holdForMoves();
    removeAndChangeGridState(getDeadDelay(burstSeconds));
}

void GameCandyClock::showDeadEfx() {
    playBurst(CtlGamePool::getInstance()->getCandyNormalDieEfx(color_));
}

void GameCandyClock::removeSelf() {
    if (data_ > 0 && !isFake()) {
        QCoreLayer* const bonus = createFadingScene("goal_candy_12.lumora");
        // Must come before the exchange below sets data_ to 0, or the flying label would read
        // "+0".
        showCount(*bonus, "_lbNum");
        Node* const layer = game::_lyGame->getLyEfx();
        bonus->setPosition(getPosition());
        layer->addChild(bonus);
        const Vec2 counter = layer->convertToNodeSpace(game::_lyGame->getMoveLimitPosition());
        // Taking the number out of data_ means that a second call to removeSelf pays nothing. The
        // hold stays with the callback until the moves have been added.
        const auto pay = [moves = std::exchange(data_, 0), hold = holdForMoves()] {
            CtlMoveLimit::getInstance()->addMoveLimit(moves);
        };
        bonus->runAction(Sequence::create(
            {MoveTo::create(flightSeconds, counter), CallFunc::create(pay), RemoveSelf::create()}));
    }
    ColoredCandy::removeSelf();
}
