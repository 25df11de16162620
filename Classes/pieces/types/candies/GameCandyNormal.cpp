/*
 * Keeps the plain pieces, their pictures and their share in the colour counts of CtlSpawnRate.
 * candyInit adds a real piece to the count of its colour, and counted_ makes sure that it is taken
 * out once, at its death or at its removal, whichever comes first. beatSelf chooses the delay and
 * the way of leaving the cell, while showDeadEfx picks the matching burst or monster animation.
 */
#include "Classes/pieces/types/candies/GameCandyNormal.h"

#include <utility>

#include "Classes/DarvCore/QCoreSpine.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/level/CtlSpawnRate.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/CtlGamePool.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "engine/sprite/Sprite.h"

namespace {

constexpr int barePicture = 1;

/// A death in a monster's blast.
struct MonsterDeath {
    const char* animationPrefix;
    float animationSeconds;
    float removalDelay;
};
constexpr MonsterDeath inBomb{"1_goal_", 0.8f, 2.0f / 3};
constexpr MonsterDeath inColumn{"2_goal_", 0.5f, 11.0f / 30};

const MonsterDeath& monsterDeathOf(GameCandy::DeadEfxType type) {
    return type == GameCandy::DeadEfxType::MonsterBomb ? inBomb : inColumn;
}

}  // namespace

void GameCandyNormal::candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                CANDY_FAKE fake) {
    ColoredCandy::candyInit(cell, type, color, data == 0 ? barePicture : data, fake);
    // The goal follows by distance: a colour two after CANDY_COLOR_RED gets the goal two after
    // WIN_CANDY_RED. Both enums must therefore keep their colours in the same order.
    if (type == CANDY_TYPE_NORMAL && isOrdinaryColor(color))
        traits_.goal = static_cast<WIN_CANDY>(WIN_CANDY_RED + (color - CANDY_COLOR_RED));
    counted_ = !isFake();
    if (counted_)
        CtlSpawnRate::getInstance()->incNorColor(color);
}

void GameCandyNormal::initUI() {
    engine::Sprite* const sprite = createSprite(getPicture());
    setLook(sprite, sprite);
}

void GameCandyNormal::removeFromParent() {
    // Covers pieces that leave the board without being hit. After beatSelf it changes nothing.
    uncountColor();
    ColoredCandy::removeFromParent();
}

void GameCandyNormal::uncountColor() {
    if (std::exchange(counted_, false))
        CtlSpawnRate::getInstance()->decNorColor(color_);
}

void GameCandyNormal::changeData(int kind) {
    if (kind < barePicture || kind > CANDY_TYPE_RAINBOW)
        kind = barePicture;
    // The kind is already corrected here, so 9 becomes 1, and a piece that is bare already is not
    // redrawn.
    if (std::exchange(data_, kind) != kind)
        showPicture();
}

// ---- Dying

void GameCandyNormal::beatSelf(bool delayed) {
    uncountColor();
    dieAndHitNeighbors();

    const bool byMonster = terms_.deadEfxType != DeadEfxType::Usual;
    const float delay =
        byMonster ? monsterDeathOf(terms_.deadEfxType).removalDelay : getDeadDelay(burstSeconds);
    // A removal later than the usual burst would leave the piece standing in its cell under the
    // effect, so it is hidden early.
    if (delay > burstSeconds)
        after(shortDelay, "GameCandy_setvisible", [this] { setVisible(false); });
    // Without a delay the cell is left, released and the piece removed within this call.
    if (delayed || terms_.ignoresDeadEfx) {
        removeAndChangeGridState(delay);
    } else {
        leaveCells();
        releaseCellsAfterHit();
        removeSelf();
    }
}

void GameCandyNormal::showDeadEfx() {
    if (terms_.deadEfxType == DeadEfxType::Usual)
        showDeadEfxParticle();
    else
        showDeadEfxByMonster();
}

void GameCandyNormal::showDeadEfxParticle() {
    // At level 2 the numbers from 8001 to 10000 skip the burst, about one death in five.
    if (terms_.deadEfxLevel == 2 && OrvUtil::randomInt(1, 10000) > 8000)
        return;
    playBurst(CtlGamePool::getInstance()->getCandyNormalDieEfx(color_));
}

void GameCandyNormal::showDeadEfxByMonster() {
    QCoreSpine* const skeleton = CtlGamePool::getInstance()->getSpine("monster_goal", "monster_goal");
    if (!skeleton)
        return;
    const MonsterDeath& death = monsterDeathOf(terms_.deadEfxType);
    skeleton->setPosition(getCellPosition());
    game::_lyGame->getLyEfxBehind()->addChild(skeleton, burstZOrder);
    skeleton->setAnimation(0, death.animationPrefix + std::to_string(color_), false);
    // The timer belongs to the skeleton because the piece goes first: after 0.67 of 0.8 seconds in
    // a bomb, and after 0.37 of 0.5 in a column.
    skeleton->scheduleOnce([skeleton](float) { skeleton->removeFromParent(); }, death.animationSeconds,
                           "GameCandyNormal_showDeadEfx");
}
