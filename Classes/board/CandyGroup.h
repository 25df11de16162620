#pragma once

#include <functional>
#include <vector>

#include "Classes/board/BoardGeometry.h"

class CtlGrid;

/// The cells of pieces that one tap clears together: connected pieces of one colour, or connected special
/// pieces of any colours. A piece on its own is a group of one.
using CandyGroup = std::vector<Cell>;

/// Returns `seed` and the cells that are connected to it across the edges of cells that `belongs` accepts,
/// and marks them in `taken`. Cells that are already marked are left out.
std::vector<Cell> floodFill(const Cell& seed, board::PerCell<bool>* taken,
                            const std::function<bool(const CtlGrid&)>& belongs);

/// Returns whether the cell holds an unlocked piece at rest that can be part of a group.
bool canJoinGroup(const CtlGrid& grid);

/// Returns the group of the piece in `seed`, with the seed's cell first, and marks its cells in `taken`.
/// Cells that are already marked are left out. Requires canJoinGroup(seed).
CandyGroup findGroup(const CtlGrid& seed, board::PerCell<bool>* taken);
