/*
 * Moves a picture of a collected item to its goal and lowers the number shown there. Starting a
 * flight records its origin and goal index, then builds a carrier whose action sequence does the
 * rest: travel, arrival, removal. The carrier and the flight are separate nodes, so the last
 * actions hold the flight weakly and cope with its absence. Pictures for the same goal share a
 * count in CtlWinCondition, which spaces out their starts.
 */
#include "Classes/effects/collect/ColEfx.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Classes/board/BoardView.h"
#include "Classes/board/CellGoal.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/tiles/TileObj.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/collect/FlightParts.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/game.h"
#include "Classes/pieces/controllers/CtlCandyWasher.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

/// These count in the next frame, without a journey.
constexpr WIN_CANDY groundedKinds[] = {
    WIN_CANDY_PAPER,     WIN_CANDY_LOCK,          WIN_CANDY_PUZZLE,
    WIN_CANDY_CURTAIN,   WIN_CANDY_MONSTER_BIG_1, WIN_CANDY_MONSTER_BIG_2,
    WIN_CANDY_MONSTER_1, WIN_CANDY_MONSTER_2,     WIN_CANDY_SOAP,
};

constexpr Swoop pictureSwoop{
    .dip = 140, .dipPerRow = 35, .startScale = 1.3f, .peakScale = 1.3f, .settleSeconds = 0.2f};
/// Pictures that set off together land this far apart.
constexpr float staggerSeconds = 0.1f;
constexpr float shrinkSeconds = 0.3f;

/// Adds `change` to the goal's pictures in the air, and returns how many there were before.
int countInAir(int goalIndex, int change) {
    // The array serves as a plain count of pictures per goal. An index of -1, for a goal that the
    // level lacks, changes nothing and gives 0, so such pictures have no stagger.
    auto& inAir = CtlWinCondition::getInstance()->getAnimTimeArray();
    if (goalIndex < 0 || goalIndex >= std::ssize(inAir))
        return 0;
    return std::exchange(inAir[goalIndex], inAir[goalIndex] + change);
}

}  // namespace

ColEfx::~ColEfx() {
    // The count may have been reset while this flight was in the air.
    _efxCount = std::max(_efxCount - 1, 0);
}

// ---- Starting

void ColEfx::startFlyAnim(GameCandy* candy) {
    setOrigin(candy->getLogicPos(), candy->getGoalKind());
    fly(*candy);
}

// This overload and the next go straight to flyPicture(). A subclass's fly() runs only for the
// overload that takes a piece.
void ColEfx::startFlyAnim(TileObj* object, WIN_CANDY kind, bool animate) {
    const Cell& cell = object->getLogicPos();
    startFlyAnim(cell, CtlGridMap::getInstance()->getGridPosition(cell), kind, animate);
}

void ColEfx::startFlyAnim(const Cell& cell, const Vec2& start, WIN_CANDY kind, bool animate) {
    setOrigin(cell, kind);
    // This has to follow setOrigin(), which puts the start at the centre of the cell.
    start_ = start;
    flyPicture(animate);
}

void ColEfx::setOrigin(const Cell& cell, WIN_CANDY kind) {
    kind_ = kind;
    cell_ = cell;
    start_ = CtlGridMap::getInstance()->getGridPosition(cell);
    goalIndex_ = CtlWinCondition::getInstance()->getConditionIndex(kind);
}

void ColEfx::fly(const GameCandy& /*candy*/) {
    flyPicture(true);
}

void ColEfx::flyPicture(bool animate) {
    Node* const carrier = addCarrier(plainZOrder);
    carrier->addChild(createPicture());
    // The count from before this picture sets its delay: with two already in the air, the third
    // waits 2 * 0.1 = 0.2 s. Grounded kinds are counted too, and are taken off again by the same
    // callback below.
    const float delay = staggerSeconds * static_cast<float>(countInAir(goalIndex_, 1));
    const bool flies = animate && std::count(std::begin(groundedKinds), std::end(groundedKinds), kind_) == 0;
    // The callback that lowers the count captures the index and not the flight, so the count is
    // put right even if the flight is gone by then.
    carrier->runAction(Sequence::create({
        flies ? createSwoop(pictureSwoop, cell_.y, aimAtGoal(), delay) : DelayTime::create(0),
        CallFunc::create([goalIndex = goalIndex_] { countInAir(goalIndex, -1); }),
        createLanding(),
    }));
}

// ---- Where to

Vec2 ColEfx::aimAtGoal() const {
    return goalIndex_ < 0 ? aimAside()
                          : fromWorld(CtlWinCondition::getInstance()->getGoalPosition(goalIndex_));
}

Vec2 ColEfx::aimAtOpenGoal() const {
    return forced_ ? aimAside() : aimAtGoal();
}

// Each call draws a side anew. A caller that needs the target more than once has to keep the
// result.
Vec2 ColEfx::aimAside() {
    return fromWorld(OrvUtil::randomInt(0, 1) == 1 ? game::_lyGame->getRightFlyPos()
                                                   : game::_lyGame->getLeftFlyPos());
}

Vec2 ColEfx::fromWorld(const Vec2& point) {
    return game::_lyGame->getLyEfx()->convertToNodeSpace(point);
}

// Rows count downward from the map's first: with a first row of 2, a cell in row 5 has a depth of
// 3.
float ColEfx::getDepth() const {
    return cell_.y - static_cast<float>(game::_IG_TileMap->getMapMinY());
}

// Height enters only through the row, and width only through the horizontal distance; the target's
// own height has no influence.
float ColEfx::getSecondsTo(const Vec2& target, const Pace& pace) const {
    return pace.seconds + pace.secondsPerRow * getDepth() +
           std::abs(target.x - start_.x) / pace.pointsPerSecond;
}

// ---- What flies

Node* ColEfx::addCarrier(int zOrder) const {
    Node* const carrier = Node::create();
    carrier->setCascadeOpacityEnabled(true);
    carrier->setPosition(start_);
    game::_lyGame->getLyEfx()->addChild(carrier, zOrder);
    return carrier;
}

// A kind outside the table gets an empty node, so the flight still runs and lands, only with
// nothing to see.
Node* ColEfx::createPicture() const {
    return kind_ >= 0 && kind_ < std::ssize(GOAL_IMG_MATCH) ? createSprite(GOAL_IMG_MATCH[kind_])
                                                            : Node::create();
}

// ---- Landing

FiniteTimeAction* ColEfx::createArrival(const Arrival& arrival) {
    // The carrier may outlive the flight, for which the weak pointer is checked. A forced flight
    // leaves the goal's number alone unless the arrival asks otherwise.
    return CallFunc::create([flight = WeakPtr(this), arrival] {
        if (flight && (!flight->forced_ || arrival.countsWhenForced))
            flight->showArrival(arrival.collectSound);
    });
}

FiniteTimeAction* ColEfx::createEnd() {
    // The carrier goes even if the flight is already gone. Once the flight is destroyed, its
    // destructor lowers the number of flights in the air.
    return CallFuncN::create([flight = WeakPtr(this)](Node* carrier) {
        if (flight)
            flight->removeFromParent();
        carrier->removeFromParent();
    });
}

FiniteTimeAction* ColEfx::createLanding() {
    return Sequence::create({createArrival({}), createEnd()});
}

FiniteTimeAction* ColEfx::createShrinkAndLanding() {
    return Sequence::create({ScaleTo::create(shrinkSeconds, 0), createLanding()});
}

void ColEfx::showArrival(bool collectSound) {
    CellGoal* const cell = goalIndex_ < 0 ? nullptr : game::_lyGame->getCellGoal(goalIndex_);
    if (!cell)
        return;
    // The cell may have jumped to the goal's count during the flight, because the goal grew or an item
    // counted without flying. It then includes this item already.
    const int remaining = CtlWinCondition::getInstance()->getRemaining(kind_);
    // If the cell shows 5 and 3 remain, two landings show 4 and then 3. If it has already jumped
    // to 3, the result is max(2, 3) = 3, and the item is not taken off twice.
    const int shown = std::max(cell->getShownCount() - 1, remaining);
    const bool mayGrow = kind_ == WIN_CANDY_PAPER && CtlCandyWasher::getInstance()->getCurSoapNum() > 0;
    // A paper goal at 0 may go up again while the soap count is above 0, so it does not go through
    // showCollected() like the other cases.
    if (shown == 0 && mayGrow) {
        cell->updateConditionNum(0);
        cell->playCollectAnim();
    } else {
        cell->showCollected(shown, collectSound);
    }
}
