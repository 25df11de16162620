/*
 * Adds layers to the board, creates pieces in its cells and picks random pieces from them.
 * Creation goes through GameCandyFactory and normally ends in setCandyParameters(), which enters
 * the piece in CtlGridMap and hangs it in the layer for its type. The searches go the other way:
 * they read the grid and ask CtlCandyMerge which cells an accepted tap has claimed.
 */
#include "Classes/board/BoardView.h"

#include <algorithm>

#include "Classes/board/CtlCandyMerge.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/CtlLyCandy.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/effects/BoardEffects.h"
#include "Classes/game/OrvUtil.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandyFactory.h"
#include "Classes/pieces/TypeLists.h"
#include "engine/sprite/DrawNode.h"

using engine::DrawNode;
using engine::Node;

namespace {

bool fitsOneCell(CANDY_TYPE code, int data) {
    return GameCandyFactory::getPart(code, data).side == 1;
}

}  // namespace

// ---- Layers

Node* BoardView::addLayer(int zOrder) {
    Node* const layer = Node::create();
    layer->setAnchorPoint({0.5f, 0.5f});
    // The centre is worked out once, from the board's current content size, so that size must be
    // set before a layer is added.
    layer->setPosition(getContentSize().width / 2, getContentSize().height / 2);
    addChild(layer, zOrder);
    return layer;
}

void BoardView::fitToBoard(Node* layer) {
    layer->setContentSize({board::width, board::height});
    layer->setScale(game::_tileMapScale);
}

DrawNode* BoardView::getTileBg() {
    if (!tileBg_) {
        tileBg_ = DrawNode::create();
        // The edge layer owns the node. tileBg_ is only a weak pointer, so the node has to be
        // attached before this method returns.
        getLyEdge()->addChild(tileBg_.get(), 1);
    }
    return tileBg_.get();
}

int BoardView::getTileNum() const {
    const auto& tiles = CtlLevelData::getInstance()->getTileMap();
    // Zero entries are the places without a tile: a map of 81 entries with 20 zeros gives 61.
    return static_cast<int>(tiles.size() - std::count(tiles.begin(), tiles.end(), 0));
}

// ---- Creating pieces

GameCandy* BoardView::setCandyParameters(GameCandy* candy, const Cell& cell) {
    // The piece must be initialised by now, since its type selects the layer and its own cell
    // gives the position.
    CtlGridMap::getInstance()->setCandy(cell, candy);
    CtlLyCandy::getInstance()->getLyCandy(candy->getType())->addChild(candy);
    candy->setPosition(candy->getCellPosition());
    return candy;
}

GameCandy* BoardView::createCandy(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                  bool deadImmediately) {
    // Tested before the factory runs, so that a refused code leaves neither a piece nor a changed
    // grid entry behind.
    if (!fitsOneCell(type, data))
        return nullptr;
    return setCandyParameters(
        GameCandyFactory::creatCandy(cell, type, color, data, CANDY_FAKE_NONE, deadImmediately), cell);
}

GameCandy* BoardView::createCandyWithFake(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                          CANDY_FAKE fake) {
    if (!fitsOneCell(type, data))
        return nullptr;
    return setCandyParameters(GameCandyFactory::creatCandy(cell, type, color, data, fake, false), cell);
}

GameCandy* BoardView::createCandyFromGiftBox(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data) {
    GameCandy* const candy = GameCandyFactory::newCandy(type, color);
    // Set before candyInit(), so that the initialisation already runs with the flag.
    candy->setCreatedFromGiftBox(true);
    candy->candyInit(cell, type, color, data, CANDY_FAKE_NONE);
    return setCandyParameters(candy, cell);
}

GameCandy* BoardView::createCandyWithFadeIn(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data) {
    GameCandy* const candy = GameCandyFactory::creatCandyWithFadeIn(cell, code, color, data, CANDY_FAKE_NONE);
    if (!candy)
        return nullptr;
    // Only the anchor of a piece goes into a layer and gets a position. For the other parts, the
    // cell is merely made to refer to what the factory returned.
    if (GameCandyFactory::getPart(code, data).isAnchor())
        return setCandyParameters(candy, cell);
    CtlGridMap::getInstance()->setCandy(cell, candy, true);
    return candy;
}

// ---- Finding pieces

std::vector<GameCandy*> BoardView::findFreeCandies(CandyTypes types) const {
    const CtlCandyMerge* const merge = CtlCandyMerge::getInstance();
    // Once the tap has been carried out, other pieces are in those cells.
    const auto isTapped = [merge](const Cell& cell) {
        // Both tests are needed: takeMove() resets the status, but the group's cells stay listed
        // after the move.
        return merge->getMergeStatus() == MergeStatus::Accepted && merge->posInKillMap(cell);
    };
    std::vector<GameCandy*> found;
    for (const CtlGrid& grid : CtlGridMap::getInstance()->getGrids()) {
        GameCandy* const candy = grid.getCandy();
        if (candy && grid.canBeat() && std::count(types.begin(), types.end(), candy->getType()) > 0 &&
            !candy->isLock() && !isTapped(candy->getLogicPos()))
            found.push_back(candy);
    }
    return found;
}

GameCandy* BoardView::randomFindCandy(CandyTypes types) const {
    const std::vector<GameCandy*> candies = findFreeCandies(types);
    return candies.empty() ? nullptr : OrvUtil::pick(candies);
}

std::vector<GameCandy*> BoardView::randomFindTwoCandy(CandyTypes types) const {
    std::vector<GameCandy*> candies = findFreeCandies(types);
    // With exactly two candidates the result is empty too, so callers must check it before they
    // index it.
    if (candies.size() < 3)
        return {};
    // The first pick is taken out of the local list, so the second cannot be the same piece.
    return {OrvUtil::takeRandom(candies), OrvUtil::takeRandom(candies)};
}

int BoardView::getCandyNodeType(CANDY_TYPE type) {
    return std::count(std::begin(CANDY_NODE_FRONT), std::end(CANDY_NODE_FRONT), type) > 0 ? 2 : 1;
}

// ---- Looks

void BoardView::playEfxInLogicPos(const std::string& sceneFile, const std::string& timeline,
                                  const Cell& cell) {
    playEffectOnce(QCoreLayer::Layer(sceneFile), timeline, CtlGridMap::getInstance()->getGridPosition(cell));
}
