#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/board/tiles/TileObj.h"
#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"

class QCoreLayer;
class TileObjCurtain;
class TileObjPuzzle;
struct s_portal;

/// The floor of one cell. It holds the cell's tile objects and portal ends, and draws the cell's share of the
/// board's background.
class GameTile : public engine::Node {
public:
    /// Creates the tile objects that the cell's word of the tile map asks for. The cell must have this tile.
    void tileInit(const Cell& cell, uint32_t value);
    const Cell& getLogicPos() const { return cell_; }

    // ---- Tile objects. They take hits in the order lock, paper, curtain, puzzle slot, and then any paper
    // that is laid later. An object that is used up leaves the tile at once, while its animation still plays.

    /// Returns whether a lock, curtain or puzzle slot keeps the cell's piece from moving and being hit.
    bool isLock() const { return lockCount_ != 0; }
    /// Called once by each object that locks the cell, when it no longer does. An empty cell that is unlocked
    /// by this starts to fill.
    void reduceLockCount();
    /// These return the first object of a type, or null.
    TileObj* getFirstObj(TILE_TYPE type) const;
    TileObjCurtain* getObjCurtain() const;
    TileObjPuzzle* getObjPuzzle() const;
    /// Returns the object that takes the next hit, or null.
    TileObj* getFirtTileObj() const { return objects_.empty() ? nullptr : objects_.front().get(); }
    /// Returns the number of objects that still take hits.
    int getBeatTileObjSize() const { return static_cast<int>(objects_.size()); }
    /// Takes the object off the tile, if it is on it. It stays in the scene, and a lock that it holds stays.
    void removeTileObj(const TileObj* object);
    /// Returns the layers of the first paper, or 0 without paper.
    int getPaperNum() const;
    /// Returns the score of a hit on the object that takes the next one.
    int getBeatScore() const;
    /// Hits the first object. With `effectHit` the caller releases the cell afterwards.
    void beat(bool effectHit);
    /// Clears the puzzle slot, if it is filled and no other object comes before it.
    void beatPuzzle();
    /// Lays a sheet of paper during play.
    void addPaper(bool visible);
    /// Lays a visible sheet of paper and raises the paper goal by one.
    void addPaperAndUpdateGoalNum();
    /// Shows or hides all objects.
    void setTileVisible(bool visible);
    /// Draws the front of the tile's lock, if it has one, over the cell's piece.
    void addFrontLock();
    void hideLock();

    // ---- Portals

    /// Makes this cell an end of the portal, which must outlive the tile. `number` chooses its look.
    void initPortal(const s_portal* portal, int number);
    /// These return the portal whose entrance or exit is this cell, or null.
    const s_portal* isPortalBegin() const { return portalBegin_; }
    const s_portal* isPortalEnd() const { return portalEnd_; }

    // ---- Looks

    /// Finds out whether the tile lies at the board's top edge. Call it once all tiles exist.
    void checkTopEdgeInfo();
    /// Sets whether there is no tile above this one, and gives paper and curtain the pictures for that.
    void setTileTop(bool top);
    bool getTileTop() const { return top_; }
    /// These show the paper and the curtain at rest.
    void paperPlayDefaultAnim();
    void curtainPlayDefaultAnim();
    /// Draws the cell's background into the board's shared draw node.
    void drawBg();
    /// Fades the portal ends and the objects in or out, after `delay` seconds.
    void playInAni(float delay);
    void playOutAni(float delay);
    /// Plays the idle animations of the objects.
    void playSpecialAnim();

private:
    struct PortalPicture {
        engine::WeakPtr<QCoreLayer> layer;
        std::string timeline;
    };

    /// Returns the objects of the class T. They stay valid until the next hit.
    template <typename T>
    std::vector<T*> getObjects() const;
    void showPortalEnd(const std::string& scene, const std::string& timeline, const Cell& facing);

    Cell cell_;
    /// The objects that are not used up, in the order in which they take hits.
    std::vector<engine::RefPtr<TileObj>> objects_;
    /// The number of objects that lock the cell.
    int lockCount_ = 0;
    const s_portal* portalBegin_ = nullptr;
    const s_portal* portalEnd_ = nullptr;
    std::vector<PortalPicture> portalPictures_;
    bool top_ = false;
};
