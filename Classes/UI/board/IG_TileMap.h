#pragma once

#include <array>
#include <vector>

#include "Classes/board/BoardView.h"

class Game9PalacesConstruct;
struct s_rule_grp_cfg;

/// The board as the player sees and touches it: a stack of layers that share the cells' geometry. It starts
/// and stops the level's controllers, puts tiles and pieces on the board, and turns taps into moves.
///
/// It builds the level of CtlLevelData when it enters the scene. game::_IG_TileMap points to it.
class IG_TileMap : public BoardView {
public:
    /// Loads a board on its own, owned by the release pool. Returns null if its scene cannot be read.
    static IG_TileMap* Layer();

    IG_TileMap();

    // ---- Input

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

    // ---- Looks

    void meltSnow(const Cell& cell) override;
    void meltBox(const Cell& cell) override;
    /// These return whether a cell lies within the outline around the board, the snow or the boxes.
    static bool queryTile(const Cell& cell);
    static bool querySnow(const Cell& cell);
    static bool queryBox(const Cell& cell);
    /// Returns whether the cell has a tile and none lies above it.
    static bool queryTileIsTop(const Cell& cell);

    /// Puts a spring below each column that has an exit.
    void initDropRoad();
    /// Fades the springs in or out after `delay` seconds. The tutorial's first step fades in with them.
    void doRoadFadeAction(float delay, bool fadeIn);
    /// Lets all tiles draw their backgrounds after `delay` seconds.
    void doEnterActionBg(float delay);

    // ---- The start and the end of a level

    /// Fades the board in, in a wave from its top left corner, and creates the level's tutorial if it has
    /// one. Returns the seconds until the wave has reached the last cell. In a drop level, the rules start
    /// when the board is complete.
    float doEnterAction();
    /// Starts the level: at once if it has a guide, and otherwise by bringing in the pre-level booster.
    void showBoost();
    /// Called when the goal tip has ended. Shows the level's guide, or else brings in the pre-level booster.
    void lyGameTipFinish();
    float doQuitAction() override;

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

protected:
    ~IG_TileMap() override;

private:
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

    /// An outline whose pictures are missing is null.
    std::array<engine::RefPtr<Game9PalacesConstruct>, outlineCount> outlines_;
    /// The cell of the last tap, from which the enter and quit waves spread.
    Cell tappedCell_;
    /// Whether the current touch has made its tap. Of several fingers, only the first to lift makes one.
    bool tapConsumed_ = false;
};

class IG_TileMapLoader : public SceneClassLoader<IG_TileMap> {};
