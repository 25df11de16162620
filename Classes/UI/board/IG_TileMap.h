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
class Game9PalacesConstruct;
class GameCandy;
struct s_rule_grp_cfg;

/// The board as the player sees and touches it: a stack of layers that share the cells' geometry. It starts
/// and stops the level's controllers, puts tiles and pieces on the board, and turns taps into moves.
///
/// It builds the level of CtlLevelData when it enters the scene. game::_IG_TileMap points to it.
class IG_TileMap : public QCoreLayer {
public:
    /// What a touch on the board does.
    enum class State { NotReady, Playing, AimingBooster };
    using CandyTypes = std::initializer_list<CANDY_TYPE>;

    /// Loads a board on its own, owned by the release pool. Returns null if its scene cannot be read.
    static IG_TileMap* Layer();

    IG_TileMap();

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
    /// Starts running the rules in every frame, and lifts the input block that each level starts with.
    void startUpdate();
    /// Returns the own cell of the piece at `point`, in the layers' coordinates, or board::noCell.
    Cell getCandyPos(const engine::Vec2& point) const;
    /// Returns the place at `point` if it lies within the board's extent, and otherwise board::noCell.
    Cell findCell(const engine::Vec2& point) const;
    /// Returns the square of a cell, in the same coordinates. Neighbouring cells share their borders.
    static engine::Rect getCandyRect(const Cell& cell);
    /// Makes the move of a tap on a cell whose beTouching() is true.
    static void playTouchMoveNormal(const Cell& cell);

    // ---- Pieces. A new piece takes the cell's place of any old one, which the caller removes. The cell's
    // state stays as it is.

    /// Creates a piece of one cell and puts it on the board. Returns null for the codes of larger pieces.
    GameCandy* createCandy(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                           bool deadImmediately = false);
    GameCandy* createCandyWithFake(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data,
                                   CANDY_FAKE fake);
    /// Creates the special piece or clock that comes out of a hat.
    GameCandy* createCandyFromGiftBox(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data);
    /// Creates a piece, or a part of one, for the start of the level. It is invisible until doEnterAction().
    /// Returns null for a part whose piece is not there.
    GameCandy* createCandyWithFadeIn(const Cell& cell, CANDY_TYPE code, CANDY_COLOR color, int data);
    /// Puts a piece on the board that the caller has created and initialised, and returns it.
    GameCandy* setCandyParameters(GameCandy* candy, const Cell& cell);

    /// Returns the pieces of these types that can be hit, are not locked, and were not in the last tapped
    /// group, row by row from the top left.
    std::vector<GameCandy*> findFreeCandies(CandyTypes types) const;
    /// Returns a random one of findFreeCandies(), or null if there is none.
    GameCandy* randomFindCandy(CandyTypes types) const;
    /// Returns two different ones of findFreeCandies(), or none unless there are at least three.
    std::vector<GameCandy*> randomFindTwoCandy(CandyTypes types) const;
    /// Returns 2 for the types in CANDY_NODE_FRONT, and 1 for all others. Not used by the game.
    static int getCandyNodeType(CANDY_TYPE type);

    // ---- Looks

    /// Loads an effect scene, and plays its timeline once in the cell.
    void playEfxInLogicPos(const std::string& sceneFile, const std::string& timeline, const Cell& cell);
    /// These take a cell out of the outline around the snow or the boxes. Its piece must have left it.
    void meltSnow(const Cell& cell);
    void meltBox(const Cell& cell);
    /// These return whether a cell lies within the outline around the board, the snow or the boxes.
    static bool queryTile(const Cell& cell);
    static bool querySnow(const Cell& cell);
    static bool queryBox(const Cell& cell);
    /// Returns whether the cell has a tile and none lies above it.
    static bool queryTileIsTop(const Cell& cell);

    /// Puts a spring below each column that has an exit.
    void initDropRoad();
    /// Returns the spring of each column, which is null if the column has no exit.
    const std::array<engine::WeakPtr<Figure>, board::columns>& getDropRoadArray() const { return dropRoads_; }
    /// Fades the springs in or out after `delay` seconds. The tutorial's first step fades in with them.
    void doRoadFadeAction(float delay, bool fadeIn);
    /// Lets all tiles draw their backgrounds after `delay` seconds.
    void doEnterActionBg(float delay);

    // ---- The start and the end of a level

    /// Fades the board in, in a wave from its top left corner, and creates the level's tutorial if it has
    /// one. Returns the seconds until the wave has reached the last cell.
    float doEnterAction();
    /// Starts the level: at once if it has a guide, and otherwise by bringing in the pre-level booster.
    void showBoost();
    /// Called when the goal tip has ended. Shows the level's guide, or else brings in the pre-level booster.
    void lyGameTipFinish();
    /// Fades the outlines out. If the cell of the last tap has a piece, the board also dissolves in a ripple.
    /// Returns the seconds until the springs fade.
    float doQuitAction();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

protected:
    ~IG_TileMap() override;

private:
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
    enum OutlineId { edgeOutline, snowOutline, boxOutline, boxBottomOutline, outlineCount };

    // Input
    void listenToTouches();
    bool onBoardTouched(const engine::Vec2& point);
    void onBoardDragged(const engine::Vec2& point);
    void onBoardReleased(const engine::Vec2& point);
    void onTilemapGestureEnd(const engine::Vec2& point);

    // Building the level
    void layoutMap();
    void initTileLayer();
    void initCandyLayer();
    /// Returns the cells that are to get a random piece.
    std::vector<s_rule_grp_cfg> placeFixedPieces();
    void dealRandomPieces(const std::vector<s_rule_grp_cfg>& cells);
    void initMapObj();
    void drawOutlines();
    void captureScreen();

    void playRipple(const Cell& center);

    std::array<engine::RefPtr<engine::Node>, layerCount> layers_;
    /// An outline whose pictures are missing is null.
    std::array<engine::RefPtr<Game9PalacesConstruct>, outlineCount> outlines_;
    engine::WeakPtr<engine::DrawNode> tileBg_;
    std::array<engine::WeakPtr<Figure>, board::columns> dropRoads_;

    int minX_ = 0;
    int maxX_ = 0;
    int minY_ = 0;
    int maxY_ = 0;

    State state_ = State::NotReady;
    /// The cell of the last tap, from which the enter and quit waves spread.
    Cell tappedCell_;
    /// Whether the current touch has made its tap. Of several fingers, only the first to lift makes one.
    bool tapConsumed_ = false;
};

class IG_TileMapLoader : public SceneClassLoader<IG_TileMap> {};
