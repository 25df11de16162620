#pragma once

#include <array>
#include <initializer_list>
#include <string>
#include <vector>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/board/BoardGeometry.h"
#include "Classes/pieces/CandyType.h"

namespace engine {
class DrawNode;
}  // namespace engine

class Figure;
class GameCandy;

/// The board as the rules, the pieces and their effects know it: a stack of layers that share the cells'
/// geometry, and the pieces on them. The rest of it, which builds the level, takes the player's touches and
/// animates the board, is up to IG_TileMap.
///
/// game::_IG_TileMap points to it.
class BoardView : public QCoreLayer {
public:
    /// What a touch on the board does.
    enum class State { NotReady, Playing, AimingBooster };
    using CandyTypes = std::initializer_list<CANDY_TYPE>;

    // ---- Layers, from back to front. None is null.

    engine::Node* getLyEdge() const { return layers_[edge].get(); }
    engine::Node* getLyCandyNormal() const { return layers_[candyNormal].get(); }
    engine::Node* getLyCandyConnect() const { return layers_[candyConnect].get(); }
    engine::Node* getLyCandyHVB() const { return layers_[candyHVB].get(); }
    engine::Node* getLyCandyRainbow() const { return layers_[candyRainbow].get(); }
    engine::Node* getLyCandyTop() const { return layers_[candyTop].get(); }
    engine::Node* getLyCandyLock() const { return layers_[candyLock].get(); }
    engine::Node* getLyCandyPuzzle() const { return layers_[candyPuzzle].get(); }
    engine::Node* getLyStaticObjOO() const { return layers_[staticObjOO].get(); }
    engine::Node* getLyStaticObj() const { return layers_[staticObj].get(); }
    /// Returns the node into which all tiles draw their backgrounds.
    engine::DrawNode* getTileBg();
    /// Adds an empty layer in the board's centre, and returns it.
    engine::Node* addLayer(int zOrder);
    /// Gives a layer the board's size and the current level's scale.
    static void fitToBoard(engine::Node* layer);

    // ---- The board's extent: the first and last column and row that have a cell

    int getMapMinX() const { return minX_; }
    int getMapMaxX() const { return maxX_; }
    int getMapMinY() const { return minY_; }
    int getMapMaxY() const { return maxY_; }
    /// Returns the number of places that the level's tile map says anything about.
    int getTileNum() const;

    // ---- Input

    State getState() const { return state_; }
    void changeState(State state) { state_ = state; }

    // ---- Pieces. A new piece takes the cell's place of any old one, which the caller removes. The cell's
    // state stays as it is.

    /// Creates a piece of one cell and puts it on the board. Returns null for the codes of larger pieces.
    GameCandy* createCandy(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                           bool deadImmediately = false);
    GameCandy* createCandyWithFake(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                   CANDY_FAKE fake);
    /// Creates the special piece or clock that comes out of a hat.
    GameCandy* createCandyFromGiftBox(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data);
    /// Creates a piece, or a part of one, for the start of the level. It is invisible until the board
    /// appears. Returns null for a part whose piece is not there.
    GameCandy* createCandyWithFadeIn(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data);
    /// Puts a piece on the board that the caller has created and initialised, and returns it.
    GameCandy* setCandyParameters(GameCandy* candy, const Cell& cell);

    /// Returns the pieces of these types that can be hit, are not locked, and are not about to be cleared by
    /// a tap, row by row from the top left.
    std::vector<GameCandy*> findFreeCandies(CandyTypes types) const;
    /// Returns a random one of findFreeCandies(), or null if there is none.
    GameCandy* randomFindCandy(CandyTypes types) const;
    /// Returns two different ones of findFreeCandies(), or none unless there are at least three.
    std::vector<GameCandy*> randomFindTwoCandy(CandyTypes types) const;
    /// Returns 2 for the types in CANDY_NODE_FRONT, and 1 for all others.
    static int getCandyNodeType(CANDY_TYPE type);

    // ---- Looks

    /// Loads an effect scene, and plays its timeline once in the cell.
    void playEfxInLogicPos(const std::string& sceneFile, const std::string& timeline, const Cell& cell);
    /// These take a cell out of the outline around the snow or the boxes. Its piece must have left it.
    virtual void meltSnow(const Cell& cell) = 0;
    virtual void meltBox(const Cell& cell) = 0;
    /// Returns the spring of each column, which is null if the column has no exit.
    const std::array<engine::WeakPtr<Figure>, board::columns>& getDropRoadArray() const { return dropRoads_; }
    /// Fades the outlines out. If the cell of the last tap has a piece, the board also dissolves in a ripple.
    /// Returns the seconds until the springs fade.
    virtual float doQuitAction() = 0;

protected:
    enum LayerId {
        edge,
        boxBottom1,
        boxBottom2,
        candyNormal,
        box1,
        box2,
        snow1,
        snow2,
        candyConnect,
        candyHVB,
        candyRainbow,
        candyTop,
        candyLock,
        candyPuzzle,
        staticObjOO,
        staticObj,
        touch,
        layerCount,
    };

    std::array<engine::RefPtr<engine::Node>, layerCount> layers_;
    std::array<engine::WeakPtr<Figure>, board::columns> dropRoads_;

    int minX_ = 0;
    int maxX_ = 0;
    int minY_ = 0;
    int maxY_ = 0;

private:
    engine::WeakPtr<engine::DrawNode> tileBg_;
    State state_ = State::NotReady;
};
