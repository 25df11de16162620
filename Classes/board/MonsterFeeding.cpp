/*
 * Lets the monsters beside a tapped group take pieces from it. Each monster says how many it
 * takes, and for each of these a picture of the piece flies from its cell to the monster, while
 * the piece itself is only marked. The life is taken in the callback that runs on landing, not at
 * the throw.
 */
#include "Classes/board/MonsterFeeding.h"

#include <algorithm>

#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelScreen.h"
#include "Classes/board/LossHold.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/effects/visual/actions/BeatBoss.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/ColoredCandy.h"
#include "Classes/pieces/MonsterCandy.h"
#include "engine/actions/ActionCallback.h"
#include "engine/actions/ActionCompound.h"
#include "engine/sprite/Sprite.h"

using namespace engine;

namespace {

constexpr float thrownScale = 0.5625f;

// A monster can touch several cells of the group, so it is added only when it is not in the list
// yet. One that borders three of the cells is still fed once.
std::vector<MonsterCandy*> findMonstersBeside(const CandyGroup& group) {
    const CtlGridMap* const map = CtlGridMap::getInstance();
    std::vector<MonsterCandy*> monsters;
    for (const Cell& cell : group) {
        for (const auto neighborOf : {OrvUtil::up, OrvUtil::down, OrvUtil::left, OrvUtil::right}) {
            auto* const monster = dynamic_cast<MonsterCandy*>(map->getCandy(neighborOf(cell)));
            if (monster && map->canBeat(neighborOf(cell)) &&
                std::count(monsters.begin(), monsters.end(), monster) == 0)
                monsters.push_back(monster);
        }
    }
    return monsters;
}

/// Pieces with the same `queue` land one after the other.
void throwAt(MonsterCandy* monster, ColoredCandy& candy, long queue) {
    candy.setBeatBoss(true);
    candy.setIgnoreDeadEfx(true);

    Sprite* const picture = createSprite(candy.getPicture());
    picture->setPosition(candy.getCellPosition());
    picture->setScale(thrownScale);
    game::_lyGame->getLyEfx()->addChild(picture, board::rows - static_cast<int>(candy.getLogicPos().y));
    // The monster may be gone before the picture lands, hence the weak pointer. The hold lasts as
    // long as a copy of this callback does.
    const auto land = [target = WeakPtr(monster), hold = LossHold()](const Vec2&) {
        if (target)
            target->beatMonster(1);
    };
    picture->runAction(
        Sequence::create({BeatBoss::create(candy.getCellPosition(), monster->getBlockPosition(), queue, land),
                          RemoveSelf::create()}));
}

}  // namespace

bool doBeatMonster(const CandyGroup& group) {
    if (!game::_isMonsterMode)
        return false;
    bool fed = false;
    long queue = 0;
    for (MonsterCandy* const monster : findMonstersBeside(group)) {
        queue++;
        // The number must not exceed the size of the group, since it indexes it. Every monster
        // starts at the first piece: if two monsters take 2 and 3, five pictures fly from three
        // pieces.
        const int taken = monster->getBeatNum(static_cast<int>(group.size()));
        for (int i = 0; i < taken; i++)
            throwAt(monster, *static_cast<ColoredCandy*>(CtlGridMap::getInstance()->getCandy(group[i])),
                    queue);
        fed = fed || taken > 0;
    }
    return fed;
}
