#pragma once

#include <vector>

/// Returns how many ads of each kind the player has seen, and what they were worth in thousandths. There are
/// always 24 numbers, which the servers know by their positions.
std::vector<int> getAdFigures();
