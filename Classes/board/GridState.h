#pragma once

/// The state of a board cell. It decides what the cell may do; see CtlGrid.
enum GRID_STATE : int {
    /// No piece is in the cell, and none is on its way.
    GRID_STATE_EMPTY = 0,
    /// A piece rests in the cell.
    GRID_STATE_NORMAL = 1,
    /// The cell has given its piece away, but the piece has not cleared it yet.
    GRID_STATE_LENT = 2,
    /// A piece is moving into the cell.
    GRID_STATE_FALLING = 3,
    /// The falling piece has reached the centre, and the cell below takes it over in the same frame.
    GRID_STATE_PASSING = 4,
    /// The piece has landed and is bouncing.
    GRID_STATE_LANDED = 5,
    /// The cell is empty, and the cell above cannot give it a piece yet.
    GRID_STATE_WAITING = 6,
    /// The cell is held while a hit or another animation plays. Whoever holds it must release it, since the
    /// board is not at rest until then.
    GRID_STATE_BUSY = 7,
    /// The cell has no piece, and a lock, curtain or puzzle slot covers it.
    GRID_STATE_COVERED = 10,
    /// The cell belongs to a piece of several cells, and is not its anchor.
    GRID_STATE_PART = 11,
};
