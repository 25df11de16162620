// How the board creates and finds pieces.

#include <algorithm>

#include "Classes/UI/board/CtlLyCandy.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/board/CtlCandyMerge.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/PieceTables.h"
#include "Classes/pieces/GameCandyFactory.h"

namespace {

// The size depends on the data as well as the type, so both are needed to look the part up.
bool fitsOneCell(CANDY_TYPE code, int data) {
    return GameCandyFactory::getPart(code, data).side == 1;
}

}  // namespace

// Puts a new piece on the board: links it to its cell, adds it to the layer for its type, and then
// places it. The piece must not be null, as it is used without a check.
GameCandy* IG_TileMap::setCandyParameters(GameCandy* candy, const Cell& cell) {
    CtlGridMap::getInstance()->setCandy(cell, candy);
    CtlLyCandy::getInstance()->getLyCandy(candy->getType())->addChild(candy);
    candy->setPosition(candy->getCellPosition());
    return candy;
}

GameCandy* IG_TileMap::createCandy(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                   bool deadImmediately) {
    // A piece that covers more than one cell is refused before anything is created, so the cell
    // keeps what it had. Larger pieces are built part by part through createCandyWithFadeIn().
    if (!fitsOneCell(type, data))
        return nullptr;
    return setCandyParameters(
        GameCandyFactory::creatCandy(cell, type, color, data, CANDY_FAKE_NONE, deadImmediately), cell);
}

GameCandy* IG_TileMap::createCandyWithFake(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                           CANDY_FAKE fake) {
    if (!fitsOneCell(type, data))
        return nullptr;
    return setCandyParameters(GameCandyFactory::creatCandy(cell, type, color, data, fake, false), cell);
}

GameCandy* IG_TileMap::createCandyFromGiftBox(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color,
                                              int data) {
    GameCandy* const candy = GameCandyFactory::newCandy(type, color);
    // The flag is set between making the piece and candyInit(), so that it is already in place
    // while the piece initialises itself.
    candy->setCreatedFromGiftBox(true);
    candy->candyInit(cell, type, color, data, CANDY_FAKE_NONE);
    return setCandyParameters(candy, cell);
}

GameCandy* IG_TileMap::createCandyWithFadeIn(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data) {
    GameCandy* const candy = GameCandyFactory::creatCandyWithFadeIn(cell, code, color, data, CANDY_FAKE_NONE);
    if (!candy)
        return nullptr;
    // Only the anchor part adds the piece to a layer and positions it. For another part of a large
    // piece, just the link from the cell to the piece is made, so that the piece does not get a
    // parent once per cell.
    if (GameCandyFactory::getPart(code, data).isAnchor())
        return setCandyParameters(candy, cell);
    CtlGridMap::getInstance()->setCandy(cell, candy, true);
    return candy;
}

// ---- Finding pieces

std::vector<GameCandy*> IG_TileMap::findFreeCandies(CandyTypes types) const {
    std::vector<GameCandy*> found;
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        GameCandy* const candy = grid.getCandy();
        // A piece is free if its cell can be beaten, its type is wanted, it is not locked, and its
        // position is not already in the kill map. The null test must stay first, since the later
        // ones use the piece.
        if (candy && grid.canBeat() && std::count(types.begin(), types.end(), candy->getType()) > 0 &&
            !candy->isLock() && !CtlCandyMerge::getInstance()->posInKillMap(candy->getLogicPos()))
            found.push_back(candy);
    }
    return found;
}

GameCandy* IG_TileMap::randomFindCandy(CandyTypes types) const {
    const std::vector<GameCandy*> candies = findFreeCandies(types);
    return candies.empty() ? nullptr : OrvUtil::pick(candies);
}

std::vector<GameCandy*> IG_TileMap::randomFindTwoCandy(CandyTypes types) const {
    std::vector<GameCandy*> candies = findFreeCandies(types);
    // Two free pieces are not enough: the result is empty unless there are at least three, so one
    // always remains after the draw. Callers get either two entries or none.
    if (candies.size() < 3)
        return {};
    // A braced list is evaluated from left to right, so the second draw works on the list as the
    // first one left it.
    return {OrvUtil::takeRandom(candies), OrvUtil::takeRandom(candies)};
}

int IG_TileMap::getCandyNodeType(CANDY_TYPE type) {
    return std::count(std::begin(CANDY_NODE_FRONT), std::end(CANDY_NODE_FRONT), type) > 0 ? 2 : 1;
}

// ---- Looks

void IG_TileMap::playEfxInLogicPos(const std::string& sceneFile, const std::string& timeline,
                                   const Cell& cell) {
    playEffectOnce(QCoreLayer::Layer(sceneFile), timeline, CtlGridMap::getInstance()->getGridPosition(cell));
}
