#pragma once

class CtlGrid;

/// Moves the pieces by one frame: they bounce, spawn, fall, pass through portals and leave by exits.
namespace gravity {

/// Runs the frame for one cell. Call it for all cells, row by row from the top left, so that a piece that
/// passes the centre of a cell is taken over by the cell below in the same frame.
void step(CtlGrid& grid, float dt);

}  // namespace gravity
