/*
 * Runs a flower in two sizes, told apart by data_, that turns plain pieces beside it into flowers.
 * randomMove() picks a side and hands its edible cells to eatCandy(), which holds all cells
 * concerned and swaps the pieces for flowers in two timed steps. Hits go to beatSelf(), where
 * stage_ counts down and the last one frees the cells before the piece is removed. stage_ links
 * both halves, since it names a large flower's animations and decides whether it may still eat.
 */
#include "Classes/pieces/types/blockers/GameCandyIceEat.h"

#include "Classes/board/BoardView.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlWinCondition.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/CtlAudioMgr.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/Variants.h"
#include "Classes/pieces/controllers/CtlCandyIceEat.h"
#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"

using namespace engine;

namespace {

constexpr int largeStages = 5;
/// A large flower eats only above this stage.
constexpr int sickStage = 2;

// In seconds.
constexpr float biteTime = 0.3f;
constexpr float sproutTime = 11.0f / 30;
constexpr float smallRelease = 0.6f;
constexpr float smallRemoval = 0.7f;
constexpr float largeHitSeconds = 1.0f / 15;
constexpr float lastPetalsTime = 0.1f;
constexpr float largeBurstTime = 0.15f;
constexpr float largeRelease = 0.4f;
constexpr float largeRemoval = 0.8f;

struct Direction {
    const char* name;
    Cell step;
};
// Rows count downwards, so the step up has a y of -1.
constexpr Direction directions[] = {{"up", {0, -1}}, {"down", {0, 1}}, {"left", {-1, 0}}, {"right", {1, 0}}};

bool isEdible(const Cell& cell) {
    const CtlGrid* const grid = CtlGridMap::getInstance()->getCtlGrid(cell);
    return grid && grid->canDrop() && grid->canBeat() && grid->getCandy()->getType() == CANDY_TYPE_NORMAL;
}

/// Returns the edible cells that touch the flower on one side.
std::vector<Cell> findFood(const GameCandy& flower, const Direction& direction) {
    // For a 2 x 2 flower, two of the four steps end inside the flower itself, which is no plain
    // piece. A side therefore gives two cells at most, and a flower of one cell gives one.
    std::vector<Cell> food;
    for (const CtlGrid* const grid : flower.getCoveredGrids()) {
        if (const Cell cell = grid->getLogicPos() + direction.step; isEdible(cell))
            food.push_back(cell);
    }
    return food;
}

}  // namespace

GameCandyIceEat::GameCandyIceEat()
    : FigureCandy({.releasesCell = true, .neighborRule = NeighborRule::Always, .goal = WIN_CANDY_ICE_EAT}) {}

void GameCandyIceEat::initUI() {
    CtlCandyIceEat::getInstance()->registerCandy(this);
    if (isLarge()) {
        // The constructor's traits suit a small flower, so a large one replaces its side and its
        // goal here.
        traits_.side = 2;
        traits_.goal = WIN_CANDY_ICE_EAT_BIG;
        stage_ = largeStages;
        showDebutFigure("flowereating_big", "flowereating", 1.3f);
    } else {
        showDebutFigure("flowereating", "flowereating", 1.2f);
    }
    if (!isAwaitingEntrance())
        play("debut");
}

std::string GameCandyIceEat::getIdle() const {
    return getAnimation("normal");
}

std::string GameCandyIceEat::onAnimationEnded(const std::string& ended) {
    // The prefix matches the small flower's "goal" as well as the numbered ones of a large flower.
    // Without the empty name, a dying flower would go back to its idle animation before it is
    // removed.
    return ended.starts_with("goal") ? "" : getIdle();
}

void GameCandyIceEat::onEntered() {
    FigureCandy::onEntered();
    playHitSound("sound_candy_flower_debut.mp3");
}

void GameCandyIceEat::onTap(const Cell& /*cell*/) {
    QQplaySoundEffect(rustle);
    play(getAnimation("tap"));
}

// ---- Eating

bool GameCandyIceEat::randomMove() {
    // A large flower eats at stages 5, 4 and 3. A small one has stage 1 from the start, so the
    // limit must not be applied to it.
    if (!getCtlGrid()->canBeat() || isLock() || (isLarge() && stage_ <= sickStage))
        return false;
    // Each edible cell is as likely as any other to be chosen, and the other one on its side goes with it.
    std::vector<const Direction*> choices;
    // A side is entered once for each edible cell. With two such cells above and one to the left,
    // "up" is in the list twice and "left" once, so up is chosen two times out of three.
    for (const Direction& direction : directions)
        choices.insert(choices.end(), findFood(*this, direction).size(), &direction);
    if (choices.empty())
        return false;
    const Direction& direction = *OrvUtil::pick(choices);
    play(getAnimation(direction.name));
    eatCandy(findFood(*this, direction));
    Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_ICEEATE_EATCANDY);
    return true;
}

void GameCandyIceEat::eatCandy(const std::vector<Cell>& cells) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    // The callbacks share these references, which keep the pieces alive until the second one has
    // run, even if something else takes them off the board first.
    std::vector<RefPtr<GameCandy>> food;
    for (const Cell& cell : cells) {
        map->setState(cell, GRID_STATE_BUSY);
        food.emplace_back(map->getCandy(cell));
    }
    holdCells();
    playHitSound("sound_die_candy_iceeat_eat.mp3", biteTime);
    after(biteTime, "GameCandy_eatCandy", [food] {
        for (const RefPtr<GameCandy>& piece : food)
            piece->setVisible(false);
    });
    after(sproutTime, "GameCandy_eatCandy_gen", [this, food] {
        for (const RefPtr<GameCandy>& piece : food) {
            // Read while the piece still has its place, since the new flower is created there
            // after the removal.
            const Cell cell = piece->getLogicPos();
            // A piece that has left the board during the delay gives no flower, and its cell is
            // not released here.
            if (piece->isOnBoard()) {
                piece->removeSelf();
                game::_IG_TileMap->createCandy(cell, CANDY_TYPE_ICE_EAT, CANDY_COLOR_NONE, 0);
                CtlGridMap::getInstance()->release(cell);
            }
        }
        // Outside the loop, so that the flower's own cells are given back even if no piece was
        // left to replace.
        releaseCells();
    });
}

// ---- Hits

void GameCandyIceEat::beatSelf(bool /*delayed*/) {
    playHitSound(rustle);
    CtlCandyIceEat::getInstance()->setCanEat(false);
    // A small flower skips this branch and dies at once. A large one passes through it four times,
    // from stage 5 to 1, and dies of the fifth hit.
    if (stage_ > 1) {
        // The name is built from the stage before the hit, so the first hit on a large flower
        // plays 5_efx.
        play(getAnimation("efx"));
        holdCellsFor(largeHitSeconds);
        if (--stage_ == 1)
            after(lastPetalsTime, "GameCandy_efx_2", [this] { showImpact("efx_die_Candy_27", "impact_2"); });
        return;
    }
    leaveCells();
    CtlWinCondition::getInstance()->checkCandyCondition(this, false);
    play(isLarge() ? variantOf("goal_", 2) : "goal");
    if (isLarge())
        after(largeBurstTime, "GameCandy_efx_1", [this] { showImpact("efx_die_Candy_27", "impact_1"); });
    // The cells are given back before the flower goes: after 0.4 of 0.8 seconds for a large one,
    // and 0.6 of 0.7 for a small one.
    after(isLarge() ? largeRelease : smallRelease, "GameCandy_dead_startDrop",
          [this] { releaseCellsAfterHit(); });
    after(isLarge() ? largeRemoval : smallRemoval, "GameCandy_dead_removeSelf", [this] { removeSelf(); });
}
