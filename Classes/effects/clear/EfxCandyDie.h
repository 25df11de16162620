#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/effects/clear/EfxType.h"
#include "Classes/pieces/CandyType.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/Node.h"

class GameCandy;
class QCoreLayer;
class QCoreSpine;

/// The base of the clear effects, which decide which cells a special piece, a combination or a monster hits,
/// and when.
///
/// An effect holds most cells that it hits until its last hit, so that nothing falls into its path. It adds
/// itself to the level screen, and removes itself once both its hits and its pictures have ended. Its hits
/// never depend on its pictures, so they happen even if a file is missing.
class EfxCandyDie : public engine::Node {
public:
    /// The number of live effects.
    static inline int _count = 0;

    /// Starts the effect of a single piece, which has left `cell` held. The effect releases it.
    void start(const Cell& cell, CANDY_COLOR color) { start(cell, color, {cell}); }
    /// Starts the effect at `cell`. `mergeCells` are the held cells of all pieces that went into it.
    void start(const Cell& cell, CANDY_COLOR color, const std::vector<Cell>& mergeCells);

    /// Adds a combination's effect to the level screen, before its pieces are pulled into it.
    void initPosition(const Cell& cell);
    /// Takes over the skeleton of a special piece that goes into this combination, and pulls it in.
    void startMergeAnim(QCoreSpine* skeleton, const Cell& from, const Cell& to, CANDY_TYPE type);
    /// Takes over the skeleton of the piece that fires the effect, and hides it.
    void setEfxSpine(QCoreSpine* skeleton);
    /// Marks the effect as one of many that a colour bomb sets off, which makes its pieces die more quietly.
    void setBeatBySpe(bool beatBySpe) { beatBySpe_ = beatBySpe; }

protected:
    static constexpr Cell up{0, -1};
    static constexpr Cell down{0, 1};
    static constexpr Cell left{-1, 0};
    static constexpr Cell right{1, 0};
    /// How long the pieces of a combination take to be pulled in.
    static constexpr float mergeSeconds = 0.3f;

    explicit EfxCandyDie(EFX_TYPE kind);
    ~EfxCandyDie() override;

    /// Starts the pictures, which must end with finishAni().
    virtual void addEfx() = 0;
    /// Starts the hits, which must end with endHits().
    virtual void startHits() = 0;

    // ---- Time

    /// Runs a step of the effect later; see runAfter().
    void after(float delay, const char* key, std::function<void()> step);
    /// Calls `step` with 0, 1, 2 and so on, `interval` seconds apart and first after `delay`, until it
    /// returns false.
    void repeat(float delay, float interval, const char* key, std::function<bool(int)> step);
    /// Works like repeat(), and calls endHits() `endDelay` seconds after the last step.
    void runHits(float delay, float interval, float endDelay, std::function<bool(int)> step);

    // ---- Hits

    /// Hits a cell, if there is one that can be hit.
    void beatObj(const Cell& cell);
    /// Hits the cell `distance` cells away in each direction, and `spread` cells on each side of it. Returns
    /// whether any direction is still within the board's extent.
    bool beatRays(std::initializer_list<Cell> directions, int distance, int spread = 0);
    /// Hits the cells from `inner` to `outer` rings around the effect's cell, row by row from the top left.
    void beatRings(int inner, int outer);
    /// Releases all cells that the effect holds. The effect may be destroyed by this.
    void endHits();

    // ---- Pictures. All that these add is removed by finishAni().

    /// Adds a pooled scene to `layer`, at the effect's cell, plays its timeline and returns it. It is an
    /// empty layer if the file cannot be read.
    QCoreLayer* addScene(const std::string& file, engine::Node* layer, const std::string& timeline);
    /// Adds a JSON particle system to the scene's member `anchor`, or to a layer at the effect's cell. The
    /// latter returns it, or null if its file cannot be read.
    void addParticle(const std::string& file, const QCoreLayer& scene, const char* anchor);
    engine::Node* addParticle(const std::string& file, engine::Node* layer);
    /// Lets smoke, or a streak that fades within `fadeSeconds`, follow the scene's member `anchor`.
    void addTrail(const QCoreLayer& scene, const char* anchor);
    void addTrail2(const QCoreLayer& scene, const char* anchor, float fadeSeconds);
    /// Adds any node to `layer`, at the effect's cell.
    void addPicture(engine::Node* picture, engine::Node* layer, int zOrder = 0);
    /// Removes one of the pictures early. Does nothing if it is null.
    void removePicture(engine::Node* picture);
    /// Removes all pictures. The effect may be destroyed by this.
    void finishAni();
    void finishAniAfter(float delay);

    const EFX_TYPE kind_;
    Cell cell_;
    CANDY_COLOR color_ = CANDY_COLOR_NONE;
    bool beatBySpe_ = false;
    /// The skeleton of the piece that fires the effect, if there is one. It repeats its animation.
    engine::WeakPtr<QCoreSpine> efxSpine_;

private:
    void adopt(QCoreSpine* skeleton);
    /// Tells the piece how it is hit.
    void prepare(GameCandy& candy, const Cell& cell) const;
    bool holdsCellOf(const GameCandy& candy) const;
    void checkRemove();

    std::vector<Cell> heldCells_;
    /// The cells that have been hit, for the kinds whose patterns overlap.
    board::PerCell<bool> beatMask_{};
    /// Pooled ones are forgotten when they are removed, since another effect may take them at once.
    std::vector<engine::RefPtr<engine::Node>> pictures_;
    bool hitsDone_ = false;
    bool picturesDone_ = false;
};
