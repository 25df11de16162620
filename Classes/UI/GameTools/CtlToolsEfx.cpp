/*
 * Takes one booster from its selection to its use. The first touch builds the tool for the
 * selected type, moves of the finger only mark cells, and lifting it either fires the tool or
 * falls back to Selected, or to Holding if a piece is in hand. A fired tool reports back through
 * onToolUseFinish(), which spends the use and returns to Idle.
 */
#include "Classes/UI/GameTools/CtlToolsEfx.h"

#include "Classes/UI/GameTools/ChangeTool.h"
#include "Classes/UI/GameTools/HitTools.h"
#include "Classes/UI/GameTools/IG_GameTools.h"
#include "Classes/UI/GameTools/RerollTool.h"
#include "Classes/UI/board/IG_TileMap.h"
#include "Classes/UI/level/LyGame.h"
#include "Classes/board/CtlGridMap.h"
#include "Classes/game/game.h"

using engine::Vec2;

namespace {

// Gives the makers of all tools one signature, so that they fit into one table.
template <typename Tool>
std::unique_ptr<GameTool> make() {
    return std::make_unique<Tool>();
}

/// By booster type.
constexpr std::array toolMakers = {make<SingleTool>, make<HorTool>,       make<VerTool>,
                                   make<ChangeTool>, make<SameColorTool>, make<BigBoomTool>,
                                   make<XCrossTool>, make<RerollTool>};

/// Returns the own cell of the piece at `point`, else the empty cell there, else board::noCell.
Cell findAimedCell(const Vec2& point) {
    const IG_TileMap* const map = LyGame::getRunning()->getTilemap();
    const Cell ofPiece = map->getCandyPos(point);
    const Cell cell = ofPiece != board::noCell ? ofPiece : map->findCell(point);
    return CtlGridMap::getInstance()->getTile(cell) ? cell : board::noCell;
}

}  // namespace

const s_boost_cfg* CtlToolsEfx::getRecord(SelectToolType bar) const {
    // SelectToolType::None has the value 2, which is the size of the array, so it gives null.
    const auto index = static_cast<size_t>(bar);
    return index < records_.size() && records_[index] ? &*records_[index] : nullptr;
}

// ---- The selection

int CtlToolsEfx::getUsingToolName() const {
    const s_boost_cfg* const record = getRecord(selected_);
    return record ? record->type : -1;
}

void CtlToolsEfx::setToolState(ToolState state, SelectToolType bar) {
    if (state == ToolState::Selected)
        selected_ = bar;
    else if (state == ToolState::Idle)
        selected_ = SelectToolType::None;
    // This tests the old state. ChangeTool asks for Holding while the state is still Touching, so
    // the piece it has just picked up is not put back.
    if (state_ == ToolState::Holding && tool_)
        tool_->cancelToolUsing();
    state_ = state;
}

// ---- Aiming

void CtlToolsEfx::initGameToolNode() {
    const int type = getUsingToolName();
    // Types 0 to 7 have a maker. Any other, such as the -1 of an empty selection, leaves no tool,
    // and the touch is ignored.
    tool_ = type >= 0 && type < std::ssize(toolMakers) ? toolMakers[type]() : nullptr;
}

bool CtlToolsEfx::isAiming() const {
    return state_ == ToolState::Touching && tool_ && !tool_->hasFired();
}

void CtlToolsEfx::onBoostGestureBegin(const Vec2& point) {
    // A second finger joins the tool of the first, which may be holding a piece.
    if (state_ == ToolState::Selected)
        initGameToolNode();
    if (state_ == ToolState::Idle || !tool_)
        return;
    state_ = ToolState::Touching;
    onBoostGestureMove(point);
}

void CtlToolsEfx::onBoostGestureMove(const Vec2& point) {
    if (!isAiming())
        return;
    GameTool::removeMarks();
    if (const Cell cell = findAimedCell(point); cell != board::noCell)
        tool_->startTip(cell);
}

void CtlToolsEfx::onBoostGestureLeave(const Vec2& point) {
    if (!isAiming())
        return;
    const Cell cell = findAimedCell(point);
    if (cell == board::noCell) {
        // This also puts back a piece that has been held since an earlier touch.
        cancelToolUsing();
        return;
    }
    // Aiming again at the lifting point makes the tool's cell list match the cell it fires at.
    const bool accepted = tool_->startTip(cell);
    // The marks must go before the tool fires, because the hit effects are added to the same
    // layer.
    GameTool::removeMarks();
    if (accepted)
        tool_->onProcess(cell);
    else
        state_ = tool_->isHoldingPiece() ? ToolState::Holding : ToolState::Selected;
}

void CtlToolsEfx::cancelToolUsing() {
    if (!isAiming())
        return;
    // Set directly, since setToolState() without a bar would clear the selection.
    state_ = ToolState::Selected;
    GameTool::removeMarks();
    tool_->cancelToolUsing();
    tool_.reset();
}

void CtlToolsEfx::onToolUseFinish() {
    std::optional<s_boost_cfg>& record = records_[selected_ == SelectToolType::InLevel ? 0 : 1];
    // A count of 2 drops to 1 and stays; a count of 1 drops to 0 and empties the place.
    if (record && --record->count <= 0)
        record.reset();
    if (game::ig_GameTools)
        game::ig_GameTools->onToolsUsedFinish();
    // The selection is cleared only now, because the bar's callback asks which booster was used.
    setToolState(ToolState::Idle);
    game::_IG_TileMap->changeState(BoardView::State::Playing);
}
