#pragma once

#include "Classes/board/CandyGroup.h"
#include "Classes/effects/clear/EfxType.h"
#include "Classes/game/Singleton.h"
#include "Classes/pieces/CandyType.h"
#include "engine/base/WeakPtr.h"

class EfxCandyDie;
class GameCandy;

/// What a tap does.
enum class MergeStatus {
    /// No tap is waiting.
    None,
    /// The tap makes a move, which has not been carried out yet.
    Accepted,
    /// The piece is on its own, and shakes.
    Alone,
    /// The cell has no piece that takes taps.
    Refused,
};

/// The clear effect that several special pieces of one group fire together.
struct s_spe_merge {
    EFX_TYPE kind = EFX_TYPE_NONE;
    /// The colour that a colour bomb among them clears.
    CANDY_COLOR color = CANDY_COLOR_NONE;
    /// Where it is fired.
    Cell cell = board::noCell;
    /// The cells of the pieces that go into it.
    CandyGroup cells{};
};

/// Turns a tap into a move: it finds the tapped group, hits its cells, leaves a special piece for a large
/// group or fires a combination of special pieces, feeds monsters, and books the score.
class CtlCandyMerge : public Singleton<CtlCandyMerge> {
public:
    /// Returns the special piece that a group of `size` coloured pieces leaves in the current level, or
    /// CANDY_TYPE_NONE.
    static CANDY_TYPE calcMergeResult(size_t size);

    /// Forgets the last tap.
    void resetData() { *this = {}; }

    /// Finds the group at `cell`, and returns what the tap does.
    MergeStatus startCheckMerge(const Cell& cell);
    MergeStatus getMergeStatus() const { return status_; }
    /// Takes up an accepted tap. Returns false if there is none, or if the group has been broken up since.
    /// Otherwise startMergeDoWork() must follow in the same frame.
    bool takeMove();
    /// Carries the move out.
    void startMergeDoWork();

    /// Returns whether the cell belongs to the group of the last tap that was accepted.
    bool posInKillMap(const Cell& cell) const;

    /// Pieces call these when they are hit. Plain pieces are counted, since they score more the more they
    /// are. Only the hits of the tap itself reach the score, not those of the effects that follow it.
    void addScoreNum(int pieces) { plainCount_ += pieces; }
    void addScoreTotal(int score) { extraScore_ += score; }

    // ---- Combinations of special pieces. The first step must be followed by the second. The next tap
    // discards a combination that has not been fired.

    /// Prepares what the special pieces of the last tapped group fire together when `tapped`, one of them, is
    /// tapped: it chooses the effect, adds it to the level screen, and keeps the pieces from firing their
    /// own. Does nothing unless at least two of them are left.
    void specialMerge(const GameCandy& tapped);
    /// Fires the combination that has been prepared. Returns false if there is none.
    bool speDoWork();

    // ---- Other operations

    /// Works like specialMerge(), with the piece in `cell`. Returns whether the cell has a piece; one that is
    /// not special prepares nothing.
    bool processSpeMerge(const Cell& cell);
    /// Returns the cell of the last tap.
    const Cell& getStartMergeLogicPos() const { return tapped_; }
    /// MergeStatus::None takes back a tap that has been accepted.
    void setMergeStatus(MergeStatus status) { status_ = status; }
    /// Returns whether this is a striped piece.
    static bool isHV(const GameCandy* candy);

private:
    MergeStatus findMove();
    void combine(const GameCandy& tapped);
    /// Forgets what has been prepared, and takes its effect off the level screen.
    void discardCombination();
    void clear(const GameCandy& tapped);
    void showTotalScore(bool combined) const;

    MergeStatus status_ = MergeStatus::None;
    Cell tapped_ = board::noCell;
    /// The tapped group, row by row from the top left, which is the order in which it is hit.
    CandyGroup group_;
    int plainCount_ = 0;
    int extraScore_ = 0;
    s_spe_merge combination_;
    engine::WeakPtr<EfxCandyDie> combinationEffect_;
};
