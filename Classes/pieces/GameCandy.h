#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/board/BoardGeometry.h"
#include "Classes/board/WinCandy.h"
#include "Classes/effects/clear/EfxType.h"
#include "Classes/pieces/CandyType.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/Node.h"

class CtlCandyNum;
class CtlGrid;
class EfxCandyDie;
class QCoreSpine;

/// The base class of everything that occupies a cell. GameCandyFactory creates pieces, BoardView puts them
/// on the board, and one of its layers owns them. Everything else refers to them through WeakPtrs.
///
/// A type describes itself with its Traits, builds its look in initUI() and reacts to hits in beatSelf().
/// A piece of several cells is linked from all of them; its own cell, the anchor, is the bottom left one.
class GameCandy : public engine::Node {
public:
    /// Whether a piece is hit when a coloured piece beside it is cleared by a tap.
    enum class NeighborRule {
        Never,
        Always,
        /// Only by a piece of its own colour. A piece without a colour is hit by any.
        SameColor,
    };

    /// What the rules need to know about a type. A piece may change its own during play.
    struct Traits {
        /// It falls.
        bool drops = false;
        /// It keeps the colour that it is created with. Other pieces have no colour.
        bool keepsColor = false;
        /// It lands with playJumpAnim() instead of the usual bounce.
        bool jumps = false;
        /// It takes taps, and forms groups.
        bool matches = false;
        /// It counts as an ordinary candy for effects that pick pieces.
        bool ordinary = false;
        /// Pieces that move or throw others stay away from it.
        bool fixed = false;
        /// Its death hits the tile below.
        bool hitsTile = false;
        /// It releases its cell itself when an effect hits it, because it fires an effect of its own or
        /// takes longer than the one that hit it. So do all pieces of several cells.
        bool releasesCell = false;
        /// The number of cells along each side.
        int side = 1;
        /// The score of one hit.
        int score = 100;
        NeighborRule neighborRule = NeighborRule::Never;
        WIN_CANDY goal = WIN_CANDY_NONE;
        /// Its death reaches the goal by a collect flight, rather than at once.
        bool fliesToGoal = true;
    };

    /// The progress of a fall, which gravity keeps.
    struct Fall {
        /// The time since the piece last came to a stop, which gives its speed.
        float seconds = 0;
        /// The cells that it has passed without landing, which give the height of its bounce.
        int cells = 0;
        /// How long the piece has been bouncing.
        float bounceSeconds = 0;
    };

    /// How a plain piece dies in the blast of a monster.
    enum class DeadEfxType { Usual, MonsterBomb, MonsterColumn };

    enum class Side { Left, Right };

    // ---- Creation

    /// Call these before candyInit(). A piece that fades in is invisible until playInAni(). One that is dead
    /// immediately is a special piece that a colour bomb is about to fire. One from a gift box comes out of
    /// a hat.
    void setFadeIn(bool fadeIn) { fadeIn_ = fadeIn; }
    void setDeadImmediately(bool deadImmediately) { deadImmediately_ = deadImmediately; }
    void setCreatedFromGiftBox(bool fromGiftBox) { fromGiftBox_ = fromGiftBox; }

    /// Stores the arguments and builds the look. The meaning of `data` depends on the type. A type that has a
    /// controller overrides this to register with it, unless the piece is fake.
    virtual void candyInit(const Cell& cell, CANDY_TYPE type, CANDY_COLOR color, int data, CANDY_FAKE fake);

    // ---- What the piece is

    CANDY_TYPE getType() const { return type_; }
    CANDY_COLOR getColor() const { return color_; }
    using Node::setColor;
    virtual void setColor(CANDY_COLOR color) { color_ = color; }
    int getData() const { return data_; }
    int getSide() const { return traits_.side; }

    bool canDropBase() const { return traits_.drops; }
    /// Returns whether the piece could be picked up and moved, as nearly all that fall could.
    virtual bool canMoveBase() const { return traits_.drops; }
    bool canMergeBase() const { return traits_.matches; }
    bool canCrush() const { return traits_.matches; }
    bool isNormalCandyType() const { return traits_.ordinary; }
    bool isFixed() const { return traits_.fixed; }
    /// Returns whether the piece releases its cells itself when an effect hits it.
    bool releasesOwnCells() const { return traits_.releasesCell || traits_.side > 1; }
    bool hasJumpAnim() const { return traits_.jumps; }
    /// Returns whether this is a striped piece, a bomb or a colour bomb, and so a SpecialCandy.
    bool isSpeCandy() const;
    /// Returns whether this is one of the animals that cover several cells and fall as a whole.
    bool isFallingBlock() const { return type_ == CANDY_TYPE_FILBERT_BIG || type_ == CANDY_TYPE_SUPER_BIG; }

    /// Returns the kind of goal that the piece counts for, or WIN_CANDY_NONE.
    WIN_CANDY getGoalKind() const { return traits_.goal; }
    /// Returns how many items of that goal the piece is worth at this moment.
    virtual int getRealNum() const { return 1; }
    /// Returns the skeleton that a collect flight takes away from the piece, or null if the type has none.
    virtual QCoreSpine* getSpine() const { return nullptr; }
    /// Returns the name of the frame "candy_TYPE_COLOUR.png" or, `withData`, "candy_TYPE_COLOUR_DATA.png".
    std::string getPicName(bool withData) const;

    // ---- Where it is

    const Cell& getLogicPos() const { return cell_; }
    /// Changes the piece's own cell and its drawing order, but neither its position nor the cells' links.
    void updateLogicPos(const Cell& cell);
    /// Returns the piece's own cell, or null if the board has none there.
    CtlGrid* getCtlGrid() const;
    /// Returns the cells of the board that the piece covers, bottom row first and from left to right.
    std::vector<CtlGrid*> getCoveredGrids() const;
    /// Returns whether the piece's cell is linked to it. A dying piece is still in the scene, but no longer
    /// on the board.
    bool isOnBoard() const;
    /// Returns whether it is on the board and its cell is in GRID_STATE_NORMAL.
    bool isAtRest() const;
    /// Returns whether the piece holds its cells until another piece is free for it, and none is. Only the
    /// player can change that, so the board comes to rest all the same.
    virtual bool waitsInVain() const { return false; }
    /// Returns whether a hit would achieve nothing now, because the piece rests or has nothing left to give.
    virtual bool ignoresHits() const { return false; }
    /// Returns whether the tile of its own cell is locked.
    bool isLock() const;
    /// Returns the centre of its own cell, and that of all its cells, in the board's layers.
    engine::Vec2 getCellPosition() const;
    engine::Vec2 getBlockPosition() const { return getCellPosition() + getBlockOffset(); }
    /// Sets the drawing order. By default a higher row is drawn over a lower one.
    virtual void setCandyZOrder();

    // ---- Falling

    Fall& getFall() { return fall_; }
    /// Ends the bounce, and puts the piece back on the centre of its cell at scale 1.
    void resetJumpCount();
    /// Called when a piece with its own landing animation lands.
    virtual void playJumpAnim() {}
    /// Called when the bounce has ended. A piece that has put off a hit takes it now.
    virtual void doDelayBeat() {}
    /// Returns whether the piece has put off a hit until it lands.
    virtual bool hasPendingHit() const { return false; }
    /// Called in every frame in which the piece rests on an exit. Animals leave the board there.
    virtual void collect() {}

    // ---- Hits

    /// Scores the hit and lets the piece react. Hits come through CtlGridMap::beat(), which describes the
    /// arguments. The terms below end with it.
    void beat(bool effectHit, bool delayed);
    /// Returns the score of a hit, with that of the tile if the piece passes hits on. It is 0 under a lock.
    int getBeatScore() const;
    /// Returns the piece's own share of that score.
    int getMyBeatScore() const { return traits_.score; }

    // The terms of a hit. Whoever hits the piece sets them just before, and they hold for that hit only.

    /// Makes a coloured piece hit its four neighbours when it dies.
    void setBeatNaber(bool beatNeighbors) { terms_.beatsNeighbors = beatNeighbors; }
    /// Makes the piece die without its effect. A plain piece then counts for its goal without a flight.
    void setIgnoreDeadEfx(bool ignore) { terms_.ignoresDeadEfx = ignore; }
    /// Marks the piece as thrown at a monster, which hides it as soon as it dies.
    void setBeatBoss(bool thrown) { terms_.thrownAtMonster = thrown; }
    /// Makes the clear effect that this piece fires a quiet one; see EfxCandyDie::setBeatBySpe().
    void setBeatWithLowEfx(bool low) { terms_.lowEffect = low; }
    /// Sets the seconds between the piece's death and its removal. 0 stands for the type's own.
    void setCandyDeadAnimDelay(float seconds) { terms_.deadDelay = seconds; }
    /// At level 2, some plain pieces die without their effect, since so many die at once.
    void setDeadEfxLevel(int level) { terms_.deadEfxLevel = level; }
    void setDeadEfxType(DeadEfxType type) { terms_.deadEfxType = type; }
    /// Tells a large animal from which side an effect hits it.
    void setBeatDirection(Side side) { terms_.side = side; }
    /// Ends the terms of a hit that something else has taken in the piece's place.
    void dropHitTerms() { terms_ = {}; }

    // ---- Animations

    /// Fades the piece in at the start of a level, after `delay` seconds.
    void playInAni(float delay) { playInAniWithDuration(delay, entranceSeconds); }
    virtual void playInAniWithDuration(float delay, float duration);
    /// Fades the piece out, after `delay` seconds.
    void playOutAni(float delay);
    /// Fades a piece in that has just been spawned.
    void fadeInWithDuration(float seconds);
    /// Squashes the piece flat.
    void fadeOutWithDuration(float seconds);
    /// Answers a tap on `cell`, one of the piece's cells, that makes no move. By default the piece wobbles.
    virtual void candyShake(const Cell& /*cell*/) { wobble(); }
    /// Runs an action that moves the piece while it belongs to its cell. It stops if the piece gets another.
    void runInCell(engine::Action* action);
    /// Makes the piece tremble until a colour bomb or a booster hits it.
    virtual void setWaitForDeadForSpe() {}
    /// Ends the glow of a special piece and of all those that are connected to it.
    virtual void removeConnectLayer() {}

    // ---- Leaving

    /// Takes the piece off the board and out of the scene, without a hit. The states of its cells stay as
    /// they are. The object lives until the end of the frame.
    virtual void removeSelf();
    /// Removes a piece that was dealt in vain, as if it had never been made: it pays nothing, and the level's
    /// counters forget it.
    virtual void discard();

    // A companion node follows the piece in these.
    using Node::setPosition;
    void setPosition(float x, float y) override;
    void setVisible(bool visible) override;
    void removeFromParent() override;

    /// The number of live pieces.
    static inline int _count = 0;

protected:
    /// The usual time between a hit and the release of the cell.
    static constexpr float shortDelay = 1.0f / 30;
    /// The drawing order of pieces that are drawn over all rows.
    static constexpr int frontZOrder = 104;
    static constexpr float entranceSeconds = 0.5f;
    // Sounds that many types share.
    static constexpr char refusal[] = "sound_play_moveWrong.mp3";
    static constexpr char rustle[] = "sound_die_candy_flower.mp3";

    explicit GameCandy(const Traits& traits) : traits_(traits) { ++_count; }
    ~GameCandy() override { --_count; }

    /// Builds the look. The type, colour, data and cell are set by then.
    virtual void initUI() = 0;
    /// Reacts to a hit. `delayed` is true for the hits of effects.
    virtual void beatSelf(bool delayed) = 0;
    /// Returns whether the death of `dying`, which stands beside this piece's cell `cell`, hits this piece.
    /// By default the neighbour rule of the traits decides. If it returns true, the hit follows at once.
    virtual bool takesNeighborHit(const GameCandy& dying, const Cell& cell);
    /// Shows the type's death effect.
    virtual void showDeadEfx() {}
    /// Called when the fade of playInAniWithDuration() has ended.
    virtual void onEntered() {}

    /// What the setters above have set for the hit that is coming or going on. A step that runs after the hit
    /// must take along what it needs of them.
    struct HitTerms {
        bool beatsNeighbors = false;
        bool ignoresDeadEfx = false;
        bool thrownAtMonster = false;
        bool lowEffect = false;
        float deadDelay = 0;
        int deadEfxLevel = 1;
        DeadEfxType deadEfxType = DeadEfxType::Usual;
        Side side = Side::Left;
    };

    // ---- The steps of a hit. The timers that they start replace each other.

    /// Counts the piece for its goal, shows its death effect, hides it, and hits the tile if its traits say
    /// so.
    void dead();
    /// Hits the four neighbours that take the hit.
    void beatNaberByDead();
    /// Returns the delay that whoever hit the piece has set, or else `usual`.
    float getDeadDelay(float usual = shortDelay) const {
        return terms_.deadDelay > 0 ? terms_.deadDelay : usual;
    }

    /// Holds all of the piece's cells.
    void holdCells();
    /// Holds all of the piece's cells and takes the piece off the board. It stays in the scene.
    void leaveCells();
    /// Releases the piece's cells. It may have left them.
    void releaseCells();
    /// Releases the piece's cells, unless the effect that hit the piece does that.
    void releaseCellsAfterHit();
    /// The hit of a piece that survives: holds its cells, and releases them after `delay` seconds.
    void holdCellsFor(float delay);
    /// The hit of a piece that dies: leaves its cells, and releases them and removes the piece after `delay`
    /// seconds.
    void removeAndChangeGridState(float delay);
    /// Runs a step of the piece later; see runAfter(). It ends with the piece's removal.
    void after(float delay, const char* key, std::function<void()> step);
    /// Does the same for the answer to a hit. Each call counts: an effect may release the cell meanwhile, and
    /// the next hit must not take the place of this one.
    void afterEachHit(float delay, std::function<void()> step);

    /// Calls `attempt` every `interval` seconds until it returns true. Does nothing while attempts under the
    /// same key are still going on. It may capture the piece.
    void keepTrying(float interval, const char* key, std::function<bool()> attempt);

    // ---- For the types

    /// Plays the timeline "impact" of the scene NAME.lumora in the centre of the piece's cells.
    void showImpact(const std::string& name, const std::string& timeline = "impact") const;
    /// Works like showImpact(), with a scene from the pool.
    void showPooledImpact(const std::string& name) const;
    /// Counts the piece as one of the level's goal items, and remembers the counter. Does nothing for a fake.
    void countAsItem(CtlCandyNum* counter);
    /// Tells that counter that the item has been collected.
    void collectItem();
    /// The usual answer to a tap. It does nothing under a lock.
    void wobble();
    bool isFake() const { return fake_ != CANDY_FAKE_NONE; }
    /// Returns whether the piece is waiting, invisible, for playInAni().
    bool isAwaitingEntrance() const { return fadeIn_; }
    /// Returns the centre of all its cells, in the piece's own coordinates.
    engine::Vec2 getBlockOffset() const;
    int getRowZOrder() const;
    /// Adds a node to `layer` that moves, hides and leaves with the piece.
    void setCompanion(engine::Node* node, engine::Node* layer);
    engine::Node* getCompanion() const { return companion_.get(); }

    Traits traits_;
    CANDY_COLOR color_ = CANDY_COLOR_NONE;
    int data_ = 0;

    bool deadImmediately_ = false;
    bool fromGiftBox_ = false;
    HitTerms terms_;

private:
    void beatNeighbor(const Cell& cell);
    void unlink();

    CANDY_TYPE type_ = CANDY_TYPE_NONE;
    CANDY_FAKE fake_ = CANDY_FAKE_NONE;
    Cell cell_;
    Fall fall_;
    /// Whether the effect behind the last hit releases the piece's cell.
    bool effectHit_ = false;
    bool fadeIn_ = false;
    /// The counter of goal items that knows of this piece, if any. Counters are never destroyed.
    CtlCandyNum* itemCounter_ = nullptr;
    engine::WeakPtr<engine::Node> companion_;
};
