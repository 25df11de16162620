#pragma once

#include <array>
#include <memory>
#include <optional>

#include "Classes/UI/GameTools/GameTool.h"
#include "Classes/game/PieceTables.h"
#include "Classes/game/Singleton.h"

/// One of the two boosters on the bar.
enum class SelectToolType {
    /// The gift that is opened during the level.
    InLevel,
    /// The gift of the level pop-up.
    PreLevel,
    None,
};

/// The step that the use of a booster has reached.
enum class ToolState {
    Idle,
    /// A booster is selected, and waits for a touch on the board.
    Selected,
    Touching,
    /// The swap booster holds its first piece, and waits for the second.
    Holding,
};

/// Stands between the booster bar and the board. It keeps the level's boosters, knows which one is selected,
/// aims its tool with the player's finger, and counts the uses. Nothing of this is saved.
class CtlToolsEfx : public Singleton<CtlToolsEfx> {
public:
    /// Forgets the boosters and the selection, and cancels whatever the last tool had still to do.
    void init() { *this = {}; }

    // ---- The boosters

    void setGameInToolData(const s_boost_cfg& record) { records_[0] = record; }
    void setGameOutToolData(const s_boost_cfg& record) { records_[1] = record; }
    /// Returns a booster, or null if there is none or it has been used up. The pointer is valid until the
    /// next use is counted.
    const s_boost_cfg* getRecord(SelectToolType bar) const;

    // ---- The selection

    SelectToolType getSelectedBar() const { return selected_; }
    /// Returns the type of the selected booster, or -1.
    int getUsingToolName() const;
    ToolState getToolState() const { return state_; }
    /// ToolState::Selected selects `bar` and ToolState::Idle selects nothing; other states ignore it. A piece
    /// that is being held is put back.
    void setToolState(ToolState state, SelectToolType bar = SelectToolType::None);

    // ---- Aiming. The points are in the coordinates of the board's layers.

    void onBoostGestureBegin(const engine::Vec2& point);
    /// These two ignore a finger that came down before the booster was selected.
    void onBoostGestureMove(const engine::Vec2& point);
    /// Fires the booster, if it accepts the cell.
    void onBoostGestureLeave(const engine::Vec2& point);
    /// Aborts the touch in progress, if there is one. The booster stays selected.
    void cancelToolUsing();

    /// Called by a tool that has fired. Spends one use, notifies the bar, and returns the board to taps.
    void onToolUseFinish();

private:
    void initGameToolNode();
    bool isAiming() const;

    /// By SelectToolType.
    std::array<std::optional<s_boost_cfg>, 2> records_;
    SelectToolType selected_ = SelectToolType::None;
    ToolState state_ = ToolState::Idle;
    /// A tool that has fired stays until the next booster is aimed, for the sake of its delayed hit.
    std::unique_ptr<GameTool> tool_;
};
