// How the board builds its level when it enters the scene, and stops it when it leaves.

#include <algorithm>

#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/board/CtlGameInput.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/board/LevelControllers.h"
#include "Classes/board/ctlCandyReroll.h"
#include "Classes/board/level/CtlLevelData.h"
#include "Classes/board/level/CtlSpawnRate.h"
#include "Classes/board/outline/Game9PalacesConstruct.h"
#include "Classes/board/tiles/GameTile.h"
#include "Classes/game/game.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/app/ScreenCapture.h"

using namespace engine;

namespace {

/// The room for the board, in cells at scale 1, and the limits of its scale.
constexpr float roomInRows = 9.5f / 1.3432835f;
constexpr float roomInColumns = 8.5f / 1.3432835f;
constexpr float smallestScale = 0.7444445f;
constexpr float largestScale = 0.8196721f;

constexpr float screenshotDelay = 5;

std::span<CtlGrid> grids() {
    return CtlGridMap::getInstance()->getGrids();
}

/// A damaged level may lack some cells of a large piece.
bool isWhole(const GameCandy& candy) {
    const std::vector<CtlGrid*> covered = candy.getCoveredGrids();
    // A covered cell counts only if it points back to this very piece, so a cell that is empty or
    // holds another piece makes the sum fall short. A piece of side 2 needs 4 such links; with 3
    // it is not whole.
    const auto linked = std::count_if(covered.begin(), covered.end(),
                                      [&candy](const CtlGrid* grid) { return grid->getCandy() == &candy; });
    return linked == ptrdiff_t{candy.getSide()} * candy.getSide();
}

/// Discards the pieces that are not whole, and gives each cell the state that fits what is in it.
void settleAllCells() {
    // The discards have a pass of their own, before any state is set. A large piece covers several
    // cells, so a discard late in the list can concern cells that a single loop would already have
    // settled.
    for (const CtlGrid& grid : grids()) {
        if (GameCandy* const candy = grid.getCandy(); candy && !isWhole(*candy))
            candy->discard();
    }
    for (CtlGrid& grid : grids()) {
        // Starting from the busy state gives release() the same starting point in each cell,
        // whatever state an earlier settling left there.
        grid.setState(GRID_STATE_BUSY);
        grid.release();
    }
}

bool holds(const Cell& cell, CANDY_TYPE type) {
    const GameCandy* const candy = CtlGridMap::getInstance()->getCandy(cell);
    return candy && candy->getType() == type;
}

}  // namespace

// The order matters. The layout sets the scale and the bounds before anything is placed, the
// portals look up tiles that initTileLayer() has made, and the outlines ask both tiles and pieces
// which cells they enclose, so they come last.
void IG_TileMap::onEnter() {
    QCoreLayer::onEnter();
    controllers::initBeforeBoard();
    CtlGameInput::getInstance()->enableInput(false, INPUT_CONTROL_GAME_FIRST_START);
    layoutMap();
    initTileLayer();
    initCandyLayer();
    initMapObj();
    controllers::initAfterBoard();
    drawOutlines();
    // With a screenshot pending, play does not start here: captureScreen() changes the state once
    // the capture has reported back.
    if (game::_needCaptureScreen)
        scheduleOnce([this](float) { captureScreen(); }, screenshotDelay, "captureScreen");
    else
        changeState(State::Playing);
}

void IG_TileMap::onExit() {
    QCoreLayer::onExit();
    controllers::exit();
}

// Centres the cells that are in use, and scales a small board up.
void IG_TileMap::layoutMap() {
    // The bounds start at the opposite ends, so that the first cell replaces them and the later
    // ones can only widen the range.
    minX_ = board::columns - 1;
    minY_ = board::rows - 1;
    maxX_ = maxY_ = 0;
    for (const CtlGrid& grid : grids()) {
        const int column = static_cast<int>(grid.getLogicPos().x);
        const int row = static_cast<int>(grid.getLogicPos().y);
        minX_ = std::min(minX_, column);
        maxX_ = std::max(maxX_, column);
        minY_ = std::min(minY_, row);
        maxY_ = std::max(maxY_, row);
    }
    // This is the difference between the free space on the two sides, counted in half cells. If
    // the board had 9 columns and the level used 0 to 6, the result would be 8 - 0 - 6 = 2 half
    // cells, a shift of one cell. The row term has the opposite sign: rows 0 to 6 of 9 give 0 + 6
    // - 8 = -2.
    const Vec2 margins = board::cellAt(board::columns - 1 - minX_ - maxX_, minY_ + maxY_ - (board::rows - 1));
    CtlGridMap::getInstance()->setMergePt(margins * board::halfCell);

    const Vec2 used = board::cellAt(maxX_ - minX_ + 1, maxY_ - minY_ + 1);
    // The tighter direction decides. For 9 rows and 8 columns the quotients are 7.072 / 9 = 0.786
    // and 6.328 / 8 = 0.791, so the scale is 0.786. With 9 columns the quotient is 0.703, which is
    // raised to the smallest scale.
    game::_tileMapScale =
        std::clamp(std::min(roomInRows / used.y, roomInColumns / used.x), smallestScale, largestScale);
    // The layers are fitted last, when the merge point and the scale already have the values for
    // this level.
    for (const RefPtr<Node>& layer : layers_)
        fitToBoard(layer.get());
}

// Gives each cell its tile. The cell is linked to the tile before tileInit() runs, and the level
// data decides whether the tile lies in front of the pieces or behind them.
void IG_TileMap::initTileLayer() {
    const CtlLevelData* const level = CtlLevelData::getInstance();
    for (CtlGrid& grid : grids()) {
        const Cell& cell = grid.getLogicPos();
        GameTile* const tile = engine::create<GameTile>();
        (level->getTileInCandyFront(cell) ? getLyCandyTop() : getLyCandyNormal())->addChild(tile);
        grid.setTile(tile);
        tile->tileInit(cell, level->getTileAt(cell));
    }
    // The edges wait for a second loop, because only now does each cell have a tile, including the
    // neighbours that come later in the list.
    for (const CtlGrid& grid : grids())
        grid.getTile()->checkTopEdgeInfo();
}

// Fixed pieces go first and are settled, so that incomplete large ones are gone before any random
// piece is dealt around them. In a drop level the random cells get nothing here.
void IG_TileMap::initCandyLayer() {
    const std::vector<s_rule_grp_cfg> randomCells = placeFixedPieces();
    settleAllCells();
    if (!CtlLevelData::getInstance()->isDropLevel())
        dealRandomPieces(randomCells);
}

std::vector<s_rule_grp_cfg> IG_TileMap::placeFixedPieces() {
    std::vector<s_rule_grp_cfg> randomCells;
    for (const CtlGrid& grid : grids()) {
        const Cell& cell = grid.getLogicPos();
        const auto piece = CtlLevelData::getInstance()->getCandyAt(cell);
        // Random cells are only collected, with their rule, since they may be dealt several times
        // while the fixed pieces are placed once. A cell that is neither random nor given a type
        // stays empty.
        if (piece.isRandom())
            randomCells.push_back({cell, piece.rule});
        else if (piece.type != CANDY_TYPE_NONE)
            createCandyWithFadeIn(cell, piece.type, piece.color, piece.data);
    }
    return randomCells;
}

// If no deal gives a move, the last one stays, and the reshuffle takes over when the level starts.
void IG_TileMap::dealRandomPieces(const std::vector<s_rule_grp_cfg>& cells) {
    CtlGridMap* const map = CtlGridMap::getInstance();
    // Each round fills the random cells, settles the board and tests it. The test comes before the
    // clearing, so the round that ends the loop leaves its pieces in place. With a limit of 3,
    // deals 1 and 2 could be thrown away, but deal 3 would stay.
    for (int deals = 1;; deals++) {
        for (const s_rule_grp_cfg& cell : cells)
            CtlSpawnRate::getInstance()->spawnInitCandy(cell);
        settleAllCells();
        // Without random cells another round would change nothing, so the loop ends after the
        // first whatever the test says.
        if (map->checkIdel() || cells.empty() || deals == ctlCandyReroll::maxDeals)
            return;
        // Only the random cells are cleared for the next deal; the fixed pieces elsewhere stay. A
        // cell may be empty here, hence the check.
        for (const s_rule_grp_cfg& cell : cells) {
            if (GameCandy* const candy = map->getCandy(cell.pos))
                candy->discard();
        }
    }
}

void IG_TileMap::initMapObj() {
    int number = 0;
    for (const s_portal& portal : CtlLevelData::getInstance()->getPortals()) {
        GameTile* const entrance = CtlGridMap::getInstance()->getTile(portal.entrance);
        GameTile* const exit = CtlGridMap::getInstance()->getTile(portal.exit);
        if (!entrance || !exit)
            continue;
        // Both ends get the same number, which rises only after a complete pair. If the second of
        // three portals lacks a tile at one end, the other two are numbered 0 and 1, without a
        // gap.
        entrance->initPortal(&portal, number);
        exit->initPortal(&portal, number++);
    }
}

// ---- Outlines

bool IG_TileMap::queryTile(const Cell& cell) {
    return CtlGridMap::getInstance()->getTile(cell) != nullptr;
}

bool IG_TileMap::queryTileIsTop(const Cell& cell) {
    const GameTile* const tile = CtlGridMap::getInstance()->getTile(cell);
    return tile && tile->getTileTop();
}

bool IG_TileMap::querySnow(const Cell& cell) {
    return holds(cell, CANDY_TYPE_SNOW);
}

bool IG_TileMap::queryBox(const Cell& cell) {
    return holds(cell, CANDY_TYPE_BOX);
}

void IG_TileMap::drawOutlines() {
    struct Outline {
        const char* firstPicture;
        const char* secondPicture;
        LayerId firstLayer;
        LayerId secondLayer;
        float scale;
        int zOrder;
        bool (*contains)(const Cell&);
    };
    // The position of a row is its outline id, which also indexes outlines_, so the rows must keep
    // the order of the ids. Both box rows use the same query and therefore enclose the same cells.
    static constexpr Outline table[outlineCount] = {
        {"img_edge.png", "", edge, edge, 1, 2, queryTile},
        {"img_candy_snow_1.png", "img_candy_snow_2.png", snow1, snow2, 1, 103, querySnow},
        {"img_candy_box_1.png", "img_candy_box_2.png", box1, box2, 0.75f, 103, queryBox},
        {"img_candy_box_bottom_1.png", "img_candy_box_bottom_2.png", boxBottom1, boxBottom2, 0.75f, 103,
         queryBox},
    };
    for (size_t id = 0; id < outlineCount; id++) {
        const Outline& info = table[id];
        const auto isInside = [&info](const CtlGrid& grid) { return info.contains(grid.getLogicPos()); };
        // An outline without any cell is not created, and its entry in outlines_ is left alone.
        // That is why the melt methods test the entry first.
        if (std::none_of(grids().begin(), grids().end(), isInside))
            continue;
        outlines_[id] =
            Game9PalacesConstruct::create(info.firstPicture, info.secondPicture, id != edgeOutline);
        Game9PalacesConstruct* const outline = outlines_[id].get();
        if (!outline)
            continue;
        // The queries, scale and layers must all be set before build(), which comes last.
        outline->setQuery(info.contains);
        if (id == edgeOutline)
            outline->setQueryIsTop(queryTileIsTop);
        outline->setPalaceScale(info.scale);
        outline->setLayer(layers_[info.firstLayer].get(), layers_[info.secondLayer].get(), info.zOrder);
        outline->build();
    }
}

void IG_TileMap::meltSnow(const Cell& cell) {
    if (outlines_[snowOutline])
        outlines_[snowOutline]->melt(cell);
}

void IG_TileMap::meltBox(const Cell& cell) {
    for (const OutlineId id : {boxOutline, boxBottomOutline}) {
        if (outlines_[id])
            outlines_[id]->melt(cell);
    }
}

void IG_TileMap::captureScreen() {
    const std::string file = game::_strDirScreenshots + "/" + std::to_string(game::_lvId) + ".jpg";
    // The qualified name is needed, because the plain one would find this member function. The
    // board may be gone when the callback comes, hence the weak pointer. The callback ignores
    // whether the capture succeeded, so a failed screenshot does not keep the level from starting.
    engine::captureScreen(
        [self = WeakPtr(this)](bool, const std::string&) {
            if (self)
                self->changeState(State::Playing);
        },
        file);
}
