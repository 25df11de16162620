/*
 * Draws a lock in three pieces and breaks it at the first hit. initUI() prepares the pane both as
 * a skeleton and as a sprite and hides them, addFrontLock() shows the sprite together with a front
 * lock, and beat() replaces the sprite with the breaking skeleton. The sprite and the front lock
 * are not children of this node, so hideLock() and beat() have to deal with them separately.
 */
#include "Classes/board/tiles/TileObjLock.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Figure.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

constexpr char idle[] = "normal";
constexpr char breaking[] = "goal";

constexpr float figureScale = 0.6f;
constexpr Vec2 paneScale{0.765f, 0.75f};
constexpr float lockedCandyScale = 0.85f;
constexpr int frontZOffset = 8;

constexpr float holdSeconds = 0.26666668f;
constexpr float debrisSeconds = 0.5666667f;

Figure* createLockFigure(const char* name) {
    Figure* const figure = Figure::create(name, "lock");
    figure->setScale(figureScale);
    // An animation other than the breaking one is followed by the idle one. After the breaking one
    // the figure is hidden, since its node stays until the sequence in beat() removes it.
    figure->followWith(figure, [figure](const std::string& ended) {
        if (ended != breaking)
            return idle;
        figure->setVisible(false);
        return "";
    });
    figure->play(idle);
    return figure;
}

}  // namespace

void TileObjLock::initUI(int /*data*/) {
    game::_IG_TileMap->getLyCandyLock()->addChild(this, getCoverZOrder());
    pane_ = createLockFigure("lock_top");
    addChild(pane_.get());

    paneSprite_ = createSprite("lock_top.png");
    paneSprite_->setPosition(getPosition());
    paneSprite_->setScale(paneScale.x, paneScale.y);
    game::_IG_TileMap->getLyCandyNormal()->addChild(paneSprite_.get(), getCoverZOrder());
    hideLock();
}

void TileObjLock::addFrontLock() {
    GameCandy* const candy = getCandy();
    // The pane sprite is gone once the lock has begun to break, so a breaking lock gets no new
    // front.
    if (!candy || frontLock_ || !paneSprite_)
        return;
    frontLock_ = createLockFigure("lock");
    frontLock_->setPosition(getPosition());
    getParent()->addChild(frontLock_.get(), getCoverZOrder() + frontZOffset);
    paneSprite_->setVisible(true);
    // A large piece keeps its size, since the lock covers only one of its cells.
    if (candy->getSide() == 1)
        candy->setScale(lockedCandyScale);
}

void TileObjLock::hideLock() {
    for (Node* const part : std::initializer_list<Node*>{pane_.get(), frontLock_.get(), paneSprite_.get()}) {
        if (part)
            part->setVisible(false);
    }
}

void TileObjLock::playOutAni(float delay) {
    TileObj::playOutAni(delay);
    if (frontLock_)
        frontLock_->runAction(createFade(delay, 0));
}

// ---- Breaking

bool TileObjLock::beat() {
    // The hold comes before unlockTile() at the end, so a resting cell goes from locked to held
    // without being free in between.
    holdCell();
    CtlWinCondition::getInstance()->checkTileCondition(this, WIN_CANDY_LOCK);
    playBreak();

    // The piece can vanish during the wait, hence the weak pointer. If ignoreChangeState_ is set
    // when this runs, the hold is left to the caller of the hit. The scale of 1 undoes the
    // shrinking by addFrontLock().
    const auto freeCandy = [this, candy = WeakPtr(getCandy())] {
        if (!ignoreChangeState_)
            releaseCell();
        if (candy)
            candy->setScale(1);
    };
    // RemoveSelf takes away only this node and its children, and the front lock hangs in the
    // parent.
    const auto removeFront = [this] {
        if (frontLock_)
            frontLock_->removeFromParent();
    };
    // The cell is released after about 0.27 seconds, and the remains go about 0.57 seconds later.
    runAction(Sequence::create({DelayTime::create(holdSeconds), CallFunc::create(freeCandy),
                                DelayTime::create(debrisSeconds), CallFunc::create(removeFront),
                                RemoveSelf::create()}));
    unlockTile();
    return true;
}

void TileObjLock::playBreak() {
    pane_->setVisible(true);
    pane_->play(breaking);
    if (frontLock_)
        frontLock_->play(breaking);
    if (paneSprite_)
        paneSprite_->removeFromParent();
    playHitSound("sound_die_tile_lock.mp3");
}
